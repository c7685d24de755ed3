import { Button } from 'antd';
import { useEffect, useRef, useState } from 'react';
import { ExceptionReporter } from '../services/exceptionReporter';
import { signOut } from '../services/session';
import { type MessageKey, type TextLookup, useLocale, useText } from '../texts';
import './NetworkAlert.css';

/**
 * For each error code what is wrong and what helps, which are joined to one sentence. A single text is shown as it is.
 */
const SENTENCES: Readonly<Record<string, MessageKey[]>> = {
  client_network_disconnect: ['networkDisconnected'],
  client_network_unavailable: ['networkAbnormal'],
  client_network_instability: ['networkUnstable'],

  socket_connected_fail: ['serviceDisconnected', 'tryAgain'],
  'connected_fail_try_again_later ': ['serviceDisconnected', 'tryAgainLater'],
  connected_fail_login_again: ['serviceConnectionFailed', 'pleaseLoginAgainOrContactAdministrator'],
  socket_connected_timeout: ['serviceConnectionTimeout', 'tryAgain'],
  socket_service_not_available: ['serviceConnectionFailed'],
  chat_service_not_instability: ['serviceUnstable', 'tryAgainLater'],
  socket_login_info_invalid: ['identityInvalid', 'tryAgain'],
  socket_login_info_invalid_login_again: ['identityInvalid', 'pleaseLoginAgain'],

  chat_service_not_available: ['serviceAccessFailed', 'tryAgainLater'],
  chat_service_busy: ['serviceBusy', 'tryAgainLater'],
  chat_request_timeout: ['requestTimeout', 'tryAgainLater'],
  chat_request_fail: ['requestFailed', 'tryAgainLater'],

  address_book_service_not_available: ['serviceAccessFailed', 'tryAgainLater'],
  address_book_request_all_timeout: ['requestTimeout', 'tryAgain'],
  address_book_request_all_fail: ['requestFailed', 'tryAgain'],
  address_book_request_all_save_fail: ['localStorageFailed', 'tryAgain'],
  address_book_request_update_timeout: ['updateTimeout'],
  address_book_request_update_fail: ['updateFailed'],
  address_book_request_update_save_fail: ['localStorageFailed'],
};

/** What couldn't be loaded, for errors that don't concern the network or the connection. */
const SUBJECTS: readonly [code: string, api: string, subject: MessageKey][] = [
  ['address_book_request', '', 'contacts'],
  ['chat_', 'api_chat_all_channel_list', 'chatList'],
  ['chat_', 'api_chat_all_channel_list_msgs', 'chatMessages'],
];

/** How long the user has to wait after reconnecting by hand without success. */
const WAIT_S = 30;
const SHORT_MS = 2000;
const BETWEEN_CLICKS_MS = 1000;

function sentenceOf(errorCode: string, apiType: string, isShort: boolean, text: TextLookup, isEnglish: boolean) {
  const keys = SENTENCES[errorCode];
  if (!keys) return '';
  if (keys.length === 1 && !errorCode.includes('address_book')) return text(keys[0] as MessageKey);
  const subject = SUBJECTS.find(([code, api]) => errorCode.startsWith(code) && (!api || api === apiType))?.[2];
  const [what, help] = keys.map(key => text(key));
  const hasHelp = help && !(isShort && errorCode.startsWith('chat_'));
  if (!isEnglish) return `${subject ? text(subject) : ''}${what}${hasHelp ? `，${help}` : ''}。`;
  const inside = (words = '') => words.charAt(0).toLowerCase() + words.slice(1);
  return `${subject ? `${text(subject)} ${inside(what)}` : what}${hasHelp ? `, ${inside(help)}` : ''}.`;
}

function useCountdown(isDue: boolean) {
  const [left, setLeft] = useState(-1);
  useEffect(() => {
    if (!isDue) return setLeft(-1);
    setLeft(WAIT_S);
    const timer = setInterval(() => setLeft(left => (left < 0 ? left : left - 1)), 1000);
    return () => clearInterval(timer);
  }, [isDue]);
  return left;
}

export interface NetworkAlertProps {
  errorCode?: string;
  /** The request that failed, which decides what the sentence is about. */
  apiType?: string;
  /** In milliseconds; without it the banner stays. */
  displayTimeout?: number;
  onClick?: () => void;
}

function Alert({ errorCode = '', apiType = '', displayTimeout, onClick }: NetworkAlertProps) {
  const text = useText();
  const isEnglish = useLocale() === 'en-US';
  const timeout = errorCode.startsWith('address_book_request_update') ? SHORT_MS : displayTimeout;
  const [isShown, setShown] = useState(true);
  const countdown = useCountdown(errorCode === 'connected_fail_try_again_later ');
  const lastClick = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (timeout === undefined) return undefined;
    const timer = setTimeout(() => setShown(false), timeout);
    return () => clearTimeout(timer);
  }, [timeout]);

  const message = sentenceOf(errorCode, apiType, timeout !== undefined, text, isEnglish);
  if (!isShown || !message) return null;
  const report = (errorUrl: string) => ExceptionReporter.sendException({ errorUrl, errorInfo: { errorCode } });
  const retry = () => {
    if (performance.now() - lastClick.current < BETWEEN_CLICKS_MS) return;
    lastClick.current = performance.now();
    onClick?.();
    report('NRVNetWorkAlert/onClick');
  };
  const isLeaving = errorCode.includes('_login_again');
  const canRetry = timeout === undefined && !/^client_network_(disconnect|unavailable)$/.test(errorCode);
  return (
    <div className="network-alert" role="alert">
      <span>{message}</span>
      {isLeaving && (
        <Button
          size="small"
          onClick={() => {
            report('NRVNetWorkAlert/onSignOut');
            void signOut();
          }}
        >
          {text('loginAgain')}
        </Button>
      )}
      {!isLeaving && canRetry && (
        <Button size="small" disabled={countdown > 0} onClick={retry}>
          {countdown >= 0 ? `${countdown}s` : text('retry')}
        </Button>
      )}
    </div>
  );
}

/**
 * A banner across a page that says what is wrong with the network, the connection or a request, and offers what helps.
 */
export const NetworkAlert = (props: NetworkAlertProps) => <Alert key={props.errorCode} {...props} />;
