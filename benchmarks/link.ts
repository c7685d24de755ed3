/*
 * Measures how long 10,000 messages take from a colleague's first push until they are stored,
 * against bare inserts of the same rows. One platform process and one signed-in back end serve all
 * rounds. In each round `receive` starts the flood, counts the events that reach the page and
 * waits for the store; the newest rows are then read back and written by `insertBare` to a
 * database in a folder of its own. The best round counts, for the ratio as for the lateness of the
 * loop.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { Connection } from '../backend/store/connection';
import { upgradeSchema } from '../backend/store/schema';
import { type BackEnd, openBackEnd } from '../testing/backEnd';
import { lowest, type Measure, type Ratio, ratioOfMs } from '../testing/measure';
import { startPlatformScript } from '../testing/script';

const COUNT = 10_000;
/** The fastest round counts, since other programs can only slow them down. */
const ROUNDS = 3;

/** The time to write the rows with one prepared statement in one transaction. */
function insertBare(rows: Record<string, unknown>[]) {
  // A new folder for each call, so that every round inserts into an empty table.
  const folder = mkdtempSync(join(tmpdir(), 'bare-'));
  const file = new Connection(join(folder, 'bare.db'), 'benchmark-key-16');
  upgradeSchema(file);
  const columns = Object.keys(rows[0]);
  const insert = `INSERT INTO message (${columns}) VALUES (${columns.map(() => '?')})`;
  const start = performance.now();
  file.transaction(() => {
    for (const row of rows) file.run(insert, Object.values(row));
  });
  const ms = performance.now() - start;
  file.close();
  // Only after the connection is closed; the retries help while the system still holds a file.
  rmSync(folder, { recursive: true, maxRetries: 5 });
  return ms;
}

/** Lets a colleague write many messages, and measures the time from the first push to the last committed row. */
async function receive({ page, stored }: BackEnd, flood: () => Promise<unknown>) {
  // The listener is in place before the flood starts, so early messages are counted too.
  const arrived = new Promise<void>(resolve => {
    let count = 0;
    const end = page.on('newMessage', () => {
      if (++count < COUNT) return;
      // Removes the listener, or it would go on counting in the next round.
      end();
      resolve();
    });
  });
  const delay = monitorEventLoopDelay({ resolution: 1 });
  delay.enable();
  const start = performance.now();
  const sent = flood();
  await arrived;
  // The page may hear of a message before its row is committed, so the clock runs on until the
  // store is done.
  await stored();
  const ms = performance.now() - start;
  delay.disable();
  // The sender's own answer is awaited outside the measured time.
  await sent;
  return { ms, lateMs: delay.max / 1e6 };
}

/** The platform runs in a process of its own, as it does for users. */
export async function messagesOverTheLink(): Promise<Measure[]> {
  const { facts, control, stop } = await startPlatformScript(10);
  const backEnd = openBackEnd(facts);
  await backEnd.signIn();
  // Messages can be pushed only over an open socket, and signing in doesn't wait for it.
  while (!backEnd.linkManager.socket?.isOpen) await new Promise(resolve => setTimeout(resolve, 10));
  const { id: me, enterprises } = facts.accounts[0];
  const groups = (await control.conversations(me, enterprises[0].id)).filter(({ type }) => type === 'GROUP');
  const colleague = groups[0].members.find(id => id !== me) ?? '';

  const ratios: Ratio[] = [];
  const latenesses: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const { ms, lateMs } = await receive(backEnd, () => control.flood(colleague, groups[0].id, COUNT));
    // The database keeps the rows of earlier rounds: after the second round it holds 20,000, of
    // which the newest 10,000 belong to that round.
    const newest = `SELECT * FROM message ORDER BY creation_date DESC LIMIT ${COUNT}`;
    const rows = backEnd.rows<Record<string, unknown>>(enterprises[0].id, newest);
    if (rows.length < COUNT) throw new Error(`only ${rows.length} messages are stored`);
    ratios.push(ratioOfMs(ms, insertBare(rows)));
    latenesses.push(lateMs);
  }
  await backEnd.close();
  stop();
  return [
    { name: `${COUNT} messages, first push to last row, against bare inserts`, ...lowest(ratios), bound: 4.5 },
    { name: 'latest turn of the loop meanwhile, in ms', value: Math.min(...latenesses), bound: 50 },
  ];
}
