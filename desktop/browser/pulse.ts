import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from './page';

const PULSE_MS = 2000;
/** Nobody waits longer for what they paste. */
const PATIENCE_MS = 3000;
const AGAIN_MS = 50;

const rest = (timeMs: number) => sleep(timeMs, undefined, { ref: false });

/** Asks the page that is in use time and again whether it is awake; where it isn't, `wake` is called until it is. */
export async function keepAwake(ended: Promise<void>, pageInUse: () => Page | undefined, wake: () => void) {
  let hasEnded = false;
  void ended.then(() => void (hasEnded = true));
  while (!hasEnded) {
    await rest(PULSE_MS);
    let isAwake = false;
    const hear = () => void (isAwake = true); // also when it has gone: then it waits for nothing
    const answered = Promise.resolve(pageInUse()?.session.send('Runtime.evaluate', { expression: '0' })).then(
      hear,
      hear,
    );
    await Promise.race([answered, rest(PATIENCE_MS)]);
    while (!isAwake && !hasEnded) {
      wake();
      await Promise.race([answered, rest(AGAIN_MS)]);
    }
  }
}
