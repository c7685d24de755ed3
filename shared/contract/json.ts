/** Declared here, since both pages and back end have it but share no library types. */
declare class TextDecoder {
  decode(bytes: Uint8Array): string;
}

/** A value that is still JSON text. It goes from the database's threads to a page without being parsed on the way. */
export class JsonText<Value = unknown> {
  /** Long texts come as UTF-8 bytes, which can be handed over without a copy. */
  constructor(readonly source: string | Uint8Array) {}
  get text() {
    return typeof this.source === 'string' ? this.source : new TextDecoder().decode(this.source);
  }
  /** Called by `JSON.stringify`, so that the value may be a part of a larger one. */
  toJSON(): Value {
    return JSON.parse(this.text);
  }
}
