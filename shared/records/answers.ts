/** Some servers refuse a request with status 200, each in its own way. */
export function saysNo(answer: unknown) {
  const { result, errCode, success } = (answer ?? {}) as { result?: unknown; errCode?: unknown; success?: unknown };
  const isOtherWord = typeof result === 'string' && !/^(success|ok)$/i.test(result);
  return isOtherWord || success === false || Boolean(errCode && String(errCode) !== '0');
}
