import type { PageFacts } from '../../shared/records';
import { type BackEndMessage, names, type PageMessage, pageEnd } from '../page/end';
import type { Session } from './devTools';
import { ORIGIN } from './origin';

/** Takes what the back end answers to the very document that asked. */
export type Answer = (message: BackEndMessage) => void;

/** A window's page: what it says, and the way to its end of the desktop. */
export class Page {
  /** The script world of the document that is shown; none before our own document is there. */
  #context?: number;

  constructor(
    readonly session: Session,
    readonly targetId: string,
    facts: PageFacts,
    heard: (message: PageMessage, answer: Answer) => void,
  ) {
    session.on('Runtime.executionContextCreated', ({ context }) => {
      const { isDefault, frameId } = context.auxData as unknown as { isDefault: boolean; frameId: string };
      if (isDefault && frameId === targetId && context.origin === ORIGIN) this.#context = context.id;
    });
    session.on('Runtime.bindingCalled', ({ executionContextId, payload }) => {
      if (executionContextId !== this.#context) return;
      heard(JSON.parse(payload), message => this.#receive(message, executionContextId));
    });
    // In this order: without the first two the script doesn't run, or finds no binding.
    void session.send('Runtime.enable');
    void session.send('Page.enable');
    void session.send('Page.setLifecycleEventsEnabled', { enabled: true });
    void session.send('Runtime.addBinding', { name: names.binding });
    void session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageEnd(ORIGIN, facts) });
  }

  get hasDocument() {
    return this.#context !== undefined;
  }
  /** Dropped silently when the page has gone. */
  tell(name: string, data: unknown) {
    if (this.#context !== undefined) this.#receive({ name, data }, this.#context);
  }
  #receive(message: BackEndMessage, contextId: number) {
    const text = JSON.stringify(JSON.stringify(message));
    void this.session.send('Runtime.evaluate', {
      expression: `${names.door}.receive(JSON.parse(${text}))`,
      contextId,
      silent: true,
    });
  }
}
