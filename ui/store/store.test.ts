/*
 * Checks what "RESET" does to the real store, and how a data slice treats set, cleared and unknown
 * actions. The first test shares `RootStore` with whatever runs in the same module, so it ends by
 * closing the settings and comparing with the state it began with.
 */
import { expect, test } from 'vitest';
import { closeSettings, RootStore } from '.';
import { makeDataSlice } from './slice';

test('another enterprise empties the data and leaves the settings open until they are closed', () => {
  // This comparison works only while the data slices still hold their first state, since that is
  // what "RESET" brings back.
  const first = RootStore.getState();
  // Opened before the reset: if "RESET" reached this slice, `isShown` would be false again and the
  // next check would fail.
  RootStore.dispatch({ type: 'SHOW_SETTINGS', display: true });
  RootStore.dispatch({ type: 'RESET' });
  expect(RootStore.getState()).toEqual({ ...first, settings: { isShown: true } });
  RootStore.dispatch(closeSettings());
  expect(RootStore.getState()).toEqual(first);
});

test('a slice sets what its action answers, clears what it answers as undefined, and ignores every other action', () => {
  type Fields = { LOADED: { list?: string[] } };
  const initial = { list: ['a'], count: 1 } as { list?: string[]; count: number };
  const reduce = makeDataSlice<typeof initial, Fields>(initial, { LOADED: ({ list }) => ({ list }) });
  // An undefined state makes the slice start from `initial`, so `count` is 1 though the action
  // doesn't carry it.
  const loaded = reduce(undefined, { type: 'LOADED', list: ['b'] } as never);
  expect(loaded).toEqual({ list: ['b'], count: 1 });
  // The case answers `list` as undefined, and spreading that over the state replaces ['b'] instead
  // of keeping it.
  expect(reduce(loaded, { type: 'LOADED' })).toEqual({ list: undefined, count: 1 });
  // "constructor" is inherited by every plain object, so a lookup without the `hasOwn` check would
  // find a function there. `toBe` demands the very same object, by which readers of the state see
  // that nothing changed.
  for (const type of ['constructor', 'OTHER']) expect(reduce(loaded, { type })).toBe(loaded);
  expect(reduce(loaded, { type: 'RESET' })).toBe(initial);
});
