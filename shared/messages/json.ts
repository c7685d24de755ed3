/** A value that is JSON text already: it passes from the database's threads to a page without being taken apart. */
export class JsonText<Value = unknown> {
  constructor(readonly text: string) {}
  /** Also used where the text is put into a larger one. */
  toJSON(): Value {
    return JSON.parse(this.text);
  }
}
