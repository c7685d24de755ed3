// Both sides have it, but the types that they share don't.
declare const performance: { now(): number };

/** What this machine's two clocks say. */
export const readClocks = () => ({ wall: Date.now(), running: performance.now() });
type Clocks = ReturnType<typeof readClocks>;

/** The servers' time when one has last answered, and what this machine's clocks said then. */
let learned: ({ time: number } & Clocks) | undefined;

/**
 * The time by which servers date messages and judge how old they are. The clock on the wall may be put back after an
 * answer, the other one stands still while the machine sleeps.
 */
export const serverTime = () => {
  if (!learned) return Date.now();
  const { time, wall, running } = learned;
  return time + Math.max(Date.now() - wall, Math.floor(performance.now() - running));
};

/** An answer during which the clocks moved apart by more tells nothing: somebody has set one, or the machine slept. */
const APART_MS = 1000;

/**
 * Learns from the date in a server's answer, which is in whole seconds, and from when the server was asked: the clocks
 * differ by as little as explains both.
 */
export function learnServerTime(date: string | undefined, asked: Clocks) {
  const answeredAt = Date.parse(date ?? '');
  const now = readClocks();
  const apartMs = now.wall - asked.wall - (now.running - asked.running);
  if (!answeredAt || Math.abs(apartMs) > APART_MS) return;
  const aheadMs = Math.max(asked.wall - answeredAt - 1000, Math.min(0, now.wall - answeredAt));
  learned = { time: now.wall - aheadMs, ...now };
}
