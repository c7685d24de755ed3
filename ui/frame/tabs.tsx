import type { NavTab } from '../store';
import { later } from '../widgets/later';

/** A tab's page stays in the document, hidden, while another one is shown. */
interface TabPageProps {
  tab: NavTab;
  isShow: boolean;
}

const page = later<TabPageProps>;

/** The pages of the program's own tabs. */
const pages = {
  'native://communicate': page(async () => (await import('../messages')).ChatTabView),
  'native://contact': page(async () => (await import('../contacts')).ContactsTab),
  'native://application': page(async () => (await import('../apps')).ApplicationCenterContainer),
  'native://drive': page(async () => (await import('../drive')).CloudDrivePage),
  'native://favorites': page(async () => (await import('../history')).FavoritesPage),
};
/** The page of any other tab, which shows a web address. */
const portal = page(async () => (await import('../apps')).PortalTabsContainer);

export const pageOf = ({ uri }: NavTab) => (Object.hasOwn(pages, uri) ? pages[uri as keyof typeof pages] : portal);
