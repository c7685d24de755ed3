import type { Handlers, Messages } from '../shared/messages';
import type { DesktopWindow } from './types';

type Kind = 'tells' | 'calls' | 'callsNow';
type Handler = (data: unknown, from: DesktopWindow) => unknown;

/** The handlers of every owner of messages, by kind and name. */
export class MessageTable {
  readonly #handlers: Record<Kind, Map<string, Handler>> = { tells: new Map(), calls: new Map(), callsNow: new Map() };

  answer<M extends Messages>(handlers: Handlers<M, DesktopWindow>) {
    for (const kind of ['tells', 'calls', 'callsNow'] as const)
      for (const [name, run] of Object.entries(handlers[kind])) this.#handlers[kind].set(name, run as Handler);
  }
  find(kind: Kind, name: string) {
    const run = this.#handlers[kind].get(name);
    if (!run) throw new Error(`nobody answers ${name}`);
    return run;
  }
}
