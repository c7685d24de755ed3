import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Toast } from '../../services/toast';
import { LightAppWebView } from './LightAppWebView';
import { type Portal, portalScript } from './portalScript';
import { hidesToolBar } from './toolBarRule';
import type { HostedPage, HostedPageChange } from './useHostedPage';
import { WebToolBar } from './WebToolBar';
import './WebNavigationView.css';

/** The functions of the bar's buttons, for components that draw their own. */
export interface WebNavigation {
  webPageGoBack(): void;
  webPageGoForward(): void;
  /** Loads the first address again. */
  webPageRefresh(): void;
  copyCurrentUrl(): void;
}

interface WebNavigationViewProps {
  src: string;
  title: string;
  /** Where it is shown: in an app's tab, in the first or a further tab of a portal, or in a small window. */
  from: 'app' | 'tab-home' | 'tab-child' | 'mini_win';
  /** Whether it was opened from the app center, which then decides about the tool bar. */
  fromAppList?: boolean;
  showToolBar?: boolean;
  loadFailedTips?: string;
  /** Whether it is the assistant's page, which alone gets messages. */
  isAssistant?: boolean;
  /** Whether the address comes from the enterprise's own records. Its site may then use microphone and camera. */
  mayRecord?: boolean;
  /** The portal that it belongs to, whose script runs when the portal's page is loaded. */
  portal?: Portal;
  onOpenInNewTab?: (url: string) => void;
  close?: () => void;
  /** Called with the page's title. If missing, the bar keeps its title. */
  webTitleChanged?: (title: string) => void;
  webViewDidStopLoading?: (page: HostedPageChange) => void;
  setNavRef?: Ref<WebNavigation>;
}

const hooks = { back: 'onDesktopBackClick', forward: 'onDesktopForwardClick' };
const isHook = (name: string) => `typeof globalThis.${name} === 'function'`;
const NO_HOOKS = { back: false, forward: false };

function startsWithBar({ src, from, fromAppList, showToolBar }: WebNavigationViewProps) {
  if (from === 'mini_win' || !showToolBar) return false;
  return fromAppList || from !== 'app' || !hidesToolBar(src);
}

/** A web page with a bar for navigation above it. */
export function WebNavigationView(props: WebNavigationViewProps) {
  const { src, title, webTitleChanged } = props;
  const page = useRef<HostedPage>(null);
  const [run, setRun] = useState(0);
  const [isBarShown, setBarShown] = useState(() => startsWithBar(props));
  const [shown, setShown] = useState<HostedPageChange>();
  const [hasHook, setHasHook] = useState(NO_HOOKS);

  async function findHooks() {
    const found = await page.current?.run(`[${isHook(hooks.back)}, ${isHook(hooks.forward)}]`);
    const [back, forward] = Array.isArray(found) ? found : [];
    setHasHook({ back: back === true, forward: forward === true });
  }
  async function finishPortal({ url }: HostedPageChange) {
    const { portal } = props;
    if (!portal || url !== new URL(portal.uri).href) return;
    const script = await portalScript(portal);
    if (script) await page.current?.run(script);
  }
  function changed(change: HostedPageChange) {
    setShown(change);
    if (change.step === 'ready') void findHooks();
    if (change.step === 'title') webTitleChanged?.(change.title);
    if (change.step === 'stopped') {
      props.webViewDidStopLoading?.(change);
      void finishPortal(change);
    }
  }
  /** Goes back or forward. The page may have a function of its own for that. */
  async function go(to: 'back' | 'forward') {
    const isDone = await page.current?.run(`${isHook(hooks[to])} && (void globalThis.${hooks[to]}(), true)`);
    if (!isDone) page.current?.go(to);
  }
  const navigation: WebNavigation = {
    webPageGoBack: () => void go('back'),
    webPageGoForward: () => void go('forward'),
    async webPageRefresh() {
      if ((await page.current?.mayLeave()) === false) return;
      setRun(run => run + 1);
      setShown(undefined);
      setHasHook(NO_HOOKS);
    },
    copyCurrentUrl() {
      const copied = navigator.clipboard.writeText(shown?.url || src);
      void copied.then(() => Toast.showTextWithKey('copySucceeded'));
    },
  };
  useImperativeHandle(props.setNavRef, () => navigation);
  const barTitle = (webTitleChanged && shown?.title) || title;

  return (
    <div className="web-navigation-view">
      {isBarShown && (
        <WebToolBar
          {...navigation}
          title={barTitle}
          canBack={Boolean(shown?.canGoBack) || hasHook.back}
          canForward={Boolean(shown?.canGoForward) || hasHook.forward}
        />
      )}
      <LightAppWebView
        key={run}
        src={src}
        appName={barTitle}
        loadFailedTips={props.loadFailedTips}
        isAssistant={props.isAssistant}
        mayRecord={props.mayRecord}
        changed={changed}
        onOpenInNewTab={props.onOpenInNewTab}
        close={props.close}
        hideOrShowNav={setBarShown}
        setWebViewRef={page}
      />
    </div>
  );
}
