import type { PageDesktop } from '../desktop/page';
import { type Measure, ratioOfMs } from '../testing/measure';
import { startPlatform } from '../testing/platform';
import { startProgram } from '../testing/program';

declare const tessaly: PageDesktop;

const DELAY_MS = 200;
/** Token, profile and device state have to be fetched one after the other. */
const ANSWERS = 3;
const ROUNDS = 3;

/** The time from the click on "log in" until the signed-in user is painted. */
async function measure() {
  const platform = await startPlatform({ people: 10 });
  const program = await startProgram({ settings: platform.settings, env: { LANG: 'en_US.UTF-8' } });
  try {
    const page = await program.page('main');
    const { id, login, password, enterprises } = platform.accounts[0];
    // The enterprise is chosen already, as for people who have signed in before.
    const last = { store: 'config', key: `${id}_user_last_selected_enterpriseId`, value: enterprises[0].id } as const;
    await page.evaluate(last => tessaly.callNow('setSetting', last), last);
    await page.getByPlaceholder('Name or Email').fill(login);
    await page.getByPlaceholder('Password').fill(password);
    await page.getByRole('checkbox', { name: 'I have read' }).check();
    await platform.control.misbehave('*', { delayMs: DELAY_MS });
    return await page.evaluate(
      () =>
        new Promise<number>(resolve => {
          const start = performance.now();
          const loginButton = [...document.querySelectorAll('button')].find(
            ({ textContent }) => textContent === 'Login',
          );
          loginButton?.click();
          new MutationObserver((_, observer) => {
            if (!document.querySelector('.main-frame')) return;
            observer.disconnect();
            // A second frame begins only when the first is on the screen.
            requestAnimationFrame(() => requestAnimationFrame(() => resolve(performance.now() - start)));
          }).observe(document.body, { childList: true, subtree: true });
        }),
    );
  } finally {
    await program.stop();
    await platform.close();
  }
}

export async function signIn(): Promise<Measure[]> {
  const times: number[] = [];
  while (times.length < ROUNDS) times.push(await measure());
  const best = Math.min(...times); // other programs can only slow them down
  return [
    {
      name: 'sign-in with slow answers against the answers alone',
      ...ratioOfMs(best, ANSWERS * DELAY_MS),
      bound: 1.5,
    },
  ];
}
