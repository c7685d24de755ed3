/*
 * Times the first synchronisation of a 100,000-person directory, searches in it, and keyword
 * searches among a million messages, with bare SQL as the yardstick for several of them. Each of
 * the three directory rounds opens a store, synchronises while a read loop and a write loop run
 * beside it, and only then copies the finished contacts table and times the searches. The message
 * search fills its own table, lets the index catch up, and checks that index and LIKE find the
 * same rows before it times them. The results come back as measures, each with its bound.
 */
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { Connection } from '../backend/store/connection';
import { findContacts } from '../backend/store/contacts';
import { indexMessages } from '../backend/store/messageIndex';
import { MOST } from '../backend/store/messageQueries';
import { upgradeSchema } from '../backend/store/schema';
import type { JsonText } from '../shared/contract';
import type { ContactRow } from '../shared/records';
import { highest, lowest, type Measure, type Ratio, ratioOf, ratioOfMs } from '../testing/measure';
import { makeRandom } from '../testing/platform/random';
import { startPlatformScript } from '../testing/script';
import { signIn } from '../testing/signIn';
import { KEY, type Place, withStore } from '../testing/store';

/** The fastest of several runs in milliseconds, since other programs can only slow them down. */
async function timeOf(run: () => unknown, rounds = 10) {
  // Infinity gives way to the first run; with no rounds at all it would be the answer.
  let best = Number.POSITIVE_INFINITY;
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    await run();
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/** The time to write the rows of a directory with one prepared statement in one transaction, in milliseconds. */
function insertBare(file: string) {
  // The rows come from the file that the synchronisation has just filled, so both sides write the
  // same data. Reading them ends before the clock starts.
  const source = new Connection(file, KEY, { readonly: true });
  const rows = source.all<ContactRow>('SELECT * FROM contacts');
  source.close();
  const bare = new Connection(`${file}.bare`, KEY);
  upgradeSchema(bare);
  // The first row supplies the column names, so the table must not be empty.
  const columns = Object.keys(rows[0]);
  // An array in a template is joined by commas: the columns id and name give "(id,name) VALUES
  // (?,?)". Object.values follows the same order, because all rows come from one SELECT.
  const insert = `INSERT INTO contacts (${columns}) VALUES (${columns.map(() => '?')})`;
  const start = performance.now();
  bare.transaction(() => {
    for (const row of rows) bare.run(insert, Object.values(row));
  });
  const ms = performance.now() - start;
  bare.close();
  return ms;
}

/** Repeats a request until `work` is done, and answers the longest time in milliseconds. */
async function slowest(ask: () => Promise<unknown>, work: Promise<unknown>) {
  let isDone = false;
  void work.then(() => {
    isDone = true;
  });
  let longestMs = 0;
  // The callback of `work` can't run before the first await, so at least one request is timed even
  // if the work is already done.
  while (!isDone) {
    const start = performance.now();
    await ask();
    longestMs = Math.max(longestMs, performance.now() - start);
    // The pause stands outside the measured span, and leaves the loop free for the work that is
    // being watched.
    await new Promise(resolve => setTimeout(resolve, 5));
  }
  return longestMs;
}

/** The time for a search from a page, compared with its SQL statement alone plus a request that finds nothing. */
async function measureNameSearch({ window, file }: Place, userId: string) {
  const bare = new Connection(file, KEY, { readonly: true });
  const empty = await timeOf(() => window.page.call('dbQuery', { method: 'getMsgById', data: { id: 'none' } }));
  const ratios: Ratio[] = [];
  // Characters, Latin letters, digits and two parts with a space between them: the highest ratio
  // is answered, so a slow kind of keyword can't hide behind quick ones.
  for (const keyword of ['刘丽华', 'liu', 'llh', '1391', '王 芳']) {
    const search = await timeOf(() => window.page.call('dbQuery', { method: 'findContacts', data: { keyword } }));
    const statement = await timeOf(() => findContacts(bare, keyword, userId));
    // With 4 ms for the statement and 1 ms for the empty request, a search of 6 ms gives 6 / 5 =
    // 1.2.
    ratios.push(ratioOfMs(search, statement + empty));
  }
  bare.close();
  return highest(ratios);
}

/** The time to search for the text of a whole page, compared with one word. */
async function measurePastedPage({ manager, window }: Place) {
  const people = await manager.store.findAllContacts();
  // The 3000 names become one keyword, joined by spaces. If the time grew in proportion to the
  // names, the ratio would come near 3000; its bound is 16.
  const page = people.slice(0, 3000).map(({ name_global }) => name_global);
  const search = (keyword: string) =>
    timeOf(() => window.page.call('dbQuery', { method: 'findContacts', data: { keyword } }), 3);
  return ratioOfMs(await search(page.join(' ')), await search('liu'));
}

/** The first synchronisation of a large enterprise while a page keeps reading, and searches afterwards. */
export async function measureDirectory(): Promise<Measure[]> {
  const { facts, control, stop } = await startPlatformScript(100_000);
  try {
    const payload = await signIn(facts);
    const rounds: (Record<'sync' | 'bare' | 'latest' | 'read', number> & Record<'write' | 'search' | 'page', Ratio>)[] =
      [];
    // The callback adds its record as its last step, so the loop counts finished rounds.
    while (rounds.length < 3)
      await withStore(payload, async place => {
        const { manager, window, file } = place;
        // Wall-clock time, because it is compared with the `sentAt` of a request that the platform
        // reports; the origin of performance.now() differs between processes.
        let told = 0;
        window.page.on('contactsInit', () => {
          told = Date.now();
        });
        const delay = monitorEventLoopDelay({ resolution: 1 });
        delay.enable();
        const start = performance.now();
        // Not awaited here: the two loops below have to run during the synchronisation, and both
        // end with it.
        const synchronised = manager.openDirectory(payload);
        const [read, write] = await Promise.all([
          slowest(() => window.page.call('dbQuery', { method: 'findAllChannels' }), synchronised),
          slowest(() => manager.store.deleteMessage('none'), synchronised),
        ]);
        const wholeMs = performance.now() - start;
        delay.disable();
        // The platform serves all three rounds, so the last call is taken as the one of this
        // round.
        const [request] = (await control.calls('POST /api/sys/v3.0/contacts/users')).slice(-1);
        // The properties are evaluated in this order, after the delay monitor has stopped. The
        // blocking inserts of `insertBare` therefore don't count as lateness of the loop.
        // `delay.max` is in nanoseconds: 12,000,000 become 12 ms.
        rounds.push({
          sync: told - (request.sentAt ?? 0),
          bare: insertBare(file),
          latest: delay.max / 1e6,
          read,
          write: ratioOfMs(write, wholeMs),
          page: await measurePastedPage(place),
          search: await measureNameSearch(place, String(payload.userProfile.id)),
        });
      });
    // Turns the records into one list for a key: reads of 3, 5 and 4 ms give [3, 5, 4]. The key
    // decides whether the list holds numbers or ratios.
    const all = <Key extends keyof (typeof rounds)[number]>(key: Key) => rounds.map(round => round[key]);
    return [
      {
        name: '100,000 people, from the last byte / their bare inserts',
        ...ratioOf(all('sync'), all('bare')),
        bound: 3,
      },
      { name: 'how late the loop was meanwhile, in ms', value: Math.max(...all('latest')), bound: 50 },
      { name: "a page's slowest read meanwhile, in ms", value: Math.max(...all('read')), bound: 50 },
      { name: "a write's longest wait meanwhile / the whole time", ...lowest(all('write')), bound: 0.2 },
      { name: 'a search by 3000 names / by one', ...lowest(all('page')), bound: 16 },
      { name: 'a search by name / its statement and an empty request', ...lowest(all('search')), bound: 1.35 },
    ];
  } finally {
    stop();
  }
}

/** Makes sentences of two-character words, of which some are frequent and most are rare, as in a language. */
function makeSentences() {
  const random = makeRandom(1);
  // Starts at U+4E00, the beginning of the common Chinese characters in Unicode.
  const character = () => String.fromCharCode(0x4e00 + random.whole(3000));
  const words = Array.from({ length: 5000 }, () => character() + character());
  // Squaring favours low positions: 0.1 leads to word 50, 0.5 to word 1250 and 0.9 to word 4050.
  // About a tenth of all draws thus fall on the first 50 words.
  const word = () => words[Math.floor(words.length * (random.whole(1e6) / 1e6) ** 2)];
  const sentence = () => Array.from({ length: 3 + random.whole(12) }, word).join('');
  return { words, sentence };
}

/** Searches a million messages, with the index and with LIKE alone. */
export const measureMessageSearch = () =>
  withStore({ currentEnterprise: 'E1', userProfile: { id: 7 } }, async ({ manager, file }): Promise<Measure[]> => {
    const { words, sentence } = makeSentences();
    const db = new Connection(file, KEY);
    db.transaction(() => {
      // Dates lie one millisecond apart, so sorting by date leaves no ties and the two searches
      // can be compared id by id.
      for (let index = 0; index < 1_000_000; index++)
        db.run(
          `INSERT INTO message (id, type, channel, send_state, creation_date, display, content)
           VALUES (?, 'text/plain', ?, 'msg_successful', ?, ?, '{}')`,
          [`m${index}`, `c${index % 1000}`, 1_700_000_000_000 + index, sentence()],
        );
    });
    // Runs until the index reports nothing more to do; otherwise the searches would be timed with
    // a half-built index.
    while (indexMessages(db, 20_000));

    const ratios: Ratio[] = [];
    // From frequent to rare: about one draw in 1000 is word 50, one in 3200 word 500, one in 9000
    // word 4000. The fourth keyword crosses the border between two words, and the last is a single
    // character.
    for (const keyword of [words[50], words[500], words[4000], words[50].slice(1) + words[60][0], words[2000][0]]) {
      const search = () =>
        manager.handlers.calls.dbQuery(
          { method: 'findAllChannelMsgsWithKeywordAndType', data: { keyword } },
          undefined as never,
        );
      // A pattern that begins with % can't use an ordinary index, so this reads through the table.
      // It shares the limit `MOST` with the store's queries, so that both lists end at the same
      // place.
      const searchBare = () =>
        db.all<{ id: string }>(
          `SELECT * FROM message WHERE display LIKE ? OR content_name LIKE ? OR content_title LIKE ? OR content_subtitle LIKE ?
           ORDER BY creation_date DESC LIMIT ${MOST}`,
          Array(4).fill(`%${keyword}%`),
        );
      const ids = (found: unknown) => (found as { id: string }[]).map(({ id }) => id).join();
      // Compares ids and their order before anything is timed, so a quick but wrong answer fails
      // instead of scoring well.
      if (ids(((await search()) as JsonText).toJSON()) !== ids(searchBare()))
        throw new Error(`"${keyword}" finds other messages`);
      ratios.push(ratioOfMs(await timeOf(search, 3), await timeOf(searchBare, 3)));
    }
    db.close();
    return [
      {
        name: 'a keyword of 1 in 100 messages, among 1,000,000 / the same by LIKE alone',
        ...highest(ratios),
        bound: 0.09,
      },
    ];
  });
