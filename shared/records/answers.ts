import { wordsOf } from './fields';

/** A page for signing in, or an error, which somebody between has sent in a server's place. */
export const isPage = (answer: unknown) => typeof answer === 'string' && /^\s*</.test(answer);

/** How servers say that all is well where an error or an outcome would stand. */
const ALL_WELL = /^(0+|2\d\d|ok|success(ful|fully)?|succeeded|created|accepted|done|true|none|null|成功|\{\}|\[\])?$/i;
const isWell = (said: unknown) => ALL_WELL.test(wordsOf(said).trim());

/**
 * Some servers refuse a request with status 200, each in its own way: by an outcome or an error that doesn't say that all
 * is well. What else is in the answer proves nothing, since many fill all its fields: with no people, or state 0.
 */
function saysNo(answer: unknown) {
  const { success, result, errCode, errorCode, error } = (answer ?? {}) as Record<string, unknown>;
  const isNo = [success, result].some(outcome => outcome === false || outcome === 'false');
  return isNo || (typeof result === 'string' && !isWell(result)) || ![errCode, errorCode, error].every(isWell);
}

/** A server that is in trouble has decided nothing. Some say so with status 200. */
export const isInTrouble = (status = 0, errCode?: unknown) => status >= 500 || wordsOf(errCode).startsWith('5');

export const isSuccess = (status = 0) => status >= 200 && status < 300;

/** Whether a server does what it was asked for. */
export const hasAgreed = (status: number | undefined, answer: unknown) =>
  isSuccess(status) && !isPage(answer) && !saysNo(answer);
