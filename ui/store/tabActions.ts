/*
 * Loads the tabs of the navigation bar and switches between them. `checkTab` dispatches twice:
 * first the locally stored tabs, then the server's once they have been fetched, completed and
 * filtered. `changeTab` accepts only a tab in the current list. Both keep `activeTabId` in step
 * with the `active` flags by building the list anew through `withActive`.
 */
import { logger } from '../services/logger';
import { checkClientConfig, getLocalTabMenus, getTabMenus } from '../services/session';
import { Toast } from '../services/toast';
import { UsageStatistics } from '../services/usageStatistics';
import type { Work } from '.';
import { findSelectedNavTab } from './helpers';
import type { RequestState } from './slice';
import type { NavTab } from './tabs';
import { storedOwnText } from './texts';

/**
 * Without a separate traditional title the simplified one serves for both, as for `favorites`.
 */
const native = (name: string, english: string, simplified: string, traditional = simplified): NavTab => ({
  uri: `native://${name}`,
  name,
  type: 'native',
  title: { 'en-US': english, 'zh-Hans': simplified, 'zh-Hant': traditional },
  selected: false,
  active: false,
});
export const appsTab = native('application', 'Apps', '应用', '應用');
/**
 * Shown when no tabs are stored, and the source of titles for server tabs that come without one.
 */
const builtIn = [native('communicate', 'Chat', '沟通', '溝通'), appsTab];
const favorites = native('favorites', 'Favorites', '收藏');

/** What has no title is called by its name. */
function toTab(said: Omit<NavTab, 'active'>): NavTab {
  const { uri, title } = said;
  const name = said.name || uri.replace(/^\w+:\/\//, '');
  // Matched by address, not by name. An unknown tab gets its name as the title in all three
  // languages, and only where its own title is empty.
  const known = [...builtIn, favorites].find(tab => tab.uri === uri) ?? native(name, name, name);
  return {
    ...said,
    active: false,
    title: {
      'en-US': title['en-US'] || known.title['en-US'],
      'zh-Hans': title['zh-Hans'] || known.title['zh-Hans'],
      'zh-Hant': title['zh-Hant'] || known.title['zh-Hant'],
    },
  };
}

/**
 * Copies every tab, so the list in the state is never altered. An undefined address leaves no tab
 * active.
 */
const withActive = (tabs: readonly NavTab[], uri: string | undefined) =>
  tabs.map(tab => ({ ...tab, active: tab.uri === uri }));

/** The server's tabs without those that the enterprise has switched off; what was there before stays where it fails. */
async function loadTabs(before: readonly NavTab[]) {
  // Stays "error" unless tabs arrive, so an empty answer counts as a failure and leaves `before`
  // in place.
  let navTabsState: RequestState = 'error';
  let tabs = before;
  try {
    const menus = await getTabMenus();
    if (menus.payload?.tabs.length) {
      tabs = menus.payload.tabs.map(toTab);
      navTabsState = 'success';
    } else logger.warn('checkTab: payload.tabs empty');
    // Asked after the menus, so the filter applies to whichever list is in use, the server's or
    // the earlier one.
    const { enable_contacts } = await checkClientConfig();
    // Only the number 1 keeps the contacts; a missing setting removes them as well.
    if (enable_contacts !== 1) tabs = tabs.filter(({ uri }) => uri !== 'native://contact');
  } catch (error) {
    logger.error('checkTab', error);
    // Needed because "success" may already be set when the second request fails.
    navTabsState = 'error';
  }
  return { tabs, navTabsState };
}

/** Shows the stored tabs at once, and the server's when they are there. */
export const checkTab = (): Work => async (dispatch, getState) => {
  const local = await getLocalTabMenus();
  // A stored but empty list counts as none, so the bar never starts out empty.
  const stored = local?.length ? local.map(toTab) : builtIn;
  const { activeTabId, defaultActiveTabId } = getState().tabs;
  // Becomes the default tab, which is shown as long as the user has chosen none and `activeTabId`
  // is null.
  const first = findSelectedNavTab(stored)?.uri ?? defaultActiveTabId;
  dispatch({
    type: 'SHOW_MAIN_TAB',
    navList: withActive(stored, activeTabId ?? first),
    activeTabId,
    navTabsState: 'start',
    defaultActiveTabId: first,
  });

  // Both requests may take a while, and the user can change tabs meanwhile; hence the state is
  // read again below.
  const { tabs, navTabsState } = await loadTabs(stored);
  // Added here rather than in `loadTabs`, and not twice if the server already lists it.
  const navList = tabs.some(({ uri }) => uri === favorites.uri) ? tabs : [...tabs, favorites];
  const wanted = getState().tabs.activeTabId ?? findSelectedNavTab(tabs)?.uri;
  const uri = (navList.find(tab => tab.uri === wanted) ?? navList[0])?.uri as string;
  // `defaultActiveTabId` is left out, and `assign` sets only carried fields, so the earlier
  // default remains.
  dispatch({ type: 'SHOW_MAIN_TAB', navList: withActive(navList, uri), activeTabId: uri, navTabsState });
};

/** Shows the page of a tab. Where the enterprise has none, it says so and answers false. */
export const changeTab =
  (uri: string): Work<boolean> =>
  (dispatch, getState) => {
    const { navList } = getState().tabs;
    // Leaves before anything is counted or dispatched, so the page shown stays as it was.
    if (!navList.some(tab => tab.uri === uri)) {
      Toast.show(storedOwnText('noSuchTab'));
      return false;
    }
    UsageStatistics.sendPv({ functionID: 'changeTab', functionType: 'native://communicate' });
    void UsageStatistics.sendLocalPv();
    dispatch({ type: 'CHANGE_MAIN_TAB', navList: withActive(navList, uri), activeTabId: uri });
    return true;
  };
