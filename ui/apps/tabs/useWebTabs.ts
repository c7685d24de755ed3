import { useState } from 'react';

export interface WebTab {
  key: string;
  label: string;
  icon?: string | null;
  /** The address that was opened; missing for the app center's own tab. */
  url?: string;
}

interface State<Tab> {
  tabs: readonly Tab[];
  active: string;
}

/** Closes a tab. The next one takes its place or, after the last one, the one before. */
function without<Tab extends WebTab>({ tabs, active }: State<Tab>, key: string): State<Tab> {
  const place = tabs.findIndex(tab => tab.key === key);
  const left = tabs.filter(tab => tab.key !== key);
  return { tabs: left, active: active === key ? ((left[place] ?? left[place - 1])?.key ?? '') : active };
}

/** A list of tabs of which the first one can't be closed. */
export function useWebTabs<Tab extends WebTab>(first: Tab) {
  const [state, setState] = useState<State<Tab>>({ tabs: [first], active: first.key });
  return {
    ...state,
    choose: (active: string) => setState(({ tabs }) => ({ tabs, active })),
    /** Shows the tab with this key. If it is open already, its page isn't reloaded. */
    open: (tab: Tab) =>
      setState(({ tabs }) => ({
        tabs: tabs.some(({ key }) => key === tab.key) ? tabs : [...tabs, tab],
        active: tab.key,
      })),
    close: (key: string) => setState(state => (key === first.key ? state : without(state, key))),
    rename: (key: string, label: string) =>
      setState(({ tabs, active }) => ({
        tabs: tabs.map(tab => (tab.key === key ? { ...tab, label } : tab)),
        active,
      })),
  };
}
