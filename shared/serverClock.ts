/** How far this machine's clock is ahead of the servers'. */
let aheadMs = 0;

/** The time by which servers date messages and judge how old they are. */
export const serverTime = () => Date.now() - aheadMs;

/**
 * Learns from the date in a server's answer, which is in whole seconds, and from when the server was asked: the clocks
 * differ by as little as explains both.
 */
export function learnServerTime(date: string | undefined, askedAt: number) {
  const answeredAt = Date.parse(date ?? '');
  if (answeredAt) aheadMs = Math.max(askedAt - answeredAt - 1000, Math.min(0, Date.now() - answeredAt));
}
