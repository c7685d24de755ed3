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

/** After this time it is looked for the first time whether a server that doesn't answer has done its work. */
const PATIENCE_MS = 4000;

/** Answers what `act` does, or what there is of it while its answer is still due: that may be lost. */
async function actOrFind<Done, Found>(act: () => Promise<Done>, look: () => Promise<Found | false | undefined>) {
  let isOver = false;
  const acting = act().finally(() => (isOver = true));
  const find = async () => {
    for (let pauseMs = PATIENCE_MS; !isOver; pauseMs *= 2) {
      await whileHere(pause(pauseMs));
      const found = !isOver && (await look().catch(() => undefined));
      if (found) return found;
    }
    return acting;
  };
  return Promise.race([acting, find()]);
}

/** What nobody has answered for, and how to find it. */
const open = new Map<string, () => Promise<unknown>>();
/** What is being done. Whoever asks for it meanwhile gets the same outcome. */
const underWay = new Map<string, Promise<unknown>>();
forEnterprise(() => {
  open.clear();
  underWay.clear();
});

async function actOnce<Done, Found>(
  what: string,
  act: () => Promise<Done>,
  look: () => Promise<Found | false | undefined>,
) {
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

/**
 * Does what must happen once. Where no answer comes, `look` asks the server whether it counted, and answers what there
 * is then; nothing, or false, where it didn't. If that can't be had either it fails, and the next try for the same
 * `what` looks first.
 *
 * Where it does no harm to do a thing twice, its endpoint says `isRepeatable` instead.
 */
export function once<Done, Found>(
  what: string,
  act: () => Promise<Done>,
  look: () => Promise<Found | false | undefined>,
) {
  if (underWay.has(what)) return underWay.get(what) as Promise<Done | Found>;
  const work = actOnce(what, act, look).finally(() => underWay.delete(what));
  underWay.set(what, work);
  return work;
}
