import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from './page';

const PULSE_MS = 2000;
/** A page that doesn't answer within this time counts as stuck. */
const PATIENCE_MS = 5000;
const AGAIN_MS = 50;

const rest = (timeMs: number) => sleep(timeMs, undefined, { ref: false });

/**
 * Checks again and again whether the page in use answers. When it doesn't, `wake` is called until it does: the browser
 * stands still while it waits for another program's clipboard.
 */
export async function keepAwake(ended: Promise<void>, pageInUse: () => Page | undefined, wake: () => void) {
  let hasEnded = false;
  void ended.then(() => void (hasEnded = true));
  while (!hasEnded) {
    await rest(PULSE_MS);
    let isAwake = false;
    const hear = () => void (isAwake = true); // an error is an answer, too: the page has gone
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
