export const pause = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms));

/** Something went out, and nothing came back in time. */
export class TimeoutError extends Error {
  readonly isUnanswered = true;
}

/** What `work` brings; fails with the tag and "_timeout" when that takes longer. */
export function timeoutPromise<Result>(work: Promise<Result>, ms = 15_000, tag = '') {
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new TimeoutError(`${tag}_timeout`)), ms);
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
