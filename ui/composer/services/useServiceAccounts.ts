import { useEffect, useRef, useState } from 'react';
import { logger } from '../../services/logger';
import { ChannelApi, type ServiceAccount } from '../../services/servers';

type Page = 'followed' | 'all';
interface Accounts {
  state?: 'start' | 'success' | 'error';
  rows: readonly ServiceAccount[];
}

const ask: Record<Page, () => Promise<ServiceAccount[] | undefined>> = {
  followed: async () =>
    (await ChannelApi.getFollowedServiceNumberListData())?.map(account => ({
      ...account,
      currentUserSubscribed: true,
    })),
  all: ChannelApi.getAllServiceNumberListData,
};

/** The accounts of the page that is shown. If loading fails, the earlier ones stay. */
export function useServiceAccounts() {
  const [page, setPage] = useState<Page>('followed');
  const [lists, setLists] = useState<Record<Page, Accounts>>({ followed: { rows: [] }, all: { rows: [] } });

  async function load(page: Page) {
    const set = (change: Partial<Accounts>) => setLists(lists => ({ ...lists, [page]: { ...lists[page], ...change } }));
    set({ state: 'start' });
    try {
      set({ state: 'success', rows: (await ask[page]()) ?? [] });
    } catch (error) {
      logger.warn('service accounts', error);
      set({ state: 'error' });
    }
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page is loaded whenever it is opened
  useEffect(() => void load(page), [page]);
  return { page, setPage, ...lists[page], reloadPageData: () => load(page) };
}

/** Searches accounts by name; undefined without a search. */
export function useServiceSearch() {
  const [results, setResults] = useState<readonly ServiceAccount[]>();
  const lastSearch = useRef(0);
  async function search(name: string) {
    const run = ++lastSearch.current;
    if (!name.trim()) return setResults(undefined);
    const found = await ChannelApi.getSearchServiceNumberListData(name.trim()).catch(error => {
      logger.warn('service search', error);
    });
    if (run === lastSearch.current) setResults(found ?? []);
  }
  return { results, search };
}
