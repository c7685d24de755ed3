/*
 * Opens three tabs after the fixed first one, closes one, and checks which remain and which is
 * active.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useWebTabs } from './useWebTabs';

const tab = (key: string) => ({ key, label: key });

// The optional fourth value is the tab shown before closing; without it, the closed tab itself is
// shown.
test.each([
  ['c', 'b', 'home a b'],
  ['b', 'c', 'home a c'],
  ['a', 'c', 'home b c', 'c'],
  ['home', 'c', 'home a b c', 'c'],
])('when %s is closed, %s is shown', (closed, shown, left, active = closed) => {
  const { result } = renderHook(() => useWebTabs(tab('home')));
  act(() => [...'abc'].forEach(key => void result.current.open(tab(key))));
  act(() => result.current.open(tab(active))); // it is open already
  act(() => result.current.close(closed));
  expect([result.current.tabs.map(({ key }) => key).join(' '), result.current.active]).toEqual([left, shown]);
});
