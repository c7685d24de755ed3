import { useCallback, useSyncExternalStore } from 'react';

/**
 * Items by id that change often and by themselves, such as pictures and presence. Each has its own watchers, so that a
 * change redraws only what shows this one item; in the store it would be offered to every screen.
 */
export class Live<Item> {
  readonly #items = new Map<string, Item>();
  readonly #watchers = new Map<string, Set<() => void>>();

  get(id: string) {
    return this.#items.get(id);
  }

  /** Undefined removes the item. Its watchers are only called when it is another object than before. */
  set(id: string, item: Item | undefined) {
    if (Object.is(item, this.#items.get(id))) return;
    if (item === undefined) this.#items.delete(id);
    else this.#items.set(id, item);
    for (const run of [...(this.#watchers.get(id) ?? [])]) run();
  }

  /** Returns the function that ends the watching. */
  watch(id: string, run: () => void) {
    const watchers = this.#watchers.get(id) ?? new Set();
    this.#watchers.set(id, watchers.add(run));
    return () => {
      watchers.delete(run);
      if (!watchers.size && this.#watchers.get(id) === watchers) this.#watchers.delete(id);
    };
  }

  /** Another enterprise has other people: everything is forgotten, and every watcher hears of it. */
  clear() {
    for (const id of [...this.#items.keys()]) this.set(id, undefined);
  }
}

/** The item of this id, drawn again when it changes and for no other reason. */
export function useLive<Item>(live: Live<Item>, id = '') {
  const watch = useCallback((run: () => void) => live.watch(id, run), [live, id]);
  return useSyncExternalStore(watch, () => live.get(id));
}

/** One value that components watch with `useLiveValue`; a change replaces it. */
export class LiveValue<Value> {
  readonly #watchers = new Set<() => void>();

  constructor(private value: Value) {}

  get = () => this.value;

  set(value: Value) {
    if (Object.is(value, this.value)) return;
    this.value = value;
    for (const run of [...this.#watchers]) run();
  }

  /** Returns the function that ends the watching. */
  watch = (run: () => void) => {
    this.#watchers.add(run);
    return () => void this.#watchers.delete(run);
  };
}

export const useLiveValue = <Value>(value: LiveValue<Value>) => useSyncExternalStore(value.watch, value.get);
