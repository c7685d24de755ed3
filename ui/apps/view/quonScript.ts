/** The object `quon` in each hosted page, which is there before the page's own scripts run. */
interface Quon {
  /** Sends a request to the program; fails if that refuses. */
  call(name: string, data?: unknown): Promise<unknown>;
  /** Listens to an event from the program. Returns a function that stops listening. */
  on(name: string, hear: (data: unknown) => void): () => void;
}

/** Runs in the page, and so can't use anything else from this file. */
function makeQuon() {
  const { shell } = globalThis as unknown as { shell: Pick<Quon, 'call'> };
  const quon: Quon = {
    call: shell.call,
    on(name, hear) {
      const listen = (event: Event) => {
        const { detail } = event as CustomEvent<{ name: string; data: unknown }>;
        if (detail.name === name) hear(detail.data);
      };
      addEventListener('quon', listen);
      return () => removeEventListener('quon', listen);
    },
  };
  Object.defineProperty(globalThis, 'quon', { value: Object.freeze(quon) });
}

export const quonScript = `(${makeQuon})();`;
