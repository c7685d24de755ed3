import { lazy, Suspense, useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';
import type { WindowProps } from '../../shared/records';
import { openDialogs } from '../services/dialogs';
import { useLiveValue } from '../services/live';
import { logger } from '../services/logger';
import { AouthorizationManager } from '../services/session';
import { WindowManager } from '../services/windowManager';
import { Surroundings } from '../widgets/Surroundings';
import { appInit } from './appInit';
import { WindowErrorBoundary } from './WindowErrorBoundary';
import { loadView, type WindowView } from './windowViews';
import './AppRoot.css';

const DialogLayer = lazy(() => import('./dialogs'));

interface Shown {
  window: WindowProps;
  View: WindowView;
}

/** Any window: learns what it is and shows the view of its type. Until then the page's own loading view stands. */
export function AppRoot() {
  const [shown, setShown] = useState<Shown>();
  const hasDialog = useLiveValue(openDialogs).length > 0;

  useEffect(() => {
    let lastRun = 0;
    const initIndexPageData = async () => {
      const run = ++lastRun;
      try {
        const window = await WindowManager.getProps();
        AouthorizationManager.setMachineId(window.props.machineId);
        await appInit(window.type);
        const View = await loadView(window);
        if (View && run === lastRun) setShown({ window, View });
      } catch (error) {
        logger.error('app/initIndexPageData error:', error);
      }
    };
    void initIndexPageData();
    // Somebody has signed in: the main window becomes another one.
    return desktop.on('initIndexPageData', () => void initIndexPageData());
  }, []);

  if (!shown) return null;
  const { window, View } = shown;
  const hasBorder = desktop.facts.platform === 'linux' && window.type !== 'main';
  return (
    <Surroundings>
      <WindowErrorBoundary>
        <div className={`app-box ${hasBorder ? 'app-box-border' : ''}`}>
          <View {...window} />
        </div>
      </WindowErrorBoundary>
      <Suspense>{hasDialog && <DialogLayer />}</Suspense>
    </Surroundings>
  );
}
