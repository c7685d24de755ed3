const SPAN = 12;

/** Bytes a second over the last readings: storages take the bytes in gulps. */
export class Speed {
  readonly #readings: { at: number; bytes: number }[] = [];

  read(bytes: number, at = Date.now()) {
    this.#readings.push({ at, bytes });
    if (this.#readings.length > SPAN) this.#readings.shift();
    const [first] = this.#readings;
    return at > first.at ? Math.round(((bytes - first.bytes) * 1000) / (at - first.at)) : 0;
  }
}
