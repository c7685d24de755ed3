import { whileHere } from './here';
import { pause } from './utils/waiting';

/**
 * Whether a request went out and no answer came: the server may have done what it was asked for, or not. The modules
 * that send know when that is so.
 */
export const isUnanswered = (error: unknown) =>
  (error as { isUnanswered?: boolean } | undefined)?.isUnanswered === true;

/** A busy server may still do something this long after its connection has gone. */
const LATE_MS = 5000;

/** Looks for what was asked for without an answer until `since`: at once, and again when it can't come any more. */
export async function findLate<Found>(look: () => Promise<Found>, since: number) {
  const found = await look();
  const agoMs = Math.max(0, Date.now() - since); // the clock may have been set back
  if (found || agoMs >= LATE_MS) return found;
  await whileHere(pause(LATE_MS - agoMs));
  return look();
}

/**
 * Does what must happen once. Where no answer comes, `look` asks the server whether it counted, and answers what there
 * is then; nothing, or false, where it didn't. `triedAt`: an earlier try without an answer may have counted, too.
 *
 * Where it does no harm to do a thing twice, its endpoint says `isRepeatable` instead.
 */
export async function once<Done, Found>(act: () => Promise<Done>, look: () => Promise<Found>, triedAt?: number) {
  const earlier = triedAt !== undefined && (await findLate(look, triedAt));
  if (earlier) return earlier;
  try {
    return await act();
  } catch (error) {
    if (!isUnanswered(error)) throw error;
    const found = await findLate(look, Date.now()).catch(() => undefined); // nobody knows then
    if (!found) throw error;
    return found;
  }
}
