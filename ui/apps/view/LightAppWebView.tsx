import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { desktop } from '../../../desktop/page';
import { useLocale, useText } from '../../texts';
import { HostedPageFrame } from './HostedPageFrame';
import type { HostedPage, HostedPageChange } from './useHostedPage';

interface LightAppWebViewProps {
  src: string;
  /** Said with the failure of a page, unless `loadFailedTips` takes the place of all that. */
  appName: string;
  loadFailedTips?: string;
  /** It alone is told of messages. */
  isAssistant?: boolean;
  mayRecord?: boolean;
  changed(change: HostedPageChange): void;
  /** The page wants a window of its own; without this it opens in place. */
  onOpenInNewTab?: (url: string) => void;
  /** The page wants to be closed; without this it stays. */
  close?: () => void;
  hideOrShowNav(isShown: boolean): void;
  setWebViewRef: Ref<HostedPage>;
}

/** A web page that may ask the program for something. What it asks of its surroundings comes here. */
export function LightAppWebView({
  src,
  appName,
  loadFailedTips,
  isAssistant,
  mayRecord,
  changed,
  ...owner
}: LightAppWebViewProps) {
  const text = useText();
  const isEnglish = useLocale() === 'en-US';
  const page = useRef<HostedPage>(null);
  useImperativeHandle(owner.setWebViewRef, () => page.current as HostedPage);

  const openWindow = useEffectEvent((url: string) => (owner.onOpenInNewTab ?? page.current?.open)?.(url));
  const close = useEffectEvent(() => owner.close?.());
  const hideOrShowNav = useEffectEvent((isShown: boolean) => {
    owner.hideOrShowNav(isShown);
    desktop.tell('quon-hide-or-show-nav-notify-main-win-res', { state: 1 });
  });
  useEffect(() => {
    const isOwn = (id: string) => id === page.current?.id;
    const ends = [
      desktop.on('handle-webview-new-window', ({ webviewId, url }) => isOwn(webviewId) && openWindow(url)),
      desktop.on('quon-close-current-tab-notify-main-win', id => isOwn(id) && close()),
      desktop.on(
        'quon-hide-or-show-nav-notify-main-win',
        ({ webviewId, action }) => isOwn(webviewId) && hideOrShowNav(action),
      ),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  return (
    <HostedPageFrame
      src={src}
      title={appName}
      bridge={isAssistant ? 'assistant' : 'app'}
      mayRecord={mayRecord}
      failureText={loadFailedTips || appName + (isEnglish ? ' ' : '') + text('appWebLoadFailed')}
      changed={changed}
      setPageRef={page}
    />
  );
}
