import type { PageFacts } from '../../../shared/records';

/** What a page's end and the back end say to each other; names that begin with a dot are the desktop's own. */
export interface PageMessage {
  /** Present where an answer is awaited. */
  id?: number;
  name: string;
  data?: unknown;
  /** The enterprise that it is about. */
  about?: string;
}
export type BackEndMessage =
  /** `waits`: until somebody listens. */
  | { name: string; data?: unknown; waits?: boolean }
  /** A long answer lies at an address. */
  | { id: number; data?: unknown; address?: string; error?: string };

/** The hidden door by which the back end reaches a page. */
export interface PageDoor {
  receive(message: BackEndMessage): void;
  /** Files whose paths the back end looks up, by the id of the question. */
  files: Map<number, File>;
}

interface Speaker {
  tell(name: string, data?: unknown): void;
  call(name: string, data?: unknown, file?: File): Promise<unknown>;
}
export interface PageConnection extends Speaker {
  about(enterprise: string): Speaker;
  callNow(name: string, data?: unknown): unknown;
  on(name: string, run: (data: unknown) => void): () => void;
  readonly facts: PageFacts;
}

/** Runs in the page before its first script, as text: nothing outside of it exists there. */
export function connect(facts: PageFacts, names: { binding: string; door: string; callNow: string }): PageConnection {
  const scope = globalThis as unknown as Record<string, unknown>;
  const send = scope[names.binding] as (text: string) => void;
  delete scope[names.binding];

  const files = new Map<number, File>();
  const waiting = new Map<number, { resolve(data: unknown): void; reject(error: Error): void }>();
  const listeners = new Map<string, Set<(data: unknown) => void>>();
  /** What was told to nobody yet. */
  const left = new Map<string, unknown>();
  let lastId = 0;

  const receive = (message: BackEndMessage) => {
    if ('name' in message) {
      const all = [...(listeners.get(message.name) ?? [])];
      for (const run of all) run(message.data);
      if (message.waits && !all.length) left.set(message.name, message.data);
      return;
    }
    const { id, address } = message;
    if (address !== undefined) {
      const fetched = fetch(address).then(response => response.json());
      return void fetched.then(data => receive({ id, data })).catch(error => receive({ id, error: String(error) }));
    }
    const call = waiting.get(id);
    waiting.delete(id);
    files.delete(id);
    if (message.error === undefined) call?.resolve(message.data);
    else call?.reject(new Error(message.error));
  };
  Object.defineProperty(globalThis, names.door, { value: { receive, files } satisfies PageDoor });

  const speak = (about?: string): Speaker => ({
    tell: (name, data) => send(JSON.stringify({ name, data, about })),
    call: (name, data, file) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        waiting.set(id, { resolve, reject });
        if (file) files.set(id, file);
        send(JSON.stringify({ id, name, data, about }));
      }),
  });

  return {
    facts,
    ...speak(),
    about: speak,
    callNow(name, data) {
      const request = new XMLHttpRequest();
      request.open('POST', names.callNow + encodeURIComponent(name), false);
      request.send(JSON.stringify({ data }));
      const answer = JSON.parse(request.responseText) as { data?: unknown; error?: string };
      if (answer.error !== undefined) throw new Error(answer.error);
      return answer.data;
    },
    on(name, run) {
      const all = listeners.get(name) ?? new Set();
      listeners.set(name, all.add(run));
      const data = left.get(name);
      if (left.delete(name)) queueMicrotask(() => run(data));
      return () => void all.delete(run);
    },
  };
}
