/** The answers' dates have whole seconds, so that a message may be this much newer. */
const SECOND_MS = 1000;

let known: { time: number; at: number } | undefined;

/** The chat server's time. This machine's clock may be hours off, and be put right at any moment. */
export const serverNow = () => (known ? Math.floor(known.time + performance.now() - known.at) : Date.now());

/** Takes the date of an answer that has just come. */
export function setServerTime(date = '') {
  const time = Date.parse(date);
  if (time) known = { time, at: performance.now() };
}

/** A message has just come: nothing that follows it is older. */
export function hearServerTime(time: number) {
  const aheadMs = time - serverNow();
  if (known && aheadMs > 0 && aheadMs <= SECOND_MS) known.time += aheadMs;
}
