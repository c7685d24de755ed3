type Run<Payload> = (payload: Payload) => void;

/** Names and what is said under them, heard by everybody who listens at that moment, in the order of their coming. */
export function makeEmitter<Events extends object>() {
  const listeners = new Map<keyof Events, Run<never>[]>();
  const emitter = {
    emit<Name extends keyof Events>(name: Name, payload: Events[Name]) {
      for (const run of (listeners.get(name) as Run<Events[Name]>[] | undefined) ?? []) run(payload);
    },
    isHeard: (name: keyof Events) => Boolean(listeners.get(name)?.length),
    /** Returns the function that ends the listening. */
    addListener<Name extends keyof Events>(name: Name, run: Run<Events[Name]>) {
      listeners.set(name, [...(listeners.get(name) ?? []), run]);
      return () => emitter.removeListener(name, run);
    },
    removeListener<Name extends keyof Events>(name: Name, run: Run<Events[Name]>) {
      const left = (listeners.get(name) ?? []).filter(listener => listener !== run);
      listeners.set(name, left);
    },
  };
  return emitter;
}
