export type NoticeKind = 'plain' | 'info' | 'warning' | 'error' | 'success' | 'loading';
export interface Notice {
  id: string;
  text: string;
  kind: NoticeKind;
  position: 'top' | 'bottom';
  /** A button behind the text. */
  action?: { text: string; run(): void };
}

/** Short texts over the page, the newest `limit` of them; `ui/widgets/NoticeLayer` draws them. */
export class Notices {
  #shown: readonly Notice[] = [];
  #watchers = new Set<() => void>();

  constructor(private readonly limit: number) {}

  shown = () => this.#shown;

  /** Returns the function that ends the watching. */
  watch = (run: () => void) => {
    this.#watchers.add(run);
    return () => void this.#watchers.delete(run);
  };

  /** Stays until it is hidden or pushed out where no time is given. Returns its id. */
  show(
    { text, kind, position = 'top', id = crypto.randomUUID(), action }: Partial<Notice> & Pick<Notice, 'text' | 'kind'>,
    ms?: number,
  ) {
    const notice = { id, text, kind, position, action };
    this.#set([...this.#shown.filter(other => other.id !== id), notice].slice(-this.limit));
    // By the notice, not by its id: a later one may have taken the id over.
    if (ms !== undefined) setTimeout(() => this.#set(this.#shown.filter(other => other !== notice)), ms);
    return id;
  }

  hide(...ids: string[]) {
    this.#set(this.#shown.filter(notice => !ids.includes(notice.id)));
  }

  hideAll() {
    this.#set([]);
  }

  #set(shown: readonly Notice[]) {
    if (shown.length === this.#shown.length && shown.every((notice, i) => notice === this.#shown[i])) return;
    this.#shown = shown;
    for (const run of this.#watchers) run();
  }
}

/** A later toast takes the place of the shown one. */
export const toasts = new Notices(1);
/** Every alert of the window, whoever raised it. */
export const alerts = new Notices(3);
