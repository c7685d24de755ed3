/** A page for signing in, or an error, which somebody between has sent in a server's place. */
export const isPage = (answer: unknown) => typeof answer === 'string' && /^\s*</.test(answer);

/** Some servers refuse a request with status 200, each in its own way. */
export function saysNo(answer: unknown) {
  const { result, errCode, success } = (answer ?? {}) as { result?: unknown; errCode?: unknown; success?: unknown };
  const isOtherWord = typeof result === 'string' && !/^(success|ok)$/i.test(result);
  return isOtherWord || success === false || Boolean(errCode && String(errCode) !== '0');
}

/** A server that is in trouble has decided nothing. Some say so with status 200. */
export const isInTrouble = (status = 0, errCode?: unknown) => status >= 500 || String(errCode).startsWith('5');

/** Whether a server does what it was asked for. */
export const hasAgreed = (status: number | undefined, answer: unknown) =>
  (status === 200 || status === 204) && !isPage(answer) && !saysNo(answer);
