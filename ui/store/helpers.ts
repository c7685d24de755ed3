import type { NavTab } from './tabs';

/** Milliseconds of whatever a record has for its time; not a number for a text that is no date. */
export function toTimestampMs(time: unknown) {
  if (typeof time === 'number') return time;
  return typeof time === 'string' || time instanceof Date ? new Date(time).getTime() : 0;
}

/** Earlier first. */
export const compareByCreationDate = (a: { creationDate?: unknown }, b: { creationDate?: unknown }) =>
  Math.sign(toTimestampMs(a.creationDate) - toTimestampMs(b.creationDate)) || 0;

export const findSelectedNavTab = (tabs: readonly NavTab[] = []): NavTab | undefined =>
  tabs.find(tab => tab.selected) ?? tabs[0];
