import { forEnterprise } from './here';
import { LiveValue } from './live';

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
  readonly shown = new LiveValue<readonly Notice[]>([]);

  constructor(private readonly limit: number) {}

  /** Stays until it is hidden or pushed out where no time is given. Returns its id. */
  show(
    { text, kind, position = 'top', id = crypto.randomUUID(), action }: Partial<Notice> & Pick<Notice, 'text' | 'kind'>,
    ms?: number,
  ) {
    const notice = { id, text, kind, position, action };
    this.shown.set([...this.shown.get().filter(other => other.id !== id), notice].slice(-this.limit));
    // By the notice, not by its id: a later one may have taken the id over.
    if (ms !== undefined) setTimeout(() => this.#keep(other => other !== notice), ms);
    return id;
  }

  hide(...ids: string[]) {
    this.#keep(notice => !ids.includes(notice.id));
  }

  hideAll() {
    this.#keep(() => false);
  }

  #keep(isKept: (notice: Notice) => boolean) {
    const shown = this.shown.get();
    if (!shown.every(isKept)) this.shown.set(shown.filter(isKept));
  }
}

/** A later toast takes the place of the shown one. */
export const toasts = new Notices(1);
/** Every alert of the window, whoever raised it. */
export const alerts = new Notices(3);
// What they tell is of the enterprise that the user has left, and whoever would hide them waits there.
forEnterprise(() => {
  toasts.hideAll();
  alerts.hideAll();
});
