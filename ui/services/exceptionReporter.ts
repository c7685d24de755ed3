import { desktop } from '../../desktop/page';
import { forgetOldest } from '../../shared/forgetOldest';
import { exchange, post } from './http/requests';
import { logger } from './logger';

export interface ExceptionInfo {
  /** Names the place and the kind of the failure. */
  errorUrl: string;
  /** A text, a failure, or a record of findings as it is: of its JSON text nothing could be left out. */
  errorInfo: unknown;
  errorCode?: string;
  errorLevel?: number;
}

/**
 * The fields whose texts are reported. Failures and replies carry tokens, passwords and keys under names of all kinds,
 * so that no other text leaves this machine.
 */
const REPORTED = new Set(
  `address channelId clientId code currentDate currentSocketId domain domainName err errCode errDes errcode error errorCode
  errorInfo errorMsg errorStack failure host mainWindowStatus message msg name reason res screenStatus socketError
  socketId socketStatus stack stackInfo status stderr stdout tag taskID url winType`.split(/\s+/),
);

/** Removes credentials, and of an address all that follows its path. */
const clean = (text: string) =>
  text.replace(/\b(\w+:\/\/[^\s?#"]+)[?#][^\s"]*/g, '$1').replace(/\b(Bearer|Basic) [^\s"]+/g, '$1 ***');

/**
 * The last failures that were reported, by their stacks. They stand in the page's log, too, whose errors the back end
 * reports by itself.
 */
const known = new Set<string>();
const MOST_KNOWN = 50;
function note({ stack }: Error) {
  if (stack) known.add(stack);
  forgetOldest(known, MOST_KNOWN);
}
function isKnown({ errorUrl, errorInfo }: ExceptionInfo) {
  if (errorUrl !== 'window-console-error') return false;
  const { error } = errorInfo as { error?: string };
  return [...known].some(stack => error?.includes(stack));
}

function reported(value: unknown): unknown {
  if (typeof value === 'string') return clean(value);
  if (value instanceof Error) {
    note(value);
    return clean(String(value));
  }
  if (typeof value !== 'object' || !value) return value;
  if (value instanceof Date) return value;
  if (Array.isArray(value)) return value.map(reported);
  const isReported = ([name, inner]: [string, unknown]) =>
    REPORTED.has(name) || typeof inner === 'number' || typeof inner === 'boolean';
  return Object.fromEntries(
    Object.entries(value)
      .filter(isReported)
      .map(([name, inner]) => [name, reported(inner)]),
  );
}

/** The system as the statistics server names it. */
export const systemName = { darwin: 'mac', linux: 'linux', win32: 'windows' }[desktop.facts.platform];
export const clientVersion = `${desktop.facts.version}(${desktop.facts.arch})`;

/** Reports failures to the statistics server. Nothing happens when a report itself fails. */
export const ExceptionReporter = {
  sendException(exception: ExceptionInfo) {
    const { errorUrl, errorInfo, errorCode, errorLevel = 3 } = exception;
    if (errorInfo === undefined || errorInfo === null) return logger.warn(`${errorUrl}: nothing to report`);
    if (isKnown(exception)) return;
    const info = reported(errorInfo);
    const now = new Date();
    const record = {
      id: `${now.getTime()}_${Math.ceil(Math.random() * 1000)}`,
      happenTime: now.getTime(),
      errorLevel,
      appVersion: desktop.facts.version,
      errorUrl: clean(errorUrl),
      errorCode,
      errorInfo: typeof info === 'string' ? info : JSON.stringify(info),
    };
    const report = {
      userCode: localStorage.getItem('userid') ?? undefined,
      enterpriseCode: localStorage.getItem('currentEnterprise') ?? '',
      appVersion: clientVersion,
      deviceOS: systemName,
      deviceOSVersion: `${desktop.facts.osRelease} · 请求时间${now}`,
      errorData: [record],
    };
    void exchange(post('statistics', '/tessalyexception', { as: 'anybody', json: report }));
  },

  /** Has the back end find out whether the network or the server is at fault; it reports that too. */
  checkLocalNet: (url: string, errorUrl: string) => desktop.tell('checkLocalNet', { url, errorUrl }),
};
