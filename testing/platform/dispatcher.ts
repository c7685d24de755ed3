import { setTimeout as wait } from 'node:timers/promises';
import { bodyKindOf, type Endpoint, find, type Incoming, Refusal, Reply, run } from './endpoints';

/** A fault of an endpoint, which replaces or changes its answer. */
export interface Fault {
  /** Answers with this status, and the endpoint does nothing. */
  status?: number;
  /** A text in place of JSON is what a proxy sends. */
  body?: object | string;
  headers?: Record<string, string>;
  /** Fields that are added to the endpoint's answer. */
  add?: object;
  delayMs?: number;
  /** Carries out the call without answering it. */
  isSilent?: boolean;
  /** Carries out the call and breaks the connection in place of answering; over the chat link nothing comes. */
  isCut?: boolean;
  /** How many calls are affected; all if missing. */
  times?: number;
  /** The only affected server, such as "boundPassport"; all servers with this endpoint if missing. */
  server?: string;
}

export interface CallRecord {
  at: number;
  /** When the last byte of the answer was sent. */
  sentAt?: number;
  server: string;
  /** The enterprise that the server belongs to. */
  enterprise?: string;
  endpoint: string;
  path: string;
  userAgent?: string;
  query?: unknown;
  body?: unknown;
  status: number;
  /** Why the call was refused. */
  reason?: string;
}

const MAX_RECORDS = 20_000;
/** The name that stands for all endpoints without a fault of their own. */
const EVERY = '*';

/** Answers the calls to all servers, with the faults that tests have asked for. */
export function makeDispatcher(
  log: (line: string) => void,
  manner = (_server: string, _method: string, reply: Reply) => reply,
) {
  /** The newest first. */
  let faults: (Fault & { endpoint: string })[] = [];
  const known = new Set<string>();
  const records: CallRecord[] = [];

  const faultFor = (name: string, server: string) => {
    if (server === 'control') return undefined; // a fault of every endpoint could never be ended
    const here = faults.filter(one => !one.server || one.server === server);
    const fault = here.find(({ endpoint }) => endpoint === name) ?? here.find(({ endpoint }) => endpoint === EVERY);
    if (fault?.times && !--fault.times) faults = faults.filter(one => one !== fault);
    return fault;
  };

  function note(record: CallRecord) {
    records.push(record);
    if (records.length > MAX_RECORDS) records.splice(0, MAX_RECORDS / 2);
  }

  return {
    log,
    records,
    note,
    know(endpoints: Endpoint[]) {
      for (const { method, route } of endpoints) known.add(`${method} ${route}`);
      return endpoints;
    },

    misbehave(endpoint: string, fault: Fault) {
      if (endpoint !== EVERY && !known.has(endpoint)) throw new Error(`no server has the endpoint "${endpoint}"`);
      faults.unshift({ ...fault, endpoint });
    },
    behave: () => void (faults = []),

    /** Resolves with undefined if the call isn't to be answered. */
    async answer(
      server: { name: string; enterprise?: { id: string }; endpoints: Endpoint[] },
      method: string,
      incoming: Incoming,
    ): Promise<Reply | undefined> {
      const { path } = incoming;
      const record: CallRecord = {
        at: Date.now(),
        server: server.name,
        enterprise: server.enterprise?.id,
        endpoint: `${method} ${path}`,
        path,
        userAgent: incoming.headers['user-agent'],
        status: 0,
      };
      note(record);
      incoming.onSent?.(() => void (record.sentAt = Date.now()));
      let fault: Fault | undefined;
      try {
        const endpoint = find(server.endpoints, method, path);
        record.endpoint = `${method} ${endpoint.route}`;
        if (!endpoint.rules.isSecret) {
          const kind = bodyKindOf(endpoint);
          record.query = incoming.query;
          record.body = kind && incoming.read(kind);
        }
        fault = faultFor(record.endpoint, server.name);
        if (fault?.delayMs) await wait(fault.delayMs);
        if (fault?.status) throw new Refusal(fault.status, 'told to', fault.body, fault.headers);
        const reply = await run(endpoint, incoming);
        record.status = reply.status;
        if (fault?.isSilent) return undefined;
        if (fault?.isCut) return new Reply(0);
        if (fault?.add) return new Reply(reply.status, { ...(reply.body as object), ...fault.add });
        return manner(server.name, method, reply);
      } catch (error) {
        const refusal = error instanceof Refusal ? error : new Refusal(500, String((error as Error).stack));
        record.status = refusal.status;
        record.reason = refusal.message;
        log(`${server.name}: ${method} ${path}: ${refusal.status}, ${refusal.message}`);
        if (fault?.isSilent) return undefined;
        const reply = new Reply(refusal.status, refusal.body, refusal.headers);
        return fault?.status ? reply : manner(server.name, method, reply);
      }
    },
  };
}
export type Dispatcher = ReturnType<typeof makeDispatcher>;
