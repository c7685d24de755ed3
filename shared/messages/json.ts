/** Pages and back end both have it. */
declare class TextDecoder {
  decode(bytes: Uint8Array): string;
}

/** A value that is JSON text already: it passes from the database's threads to a page without being taken apart. */
export class JsonText<Value = unknown> {
  /** A long one comes as its bytes (UTF-8), which need no copy on their way. */
  constructor(readonly source: string | Uint8Array) {}
  get text() {
    return typeof this.source === 'string' ? this.source : new TextDecoder().decode(this.source);
  }
  /** Also used where the text is put into a larger one. */
  toJSON(): Value {
    return JSON.parse(this.text);
  }
}
