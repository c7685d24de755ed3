import { EventEmitter, once } from 'node:events';
import type { DesktopWindow, HostedView } from '../../desktop/types';
import type { Handlers, WebAppContract } from '../../shared/contract';
import type { WebAppOpenRequest } from '../../shared/records';
import { log } from '../log';
import type { AppBridge, HostedPage } from './views';

const ANSWER_MS = 10_000;
const LONGEST_TITLE = 500;

export interface WebAppPartners {
  mainWindow(): DesktopWindow | undefined;
  isOwnSite(address: string): Promise<boolean>;
  answerMs?: number;
}

const originOf = (url: string) => (URL.canParse(url) ? new URL(url).origin : undefined);
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** Takes only the expected fields from what a hosted page sends. */
function readOpenRequest(data: unknown): WebAppOpenRequest {
  const { url, title, mini_win, isHaveAPPNavbar } = Object(data) as Record<string, unknown>;
  const hasToolBar = [true, 'true', 1, '1'].includes(isHaveAPPNavbar as never);
  return {
    url: textOf(url),
    title: textOf(title).slice(0, LONGEST_TITLE),
    mini_win: mini_win === true,
    isHaveAPPNavbar: hasToolBar,
  };
}

/** Answers light apps' questions by asking the page that knows: the main window, or the window that shows the app. */
export function webAppBridge({ mainWindow, isOwnSite, answerMs = ANSWER_MS }: WebAppPartners) {
  const answers = new EventEmitter().setMaxListeners(0);
  const take = (name: keyof WebAppContract['tells']) => (answer: unknown) => void answers.emit(name, answer);
  let assistant: { view: HostedView; origin: string } | undefined;

  /** Asks a page and waits for its answer. Requests that wait for the same kind of answer all get the first one. */
  async function answerTo(name: keyof WebAppContract['tells'], ask: () => void) {
    const answered = once(answers, name, { signal: AbortSignal.timeout(answerMs) });
    ask();
    const [answer] = await answered.catch(() => {
      throw new Error('Timeout: No response');
    });
    return answer;
  }
  const askMain = (name: 'getToken' | 'getUserInfo' | 'getAppLanguage') =>
    answerTo(`${name}Answer`, () => mainWindow()?.tell(name, { key: 'request' }));

  /** Only the enterprise's own sites get the user's token and data, whoever has opened the page. */
  async function checkSite({ origin }: HostedPage) {
    if (!(await isOwnSite(origin))) throw new Error(`${origin} is none of the enterprise's sites`);
  }

  const requests: Record<string, (data: unknown, from: HostedPage) => unknown> = {
    'get-token': async (_, from) => {
      await checkSite(from);
      return askMain('getToken');
    },
    'get-user-info': async (_, from) => {
      await checkSite(from);
      return askMain('getUserInfo');
    },
    'get-app-lang': () => askMain('getAppLanguage'),
    'quon-hide-or-show-nav': (data, { view, host }) => {
      const bar = { webviewId: view.id, action: Boolean(Object(data).action) };
      return answerTo('showToolBarAnswer', () => host.tell('showToolBar', bar));
    },
    'quon-open-window': async (data, { view }) => {
      if (!(await view.takeTouch())) throw new Error('only who uses the page opens windows');
      mainWindow()?.tell('openWebApp', readOpenRequest(data));
    },
    'quon-close-current-tab': (_, { view, host }) => host.tell('closeTab', view.id),
    'chat-assistant-register-listener-to-main': async (_, from) => {
      // The listener gets people's messages, phone numbers and mail addresses.
      if (!from.isAssistant) throw new Error('only the assistant is told of messages');
      await checkSite(from);
      assistant = from;
      mainWindow()?.tell('followMessages');
    },
  };

  const bridge: AppBridge = (name, data, from) => {
    // Frames of other sites inside an app aren't answered.
    const answer = Object.hasOwn(requests, name) ? requests[name] : undefined;
    if (!answer || from.origin !== originOf(from.view.url)) throw new Error(`nobody answers ${name}`);
    return answer(data, from);
  };

  function tellAssistant(data: { data: string }) {
    const detail = { name: 'chat-assistant-register-listener-to-main-callback', data };
    // The view may show another site's page by now.
    const isStillThere = `location.origin === ${JSON.stringify(assistant?.origin)}`;
    assistant?.view
      .run(`${isStillThere} && dispatchEvent(new CustomEvent('quon', { detail: ${JSON.stringify(detail)} }))`)
      .catch(error => log.warn('the assistant hears nothing', error));
  }

  const handlers: Handlers<WebAppContract, DesktopWindow> = {
    tells: {
      getTokenAnswer: take('getTokenAnswer'),
      getUserInfoAnswer: take('getUserInfoAnswer'),
      getAppLanguageAnswer: take('getAppLanguageAnswer'),
      showToolBarAnswer: take('showToolBarAnswer'),
      tellAssistant: tellAssistant,
    },
    calls: {},
    callsNow: {},
  };
  return { bridge, handlers };
}
