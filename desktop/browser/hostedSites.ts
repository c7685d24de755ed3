import { appendFileSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { ORIGIN } from './origin';

/** Whose pages were shown so far, also before this start: the browser doesn't tell who has stored something. */
export class HostedSites {
  readonly #origins: Set<string>;

  constructor(private readonly file: string) {
    this.#origins = new Set(existsSync(file) ? readFileSync(file, 'utf8').split('\n').filter(Boolean) : []);
  }

  add = (origin: string) => {
    if (origin === ORIGIN || this.#origins.has(origin)) return;
    this.#origins.add(origin);
    appendFileSync(this.file, `${origin}\n`, { mode: 0o600 });
  };

  /** Has each of them forgotten, and then the list. */
  async forget(clear: (origin: string) => Promise<unknown> | undefined) {
    await Promise.all([...this.#origins].map(clear));
    this.#origins.clear();
    rmSync(this.file, { force: true });
  }
}
