import { appendFileSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { ORIGIN } from './origin';

/**
 * The sites whose pages were ever shown. Clearing what they have stored needs their names, and the browser doesn't tell
 * them.
 */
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

  /** Clears each site by `clear`, and then this list. */
  async forget(clear: (origin: string) => Promise<unknown> | undefined) {
    await Promise.all([...this.#origins].map(clear));
    this.#origins.clear();
    rmSync(this.file, { force: true });
  }
}
