/** What each hosted page finds as `quon`, from its first script on. */
interface Quon {
  /** Asks the program; fails where it refuses. */
  call(name: string, data?: unknown): Promise<unknown>;
  /** Hears what the program tells the page. Returns the function that ends the listening. */
  on(name: string, hear: (data: unknown) => void): () => void;
}

/** Runs in the page, where nothing else of this file is known. */
function quonPluginMgr() {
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

export const quonScript = `(${quonPluginMgr})();`;
