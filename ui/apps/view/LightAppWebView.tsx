import { Spin } from 'antd';
import type { Ref } from 'react';
import { useEffect, useEffectEvent, useImperativeHandle, useState } from 'react';
import { desktop } from '../../../desktop/page';
import { logger } from '../../services/logger';
import { useText } from '../../texts';
import { FaceText } from '../../widgets/ListFaces';
import { useAppsText } from '../texts';
import { type HostedPageChange, useHostedPage } from './useHostedPage';
import './LightAppWebView.css';

/** So long after its loading has ended a page has painted itself. */
const PAINTING_MS = 500;

export interface HostedPage {
  go(to: 'back' | 'forward'): void;
  /** The value of a script in the page; undefined where it fails. */
  run(script: string): Promise<unknown>;
}

interface LightAppWebViewProps {
  src: string;
  /** Said with the failure of a page, unless `loadFailedTips` takes the place of all that. */
  appName: string;
  loadFailedTips?: string;
  /** It alone is told of messages. */
  isAssistant?: boolean;
  changed(change: HostedPageChange): void;
  /** The page wants a window of its own; without this it opens in place. */
  onOpenInNewTab?: (url: string) => void;
  /** The page wants to be closed; without this it stays. */
  close?: () => void;
  hideOrShowNav?: (isShown: boolean) => void;
  setWebViewRef?: Ref<HostedPage>;
}

/** A web page with what stands over it while it comes and when it fails. */
export function LightAppWebView({
  src,
  appName,
  loadFailedTips,
  isAssistant,
  changed,
  ...owner
}: LightAppWebViewProps) {
  const text = useText();
  const ownText = useAppsText();
  const [load, setLoad] = useState<'loading' | 'failed' | 'stopped' | 'loaded'>('loading');
  const [hasContent, setHasContent] = useState(false);
  const [failure, setFailure] = useState<HostedPageChange['failure']>();

  const page = useHostedPage(src, isAssistant ? 'assistant' : 'app', change => {
    if (change.step === 'loading') setLoad('loading');
    if (change.step === 'ready') setHasContent(true);
    if (change.step === 'stopped') setLoad(load => (load === 'failed' ? load : 'stopped'));
    if (change.step === 'failed') {
      setLoad('failed');
      setFailure(change.failure);
    }
    changed(change);
  });
  const run = (script: string) => page.run(script).catch(error => logger.warn('a script in a hosted page', error));
  useImperativeHandle(owner.setWebViewRef, () => ({ go: page.go, run }));

  useEffect(() => {
    if (load !== 'stopped') return undefined;
    const timer = setTimeout(() => setLoad('loaded'), PAINTING_MS);
    return () => clearTimeout(timer);
  }, [load]);

  const retry = useEffectEvent(() => failure && page.open(failure.url));
  useEffect(() => {
    if (load !== 'failed') return undefined;
    addEventListener('online', retry);
    return () => removeEventListener('online', retry);
  }, [load]);

  const openWindow = useEffectEvent((url: string) => (owner.onOpenInNewTab ?? page.open)(url));
  const close = useEffectEvent(() => owner.close?.());
  const hideOrShowNav = useEffectEvent((isShown: boolean) => {
    owner.hideOrShowNav?.(isShown);
    desktop.tell('quon-hide-or-show-nav-notify-main-win-res', { state: 1 });
  });
  useEffect(() => {
    const ends = [
      desktop.on('handle-webview-new-window', ({ webviewId, url }) => webviewId === page.id && openWindow(url)),
      desktop.on('quon-close-current-tab-notify-main-win', id => id === page.id && close()),
      desktop.on(
        'quon-hide-or-show-nav-notify-main-win',
        ({ webviewId, action }) => webviewId === page.id && hideOrShowNav(Boolean(action)),
      ),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [page.id]);

  return (
    <div className="hosted-page">
      <div ref={page.holder} className="hosted-page-frame" />
      {load === 'failed' ? (
        <div className="hosted-page-cover">
          <FaceText
            isFailure
            text={loadFailedTips || appName + text('appWebLoadFailed')}
            action={{ text: text('retry'), run: retry }}
          />
        </div>
      ) : (
        load !== 'loaded' && (
          <div
            className={hasContent ? 'hosted-page-busy' : 'hosted-page-cover hosted-page-coming'}
            role="status"
            aria-label={ownText('loading')}
          >
            {!hasContent && <Spin />}
          </div>
        )
      )}
    </div>
  );
}
