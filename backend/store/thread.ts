import { existsSync, renameSync } from 'node:fs';
import { type MessagePort, parentPort, receiveMessageOnPort, workerData } from 'node:worker_threads';
import { log } from '../log';
import { Connection, isDamage } from './connection';
import { indexMessages } from './messageIndex';
import { operations } from './operations';
import * as tasks from './tasks';

/** Each file has two threads: one writes, the other only reads. */
export interface ThreadOptions {
  file: string;
  key: string;
  isWriter: boolean;
  /** The file has turned out to be damaged: a new one takes its place. */
  isDamaged?: boolean;
}
/** Null ends the thread after everything that came before. */
export type ThreadRequest = { id: number; name: string; data: unknown[] } | null;
/** `answer` is JSON text, a long one as its bytes. */
export interface ThreadReply {
  id: number;
  answer?: string | Uint8Array<ArrayBuffer>;
  failure?: { message: string; code?: string; stack?: string };
}

type Work = NonNullable<ThreadRequest>;
type Operation = (db: Connection, ...data: unknown[]) => unknown;

/** How many waiting writes share a transaction. */
const MAX_TOGETHER = 1000;
const LONG = 150_000;
const MESSAGES_PER_STEP = 500;
const STEP_PAUSE_MS = 50;

const port = parentPort as MessagePort;
const { file, key, isWriter, isDamaged }: ThreadOptions = workerData;
const run = (db: Connection, { name, data }: Work) =>
  (operations as unknown as Record<string, Operation>)[name](db, ...data);

/** Bytes change hands; a text is copied on both sides, and the other side has more to do. */
const send = (replies: ThreadReply[]) =>
  port.postMessage(
    replies,
    replies.flatMap(({ answer }) => (answer instanceof Uint8Array ? answer.buffer : [])),
  );
function succeed(id: number, answer: unknown): ThreadReply {
  const text = JSON.stringify(answer);
  return { id, answer: text?.length > LONG ? new TextEncoder().encode(text) : text };
}
const fail = (id: number, error: unknown): ThreadReply => {
  const { message, code, stack } = error as NodeJS.ErrnoException;
  return { id, failure: { message, code, stack } };
};

function attempt(db: Connection, work: Work) {
  try {
    return succeed(
      work.id,
      db.transaction(() => run(db, work)),
    );
  } catch (error) {
    return fail(work.id, error);
  }
}

/** Nothing is answered before it is committed. */
function runTogether(db: Connection, all: Work[]) {
  if (all.length < 2) {
    for (const work of all) send([attempt(db, work)]);
    return;
  }
  try {
    send(
      db.transaction(() =>
        all.map(work => {
          const reply = attempt(db, work);
          if (!db.isInTransaction) throw new Error('The failure has undone the others too.');
          return reply;
        }),
      ),
    );
  } catch {
    for (const work of all) runTogether(db, [work]); // so that only those fail that must
  }
}

async function runTask(db: Connection, work: Work) {
  try {
    send([succeed(work.id, await run(db, work))]);
  } catch (error) {
    send([fail(work.id, error)]);
  }
}

/** Makes the written messages searchable, a few at a time and with pauses for what is asked meanwhile. */
function indexBehind(db: Connection) {
  let timer: NodeJS.Timeout | undefined;
  const step = () => {
    timer = undefined;
    try {
      if (indexMessages(db, MESSAGES_PER_STEP)) start();
    } catch (error) {
      log.warn('the message index is not complete', error); // the next write starts it again
    }
  };
  const start = () => {
    timer ??= setTimeout(step, STEP_PAUSE_MS);
  };
  return { start, stop: () => clearTimeout(timer) };
}

function serve(db: Connection) {
  send([]); // the file is open
  const index = indexBehind(db);
  if (isWriter) index.start();
  let running: Promise<unknown> = Promise.resolve();
  const end = async () => {
    index.stop();
    db.closing.abort();
    await running;
    db.close();
    port.close();
  };

  port.on('message', (first: ThreadRequest) => {
    const requests = [first];
    // What arrived while a write ran.
    while (isWriter && requests.length < MAX_TOGETHER) {
      const next = receiveMessageOnPort(port);
      if (!next) break;
      requests.push(next.message);
    }

    const together: Work[] = [];
    for (const request of requests) {
      if (request && !Object.hasOwn(tasks, request.name)) {
        together.push(request);
        continue;
      }
      runTogether(db, together.splice(0));
      if (!request) return void end();
      running = Promise.all([running, runTask(db, request)]);
    }
    runTogether(db, together);
    if (isWriter) index.start();
  });
}

/** A file that can't be read stays beside the new one for whoever wants to mend it. */
function openNew() {
  const name = `${file}.${Date.now()}.broken`;
  for (const part of ['', '-wal', '-shm']) if (existsSync(file + part)) renameSync(file + part, name + part);
  return Object.assign(new Connection(file, key), { replaced: name });
}
function open() {
  if (isDamaged) return openNew();
  try {
    return new Connection(file, key, { readonly: !isWriter });
  } catch (error) {
    if (!isWriter || !isDamage(error)) throw error;
    return openNew();
  }
}

try {
  serve(open());
} catch (error) {
  // Ends the thread with the reason; of the database's own kind of error only the code would arrive.
  throw Object.assign(new Error(), fail(0, error).failure);
}
