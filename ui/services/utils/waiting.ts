export const pause = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms));

/** Never resolves; fails with the tag and "_timeout". Race it against a request. */
export const timeoutPromise = (ms = 15_000, tag = '') =>
  new Promise<never>((_, reject) => setTimeout(() => reject(`${tag}_timeout`), ms));
