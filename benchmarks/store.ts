/*
 * Measures the store without the platform: saving pushed messages, reading the newest of a
 * conversation among a million, and requests from a page in the real browser. The first two are
 * compared with plain SQL on the same generated rows, the last with requests that do nothing.
 * Where both sides are quick, they take turns for 100 rounds of 20 runs, so that a disturbance is
 * likely to meet both. Rows and baselines are made from `makeMessage` and `insertBare`, which need
 * no random numbers and give the same data each time.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { openHttp } from '../backend/http';
import { proxyFor } from '../backend/proxies';
import { Connection } from '../backend/store/connection';
import { dropMessageIndex } from '../backend/store/messageIndex';
import { upgradeSchema } from '../backend/store/schema';
import { startDesktop } from '../desktop';
import { JsonText } from '../shared/contract';
import type { Message } from '../shared/records';
import { startDisplay } from '../testing/display';
import { type Measure, ratioOf, ratioOfMs } from '../testing/measure';
import { KEY, withStore } from '../testing/store';

const ENTERPRISE = 'E1';
const ME = { currentEnterprise: ENTERPRISE, userProfile: { id: 7 } };

/** The time for twenty runs one after the other, in milliseconds. */
async function timeOf(run: () => unknown) {
  const start = performance.now();
  for (let count = 0; count < 20; count++) await run();
  return performance.now() - start;
}

/**
 * The index decides everything: message 2057 goes to channel c57, comes from user 1007 and is
 * dated 2057 seconds after the first. No two messages share a date, so the newest are always the
 * same.
 */
const makeMessage = (index: number): Message => ({
  id: `m${index}`,
  type: 'text/plain',
  channel: `c${index % 1000}`,
  from: { user: String(1000 + (index % 50)), enterprise: ENTERPRISE },
  creationDate: 1_735_689_600_000 + index * 1000,
  sendState: 'msg_successful',
  content: { text: `第${index}条消息：明天上午十点在三楼会议室讨论预算，请带上 budget-${index}.xlsx` },
});

/** Writes the same rows as the store, with one prepared statement in one transaction. */
function insertBare(db: Connection, messages: Iterable<Message>) {
  db.transaction(() => {
    // Takes any iterable, so a generator can supply a million messages without holding them all in
    // memory.
    for (const { id, type, from, channel, creationDate, content } of messages)
      db.run(
        `INSERT INTO message (id, version, type, from_user, from_enterprise, channel, send_state, creation_date, display,
           content) VALUES (?, ?, ?, ?, ?, ?, 'msg_successful', ?, ?, ?)`,
        [
          ...[id, '1.0', type, from.user, from.enterprise, channel],
          ...[creationDate, content.text, JSON.stringify(content)],
        ],
      );
  });
}

/** The time from the first push to the last committed row. */
export const measurePushes = () =>
  withStore(ME, async ({ manager, home }): Promise<Measure[]> => {
    // Made before either clock starts, and used by both sides.
    const messages = Array.from({ length: 10_000 }, (_, index) => makeMessage(index));
    const bare = new Connection(join(home, 'bare.db'), KEY);
    upgradeSchema(bare);
    // The baseline writes rows alone, without the cost of keeping the search index.
    dropMessageIndex(bare);
    const bareStart = performance.now();
    insertBare(bare, messages);
    const bareMs = performance.now() - bareStart;
    bare.close();

    const delay = monitorEventLoopDelay({ resolution: 1 });
    delay.enable();
    const start = performance.now();
    const saves: Promise<unknown>[] = [];
    for (const message of messages) {
      // Not awaited one by one: messages pile up as they do when pushed quickly, and the store may
      // save several together.
      saves.push(manager.store.receiveMessage(message, '7'));
      // Lets the event loop do other work, as in the program.
      if (saves.length % 20 === 0) await new Promise(setImmediate);
    }
    // The clock stops when the last save has been answered.
    await Promise.all(saves);
    const storeMs = performance.now() - start;
    delay.disable();
    return [
      { name: '10,000 pushed messages / the bare inserts of their rows', ...ratioOfMs(storeMs, bareMs), bound: 5 },
      { name: 'how late the loop was meanwhile, in ms', value: delay.max / 1e6, bound: 50 },
    ];
  });

/** Opens a conversation among a million messages. */
export const measureNewestMessages = () =>
  withStore(ME, async ({ manager, file }): Promise<Measure[]> => {
    const bare = new Connection(file, KEY);
    insertBare(
      bare,
      (function* () {
        // The million rows are yielded one at a time, inside the single transaction of
        // `insertBare`.
        for (let index = 0; index < 1_000_000; index++) yield makeMessage(index);
      })(),
    );

    const queryBare = () =>
      bare.all('SELECT * FROM message WHERE channel = ? ORDER BY creation_date DESC LIMIT 50', ['c5']);
    const query = () =>
      manager.handlers.calls.dbQuery({ method: 'findChannelMsgs', data: { cid: 'c5', limit: 50 } }, undefined as never);
    // Channel c5 holds 1000 of the million messages (5, 1005, 2005 and so on), so a full answer
    // has exactly 50. Anything else throws before time is spent on measuring.
    const answer = await query();
    if (!(answer instanceof JsonText) || (answer.toJSON() as unknown[]).length !== 50) throw new Error('no messages');

    const times = { bare: [] as number[], store: [] as number[] };
    for (let round = 0; round < 100; round++) {
      // Each entry stands for 20 queries, since a single one is too short to time well.
      times.bare.push(await timeOf(queryBare));
      times.store.push(await timeOf(query));
    }
    bare.close();
    const ratio = ratioOf(times.store, times.bare);
    return [{ name: '20 times the newest 50 messages among 1,000,000 / their bare query', ...ratio, bound: 3.5 }];
  });

/** The time for a request from a page in the real browser to the database and back. */
export const measurePageRequests = () =>
  withStore(ME, async ({ manager, home }): Promise<Measure[]> => {
    // 900 characters and the other fields make an answer of about 1 KB.
    await manager.store.saveGroupAnnouncement({ channel: 'c', announcement: 'x'.repeat(900), readState: '1' });
    // The page measures by itself, so the times include its whole way to the database and back. It
    // starts on loading and reports once, after 100 rounds.
    writeFileSync(
      join(home, 'index.html'),
      `<script type="module">
        const measure = async (name, data) => {
          const start = performance.now();
          for (let count = 0; count < 20; count++) await tessaly.call(name, data);
          return performance.now() - start;
        };
        const request = { method: 'findGroupAnnouncement', data: { channelId: 'c' } };
        const times = { empty: [], request: [] };
        for (let round = 0; round < 100; round++) {
          times.empty.push(await measure('empty'));
          times.request.push(await measure('dbQuery', request));
        }
        tessaly.tell('times', times);
      </script>`,
    );
    const display = await startDisplay();
    // The browser inherits the environment of this process, so the display must be set before the
    // desktop starts.
    Object.assign(process.env, display.env);
    const log = { warn: console.warn, error: console.error };
    const desktop = await startDesktop({
      name: 'Tessaly',
      icon: '',
      home,
      pages: home,
      schemes: [],
      facts: {} as never,
      network: { openHttp, proxyFor },
      log,
    });
    try {
      // The page needs these handlers for `dbQuery` as well as the ones below for `empty` and
      // `times`.
      desktop.answer(manager.handlers);
      const times = await new Promise<{ empty: number[]; request: number[] }>(resolve => {
        // Answers have to be in place before the window opens, because the page sends its first
        // request as soon as it loads. The promise resolves with the times that the page tells.
        desktop.answer({ tells: { times: resolve }, calls: { empty() {} }, callsNow: {}, events: {} } as never);
        desktop.openWindow({ path: '/index.html' });
      });
      const ratio = ratioOf(times.request, times.empty);
      return [{ name: "a page's 20 database requests of 1 KB / empty requests", ...ratio, bound: 2 }];
    } finally {
      // The desktop closes first, as its windows stand on the display.
      await desktop.close();
      await display.stop();
    }
  });
