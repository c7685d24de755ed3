import { type DeploymentSettings, list, navTab } from '../../shared/records';
import type { Store } from '../store';
import type { ConfigManager } from './configManager';

const originOf = (url?: string | null) => (url && URL.canParse(url) ? new URL(url).origin : undefined);

/**
 * The sites of the enterprise and the deployment. Only they may get the user's token, or codes that sign the user in.
 */
export class OwnSites {
  /** Further sites, by enterprise: those that its server has named when an app was opened. */
  readonly #named = new Map<string | number, Set<string>>();

  constructor(
    private readonly database: { readonly store: Store },
    private readonly session: Pick<ConfigManager, 'serverUrls' | 'currentEnterprise'>,
    private readonly settings: Pick<DeploymentSettings, 'ownSites' | 'pages'>,
  ) {}

  name = (address: string) => {
    const { currentEnterprise } = this.session;
    const named = this.#named.get(currentEnterprise) ?? new Set();
    this.#named.set(currentEnterprise, named.add(originOf(address) ?? ''));
  };

  has = async (address: string) => {
    const site = originOf(address);
    const sites = (await this.#addresses()).map(originOf);
    // Many are listed with http, but redirect to https.
    return sites.some(own => own && (site === own || site === own.replace('http:', 'https:')));
  };

  async #addresses() {
    const { store } = this.database;
    const [{ categories = [] }, menus, { WebAssistantAddress }] = await Promise.all([
      store.findLightAppCenterData(),
      store.findMainTabMenus(),
      store.getSysConfig(),
    ]);
    const apps = categories.flatMap(({ appList = [] }) => appList).flatMap(({ uri, uri_pc }) => [uri, uri_pc]);
    const tabs = list(navTab)(menus?.tabs)?.map(({ uri }) => uri) ?? [];
    const { ownSites = [], pages } = this.settings;
    const { serverUrls, currentEnterprise } = this.session;
    const named = this.#named.get(currentEnterprise) ?? [];
    return [...apps, ...tabs, ...named, ...serverUrls, ...ownSites, WebAssistantAddress, pages.assistantUrl];
  }
}
