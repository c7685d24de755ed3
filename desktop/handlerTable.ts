import type { Contract, Handlers } from '../shared/contract';
import type { DesktopWindow } from './types';

type Kind = 'tells' | 'calls' | 'callsNow';
type Handler = (data: unknown, from: DesktopWindow, about?: string) => unknown;

/** A page has asked about an enterprise that the user has left. It awaits no answer, and nobody has to mend anything. */
export class HasLeft extends Error {}

/** The handlers of every part of the back end, by kind and name. */
export class HandlerTable {
  readonly #handlers: Record<Kind, Map<string, Handler>> = { tells: new Map(), calls: new Map(), callsNow: new Map() };

  /** `isOpen` says whether an enterprise can be spoken about now. */
  answer<M extends Contract>(
    handlers: Handlers<M, DesktopWindow>,
    isOpen: (enterprise: string) => boolean = () => true,
  ) {
    for (const kind of ['tells', 'calls', 'callsNow'] as const)
      for (const [name, run] of Object.entries(handlers[kind]) as [string, Handler][]) {
        const runIn = async (about: string, data: unknown, from: DesktopWindow) => {
          try {
            if (isOpen(about)) return await run(data, from);
          } catch (error) {
            if (isOpen(about)) throw error;
          }
          if (kind !== 'tells') throw new HasLeft(`${name}: the user has left enterprise ${about}`);
        };
        this.#handlers[kind].set(name, (data, from, about) => (about ? runIn(about, data, from) : run(data, from)));
      }
  }
  find(kind: Kind, name: string) {
    const run = this.#handlers[kind].get(name);
    if (!run) throw new Error(`nobody answers ${name}`);
    return run;
  }
}
