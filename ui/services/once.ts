import { forEnterprise, whileHere } from './here';
import { pause } from './utils/waiting';

/**
 * Whether a request went out and no answer came: the server may have done what it was asked for, or not. The modules
 * that send know when that is so.
 */
export const isUnanswered = (error: unknown) =>
  (error as { isUnanswered?: boolean } | undefined)?.isUnanswered === true;

/** A busy server may still do something this long after its connection has gone. */
const LATE_MS = 5000;

/**
 * Looks for what was asked for without an answer until `since`, a time of `performance.now()`: at once, and again when it
 * can't come any more.
 */
export async function findLate<Found>(look: () => Promise<Found>, since: number) {
  const found = await look();
  const agoMs = performance.now() - since;
  if (found || agoMs >= LATE_MS) return found;
  await whileHere(pause(LATE_MS - agoMs));
  return look();
}

/** Nobody waits longer than this for the answer of a server that has done its work. */
const PATIENCE_MS = 4000;

/** Answers what `act` does, or what there is of it while its answer is still due. */
async function actOrFind<Done, Found>(act: () => Promise<Done>, look: () => Promise<Found | false | undefined>) {
  let isOver = false;
  const acting = act().finally(() => (isOver = true));
  const find = async () => {
    await whileHere(pause(PATIENCE_MS));
    return (!isOver && (await look().catch(() => undefined))) || acting; // the answer may still come
  };
  return Promise.race([acting, find()]);
}

/** What nobody has answered for, and how to find it. */
const open = new Map<string, () => Promise<unknown>>();
forEnterprise(() => open.clear());

/**
 * Does what must happen once. Where no answer comes, `look` asks the server whether it counted, and answers what there
 * is then; nothing, or false, where it didn't. If that can't be had either it fails, and the next try for the same
 * `what` looks first.
 *
 * Where it does no harm to do a thing twice, its endpoint says `isRepeatable` instead.
 */
export async function once<Done, Found>(
  what: string,
  act: () => Promise<Done>,
  look: () => Promise<Found | false | undefined>,
): Promise<Done | Found> {
  const earlier = (await open.get(what)?.()) as Found | false | undefined;
  open.delete(what);
  if (earlier) return earlier;
  try {
    return await actOrFind(act, look);
  } catch (error) {
    if (!isUnanswered(error)) throw error;
    const lostAt = performance.now();
    const find = () => findLate(look, lostAt);
    open.set(what, find);
    const found = await find().catch(() => undefined); // nobody knows
    if (!found) throw error;
    open.delete(what);
    return found;
  }
}
