/*
 * Measures in the real page how long opening a conversation takes, compared with showing the same
 * number of messages as plain paragraphs, and whether memory grows with many switches. The
 * conversations are prepared on the platform before the program starts, and the page gets time to
 * store them. One pass of `openAll` warms up and three count. The memory comparison comes last, in
 * the same page, so it starts from a state in which the conversations have been opened before.
 */
import type { Page } from 'playwright-core';
import type { PageDesktop } from '../desktop/page';
import { lowest, type Measure, ratioOfBytes, ratioOfMs } from '../testing/measure';
import { startPlatform } from '../testing/platform';
import { startProgram } from '../testing/program';
import { signIn, signInPage } from '../testing/signIn';

declare const tessaly: PageDesktop;

/**
 * Opens each visible conversation. Then asks the database for the same messages and shows them as plain paragraphs.
 * Answers the median of both in milliseconds, until they are painted.
 */
const openAll = (page: Page) =>
  page.evaluate(async () => {
    // Looks once per frame until `isThere` holds, then waits for that frame to be painted. It has
    // no time limit, so the condition must come true; without one, it waits for a single frame.
    const painted = (isThere = () => true) =>
      new Promise(resolve => {
        const look = () => {
          if (!isThere()) return requestAnimationFrame(look);
          const { port1, port2 } = new MessageChannel(); // its event comes after the frame is painted
          port1.onmessage = resolve;
          port2.postMessage(undefined);
        };
        requestAnimationFrame(look);
      });
    const messages = () => document.querySelectorAll('[id^=message-]');
    const times = { opened: [] as number[], written: [] as number[] };
    // Covers the whole window while it is shown, and is hidden again before the next row is
    // clicked.
    const plain = document.body.appendChild(document.createElement('div'));
    plain.style.cssText = 'position: fixed; inset: 0; overflow: auto; z-index: 9999; background: white';
    plain.hidden = true;
    for (const row of document.querySelectorAll<HTMLElement>('.channel-row')) {
      const cid = row.id.replace('channel-', '');
      const ask = (limit: number) => tessaly.call('dbQuery', { method: 'findChannelMsgs', data: { cid, limit } });
      // A conversation without messages would never meet the condition below.
      if (!((await ask(1)) as unknown[]).length) continue;
      // After the click, messages of the previous conversation may still stand there. Only another
      // first element shows that the new ones have arrived; it is undefined if none were shown.
      const [before] = messages();
      let start = performance.now();
      row.click();
      await painted(() => messages().length > 0 && messages()[0] !== before);
      times.opened.push(performance.now() - start);
      // The paragraphs get as many messages as the conversation has just shown, so both sides draw
      // the same number.
      const limit = messages().length;
      await new Promise(resolve => setTimeout(resolve, 300)); // waits for what is loaded after the messages

      // The request to the database is part of the time, as it is when a conversation opens.
      start = performance.now();
      const found = await ask(limit);
      plain.hidden = false;
      plain.replaceChildren(
        ...(Array.isArray(found) ? found : []).map(message => {
          const paragraph = document.createElement('p');
          paragraph.textContent = JSON.stringify(message);
          return paragraph;
        }),
      );
      await painted();
      times.written.push(performance.now() - start);
      plain.hidden = true;
    }
    plain.remove();
    // Sorted by number, since the default order is that of text. Of 12 values it takes the
    // seventh, of [3, 1, 2] the 2, and of none 0.
    const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? 0;
    return { opened: median(times.opened), written: median(times.written) };
  });

/** Switches between the visible conversations, and answers the memory that the page uses afterwards. */
async function memoryAfter(page: Page, switches: number) {
  await page.evaluate(async switches => {
    const rows = document.querySelectorAll<HTMLElement>('.channel-row');
    for (let count = 0; count < switches; count++) {
      // Starts again at the first row after the last. Without rows the index is NaN, and nothing
      // is clicked.
      rows[count % rows.length]?.click();
      await new Promise(resolve => setTimeout(resolve, 100));
    }
  }, switches);
  const devTools = await page.context().newCDPSession(page);
  // Garbage would otherwise count as used memory, and differ with the moment of the last
  // collection.
  await devTools.send('HeapProfiler.collectGarbage');
  return (await devTools.send('Runtime.getHeapUsage')).usedSize;
}

export async function reading(): Promise<Measure[]> {
  const platform = await startPlatform({ people: 50 });
  await platform.control.turnColleagues(false);
  await platform.control.addConversations(platform.accounts[0].id, 12, { messages: 200 });
  const program = await startProgram({ settings: platform.settings });
  try {
    const page = await program.page('main');
    await signInPage(page, await signIn(platform));
    await page.locator('.channel-row').first().waitFor();
    await page.waitForTimeout(3000); // by then all missed messages are stored
    // The first pass fills caches and its times are dropped.
    await openAll(page);
    const rounds = [await openAll(page), await openAll(page), await openAll(page)];
    const opening = lowest(rounds.map(({ opened, written }) => ratioOfMs(opened, written)));
    // Ten switches set the baseline, so what is loaded once isn't taken for growth. From 50 MB to
    // 56 MB would be 1.12, above the bound of 1.1.
    const first = await memoryAfter(page, 10);
    return [
      { name: 'opening a conversation / its messages as paragraphs', ...opening, bound: 5 },
      { name: 'memory after 200 more switches', ...ratioOfBytes(await memoryAfter(page, 200), first), bound: 1.1 },
    ];
  } finally {
    await program.stop();
    await platform.close();
  }
}
