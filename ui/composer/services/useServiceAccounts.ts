import { useEffect, useState } from 'react';
import { logger } from '../../services/logger';
import { ChannelApi, type ServiceAccount } from '../../services/servers';
import { useLoading } from '../../services/useLoaded';

type Page = 'followed' | 'all';
interface Accounts {
  state?: 'start' | 'success' | 'error';
  rows: readonly ServiceAccount[];
}

const ask: Record<Page, () => Promise<ServiceAccount[] | undefined>> = {
  followed: async () =>
    (await ChannelApi.getFollowedServiceAccounts())?.map(account => ({
      ...account,
      currentUserSubscribed: true,
    })),
  all: ChannelApi.getAllServiceAccounts,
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

/** Searches accounts by name. */
export function useServiceSearch() {
  const [name, search] = useState('');
  const wanted = name.trim();
  const found = useLoading(() => (wanted ? ChannelApi.searchServiceAccounts(wanted) : undefined), [wanted]);
  return { ...found, isSearching: wanted !== '', search };
}
