import { resolve as toAbsolute } from 'node:path';
import { Worker } from 'node:worker_threads';
import { JsonText } from '../../shared/messages';
import { reading } from './operations';
import type { ThreadOptions, ThreadReply, ThreadRequest } from './thread';

interface Waiting {
  resolve(answer: JsonText | undefined): void;
  reject(error: Error): void;
}

/** One thread with the requests that wait for its answers. */
class DatabaseThread {
  readonly ended: Promise<void>;
  readonly #worker: Worker;
  readonly #waiting = new Map<number, Waiting>();
  #lastId = 0;
  #end?: Error;

  constructor(script: string, options: ThreadOptions) {
    this.#worker = new Worker(toAbsolute(script), { workerData: options });
    this.#worker.on('message', (replies: ThreadReply[]) => {
      for (const { id, answer, failure } of replies) {
        const waiting = this.#waiting.get(id);
        this.#waiting.delete(id);
        if (failure) waiting?.reject(Object.assign(new Error(), failure));
        else waiting?.resolve(answer === undefined ? undefined : new JsonText(answer));
      }
    });
    this.#worker.on('error', error => this.#giveUp(error));
    this.ended = new Promise(resolve => {
      this.#worker.on('exit', () => {
        this.#giveUp(new Error('The database is closed.'));
        resolve();
      });
    });
  }

  #giveUp(error: Error) {
    this.#end ??= error;
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }

  ask(name: string, data: unknown[]) {
    return new Promise<JsonText | undefined>((resolve, reject) => {
      if (this.#end) return reject(this.#end);
      const id = ++this.#lastId;
      this.#waiting.set(id, { resolve, reject });
      this.#worker.postMessage({ id, name, data } satisfies ThreadRequest);
    });
  }
  close() {
    this.#worker.postMessage(null satisfies ThreadRequest);
    return this.ended;
  }
}

/** One open database file: what only reads goes to a thread that never waits for a write. */
export class DatabaseFile {
  /** Fails when the file can't be opened, or lacks tables that can't be added now; what is there works even so. */
  readonly opened: Promise<unknown>;
  readonly #writer: DatabaseThread;
  readonly #reader: Promise<DatabaseThread>;

  constructor(script: string, file: string, key: string) {
    this.#writer = new DatabaseThread(script, { file, key, isWriter: true });
    this.opened = this.#writer.ask('upgradeSchema', []);
    const startReader = () => new DatabaseThread(script, { file, key, isWriter: false });
    this.#reader = this.opened.then(startReader, startReader);
  }

  async ask(name: string, data: unknown[]) {
    return (Object.hasOwn(reading, name) ? await this.#reader : this.#writer).ask(name, data);
  }

  /** Ends both threads once they have done what they were asked before. */
  async close() {
    // The writer goes last: only it can put all of the journal into the file, which then is complete by itself.
    await (await this.#reader).close();
    await this.#writer.close();
  }
}
