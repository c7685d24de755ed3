import type { HostedAnswer, HostedQuestion } from '../page/end';
import type { BrowserView } from './view';

type Answer = Omit<HostedAnswer, 'view'>;
const NO: Answer = { isYes: false };

/** What the hosted pages of one window ask its user. A page stands still until it has its answer. */
export class Questions {
  readonly #waiting = new Map<BrowserView, (answer: Answer) => void>();

  constructor(
    private readonly tell: (question: HostedQuestion) => void,
    private readonly tellOver: (view: string) => void,
  ) {}

  /** One at a time for each view: a page can't pile them up. */
  ask(view: BrowserView, question: Omit<HostedQuestion, 'view'>) {
    if (this.#waiting.has(view)) return Promise.resolve(NO);
    return new Promise<Answer>(resolve => {
      this.#waiting.set(view, resolve);
      this.tell({ view: view.id, ...question });
    });
  }
  answer({ view: id, ...answer }: HostedAnswer) {
    for (const view of this.#waiting.keys()) if (view.id === id) this.#end(view, answer);
  }
  withdraw = (view: BrowserView) => {
    if (this.#waiting.has(view)) this.tellOver(view.id);
    this.#end(view, NO);
  };

  #end(view: BrowserView, answer: Answer) {
    this.#waiting.get(view)?.(answer);
    this.#waiting.delete(view);
  }
}
