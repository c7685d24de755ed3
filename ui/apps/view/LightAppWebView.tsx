import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { desktop } from '../../../desktop/page';
import { useLocale, useText } from '../../texts';
import { HostedPageFrame } from './HostedPageFrame';
import type { HostedPage, HostedPageChange } from './useHostedPage';

interface LightAppWebViewProps {
  src: string;
  /** The app's name for the message that its page can't be loaded. `loadFailedTips` replaces the whole message. */
  appName: string;
  loadFailedTips?: string;
  /** Whether it is the assistant's page, which alone gets messages. */
  isAssistant?: boolean;
  mayRecord?: boolean;
  changed(change: HostedPageChange): void;
  /** Called when the page wants to open a window. If missing, that address replaces the page. */
  onOpenInNewTab?: (url: string) => void;
  /** Called when the page wants to be closed. If missing, it stays open. */
  close?: () => void;
  hideOrShowNav(isShown: boolean): void;
  setWebViewRef: Ref<HostedPage>;
}

/** A web page that may send requests to the program. Those that concern its surroundings are handled here. */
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
    desktop.tell('showToolBarAnswer', { state: 1 });
  });
  useEffect(() => {
    const isOwn = (id: string) => id === page.current?.id;
    const ends = [
      desktop.on('hostedWindowWanted', ({ webviewId, url }) => isOwn(webviewId) && openWindow(url)),
      desktop.on('closeTab', id => isOwn(id) && close()),
      desktop.on('showToolBar', ({ webviewId, action }) => isOwn(webviewId) && hideOrShowNav(action)),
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
      failureText={loadFailedTips || appName + (isEnglish ? ' ' : '') + text('appLoadFailed')}
      changed={changed}
      setPageRef={page}
    />
  );
}
