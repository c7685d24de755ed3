import { desktop } from '../../desktop/page';
import { clientVersion, systemName } from './exceptionReporter';
import { exchange, post } from './http/requests';
import { LocalDb } from './localDb';
import { logger } from './logger';

/** The use of a feature: what was used, and where or how. */
export interface PvEvent {
  functionID: string;
  functionType: string;
  /** Milliseconds; now when left out. */
  collectTime?: number;
}
export type PvRecord = Required<PvEvent> & { id: string };

/** Records that aren't stored yet; before the first sign-in there is no database for them. */
let waiting: PvRecord[] = [];
/** Resolves when all records so far are stored, or can't be. */
let storing = Promise.resolve();
/** Ends the records' ids. It begins at five digits and keeps them, since the database sorts ids as texts. */
let count = 10_000 + Math.floor(Math.random() * 1000);

async function store() {
  const records = waiting;
  if (!records.length) return;
  waiting = [];
  try {
    const db = await LocalDb.getDb();
    await db.write(records.map(record => ['client_pv', 'put', record]));
  } catch (error) {
    waiting = [...records, ...waiting];
    logger.info('page views wait', error);
  }
}

export const UsageStatistics = {
  sendPv(events: PvEvent | PvEvent[]) {
    const now = Date.now();
    for (const { functionID, functionType, collectTime = now } of [events].flat())
      waiting.push({ id: `${now}_${++count}`, functionID, functionType, collectTime });
    storing = storing.then(store);
  },

  /** Sends all stored records to the statistics server, and deletes them once it has taken them. */
  async sendLocalPv() {
    try {
      await (storing = storing.then(store));
      const db = await LocalDb.getDb();
      const records = await db.getAll('client_pv');
      const upload = {
        userContent: records.map(({ id: _, ...event }) => event),
        userID: localStorage.getItem('userid') ?? undefined,
        userName: localStorage.getItem('usernamezh') ?? undefined,
        enterpriseID: localStorage.getItem('currentEnterprise') ?? undefined,
        clientType: systemName,
        appVersion: clientVersion,
      };
      const { hasAgreed } = await exchange(
        post('statistics', '/clientpv', { as: 'anybody', json: upload, timeoutMs: null }),
      );
      if (hasAgreed) await db.write(records.map(({ id }) => ['client_pv', 'delete', id]));
    } catch (error) {
      logger.warn('page views stay here', error);
    }
  },

  /** Fails with the server's status as its message. */
  async sendFeedback(content: string, contact: string) {
    const fields = {
      Contact: contact,
      Content: content,
      UserName: localStorage.getItem('usernamezh') ?? '',
      Organization: localStorage.getItem('currentEnterpriseName') ?? '',
      AppBaseID: 'tessaly.pc',
      AppVersion: desktop.facts.version,
      System: systemName,
      SystemVersion: desktop.facts.osRelease,
      UUID: crypto.randomUUID(),
    };
    const form = new FormData();
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
    const sent = new Response(form); // writes the form as a browser would send it
    const reply = await exchange(
      post('feedback', '/analytics/RestFulServiceForQuon.ashx?resource=Feedback&method=AddRavoFeedback', {
        as: 'anybody',
        headers: { 'content-type': sent.headers.get('content-type') ?? '' },
        body: await sent.text(),
      }),
    );
    if (!reply.hasAgreed) throw new Error(String(reply.failure ?? reply.status));
  },
};
