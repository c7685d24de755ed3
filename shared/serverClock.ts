// Both sides have it, but the types that they share don't.
declare const performance: { now(): number };

/** The servers' time when one has last answered, and what this machine's clocks said then. */
let learned: { time: number; wall: number; running: number } | undefined;

/**
 * The time by which servers date messages and judge how old they are. The clock on the wall may be put back after an
 * answer, the other one stands still while the machine sleeps.
 */
export const serverTime = () => {
  if (!learned) return Date.now();
  const { time, wall, running } = learned;
  return time + Math.max(Date.now() - wall, Math.floor(performance.now() - running));
};

/**
 * Learns from the date in a server's answer, which is in whole seconds, and from when the server was asked: the clocks
 * differ by as little as explains both.
 */
export function learnServerTime(date: string | undefined, askedAt: number) {
  const answeredAt = Date.parse(date ?? '');
  if (!answeredAt) return;
  const aheadMs = Math.max(askedAt - answeredAt - 1000, Math.min(0, Date.now() - answeredAt));
  learned = { time: Date.now() - aheadMs, wall: Date.now(), running: performance.now() };
}
