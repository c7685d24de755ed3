import { desktop } from '../../desktop/page';
import type { AskAboutEnterprise } from '../../shared/contract';
import { makeQueue } from '../../shared/queue';
import { getCurrentEnterprise } from './session/identity';
import { pause } from './utils/waiting';

let stay = 0;
let isOnTheWay = false;

const resets: (() => void)[] = [];
/**
 * Runs `reset` after each switch to another enterprise. Every file with state of one enterprise clears it in this way.
 */
export const forEnterprise = (reset: () => void) => void resets.push(reset);

/** A queue for work about the current enterprise. Each has its own: what was under way at a switch may never end. */
export function makeEnterpriseQueue() {
  let inTurn = makeQueue();
  forEnterprise(() => (inTurn = makeQueue()));
  return <Answer>(work: () => Answer | Promise<Answer>) => inTurn(work);
}

/**
 * Whether something belongs to the enterprise that the user is in. True also where either of the two isn't known. On the
 * way to another one nothing does: what is begun then ends with the arrival.
 */
export const isHere = (enterprise?: string) => {
  if (isOnTheWay) return false;
  const current = String(getCurrentEnterprise());
  return !enterprise || !current || enterprise === current;
};

/** To be called before the session names another enterprise, in which the back end isn't yet. */
export const depart = () => void (isOnTheWay = true);
/** To be called when the back end has switched to another enterprise: from then on this page belongs to that one. */
export function arrive() {
  stay++;
  isOnTheWay = false;
  for (const reset of resets) reset();
}

/**
 * Awaits something about the current enterprise. When the user switches to another one meanwhile, this never resolves:
 * the code behind the `await` would take the old enterprise's data for the new one's.
 */
export async function whileHere<Result>(result: Promise<Result>): Promise<Result> {
  const [began, enterprise] = [stay, String(getCurrentEnterprise())];
  try {
    return await result;
  } finally {
    if (began !== stay || !isHere(enterprise)) await new Promise(() => {});
  }
}

/**
 * Messages to the back end about the current enterprise. It refuses them when it has switched to another one. On the way
 * there nothing is asked: after the arrival everything is asked anew.
 */
export const here: AskAboutEnterprise = {
  tell: (...message) => desktop.about(String(getCurrentEnterprise())).tell(...message),
  call: (...message) =>
    isOnTheWay ? new Promise(() => {}) : whileHere(desktop.about(String(getCurrentEnterprise())).call(...message)),
};

const held = new Set<Promise<unknown>>();
/**
 * Registers work that brings something of the user's to the back end, such as files: a switch to another enterprise
 * waits until it is done.
 */
export function beforeLeaving<Result>(work: Promise<Result>) {
  held.add(work);
  const end = () => void held.delete(work);
  work.then(end, end);
  return work;
}
forEnterprise(() => held.clear()); // work for the old enterprise may never end, see `whileHere`
/** A picture on a network drive that has stopped answering would hold the user for good. */
const LONGEST_MS = 60_000;
/** Answers whether all of it has ended in time. */
export async function handOver() {
  const end = pause(LONGEST_MS);
  for (; held.size; await pause(0)) if (!(await Promise.race([Promise.allSettled(held), end]))) return false;
  return true;
}
