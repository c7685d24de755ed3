import { desktop } from '../../desktop/page';
import type { AskAboutEnterprise } from '../../shared/messages';
import { getCurrentEnterprise } from './session/identity';
import { pause } from './utils/waiting';

const resets: (() => void)[] = [];
/** Runs whenever the user has come into another enterprise: it stands beside the state that it clears. */
export const forEnterprise = (reset: () => void) => void resets.push(reset);

/** Whether something belongs to the enterprise that the user is in; before the page has its session there is none to leave. */
export const isHere = (enterprise?: string) => {
  const current = String(getCurrentEnterprise());
  return !enterprise || !current || enterprise === current;
};

let stay = 0;
/** The back end is in another enterprise now, and this page follows it. */
export function arrive() {
  stay++;
  for (const reset of resets) reset();
}

/**
 * Work about an enterprise ends where the user leaves it: it hears no more of what it waits for. So whatever it does
 * after a pause is still about the enterprise in which it began.
 */
export async function whileHere<Result>(result: Promise<Result>): Promise<Result> {
  const [began, enterprise] = [stay, String(getCurrentEnterprise())];
  try {
    return await result;
  } finally {
    if (began !== stay || !isHere(enterprise)) await new Promise(() => {});
  }
}

/** Tells and asks the back end what is about the enterprise that the user is in. */
export const here: AskAboutEnterprise = {
  tell: (...message) => desktop.about(String(getCurrentEnterprise())).tell(...message),
  call: (...message) => whileHere(desktop.about(String(getCurrentEnterprise())).call(...message)),
};

const held = new Set<Promise<unknown>>();
/** What the user has given and the back end doesn't have yet: they leave the enterprise only after it. */
export function beforeLeaving<Result>(work: Promise<Result>) {
  held.add(work);
  const end = () => void held.delete(work);
  work.then(end, end);
  return work;
}
forEnterprise(() => held.clear()); // what has begun during the change never ends
export async function handOver() {
  for (; held.size; await pause(0)) await Promise.allSettled(held);
}
