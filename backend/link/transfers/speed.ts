const SPAN = 12;

/** Bytes per second, averaged over the last readings, since storages take the bytes in bursts. */
export class Speed {
  readonly #readings: { at: number; bytes: number }[] = [];

  read(bytes: number, at = performance.now()) {
    this.#readings.push({ at, bytes });
    if (this.#readings.length > SPAN) this.#readings.shift();
    const [first = { at, bytes }] = this.#readings;
    return at > first.at ? Math.round(((bytes - first.bytes) * 1000) / (at - first.at)) : 0;
  }
}
