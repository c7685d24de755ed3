import { useEffect, useState } from 'react';
import type { WindowType } from '../../shared/records';
import { WindowManager } from '../services/windowManager';
import { useOwnText } from './texts';
import './WindowControlBox.css';

const pictures = {
  minimize: 'M0 5.5h10',
  maximize: 'M.5.5h9v9h-9z',
  unmaximize: 'M.5 2.5h7v7h-7zM2.5 2.5v-2h7v7h-2',
  close: 'M.5.5l9 9m0-9l-9 9',
};

type ButtonName = keyof typeof pictures;

function buttonsOf(type: WindowType, isNormal: boolean): ButtonName[] {
  if (type === 'webAppSmallWindow' || type === 'screenCapture') return [];
  if (type === 'intelligentAssistant') return ['close'];
  if (type === 'checkUpdate') return ['minimize', 'close'];
  return ['minimize', isNormal ? 'maximize' : 'unmaximize', 'close'];
}

/** Height of the strip with a window's title or tools, so that the window's buttons are on one line with them. */
const stripHeights: Partial<Record<WindowType, number>> = {
  ...{ chatHistory: 52, complexMessageWindow: 52, favoriteChatMsgDetailWindow: 52, intelligentAssistant: 52 },
  ...{ image: 40, previewImage: 40, linkView: 40 },
};

/** The buttons that minimize, maximize and close the window, above everything it shows. macOS draws its own. */
export function WindowControlBox() {
  const [type, setType] = useState<WindowType>();
  const [isNormal, setNormal] = useState(true);
  const ownText = useOwnText();

  useEffect(() => {
    WindowManager.getProps().then(
      ({ type }) => setType(type),
      () => {}, // `AppRoot` asks for the same and reports the error
    );
    return WindowManager.onWinState(setNormal);
  }, []);

  if (!type) return null;
  const isDark = type === 'videoPlayer' || type === 'checkUpdate';
  return (
    <div
      className={`window-control-light ${isDark ? 'window-control-dark' : ''}`}
      style={{ height: stripHeights[type] ?? 32 }}
    >
      {buttonsOf(type, isNormal).map(name => (
        <button
          key={name}
          type="button"
          className={`window-control-${name}`}
          aria-label={ownText(name)}
          onClick={() => {
            WindowManager[name]();
            if (name === 'maximize' || name === 'unmaximize') setNormal(name === 'unmaximize');
          }}
        >
          <svg viewBox="0 0 10 10" aria-hidden="true">
            <path d={pictures[name]} />
          </svg>
        </button>
      ))}
    </div>
  );
}
