import type { DeploymentSettings } from '../../shared/records';
import type { Store } from '../store';
import type { ConfigManager } from './configManager';

/** Every web address that the records of the enterprise and the deployment name. Their sites may have the user's token. */
export async function ownAddresses(
  store: Store,
  { serverUrls }: ConfigManager,
  { ownSites, pages }: DeploymentSettings,
) {
  const [{ categories = [] }, menus, { WebAssistantAddress }] = await Promise.all([
    store.findLightAppCenterData(),
    store.findMainTabMenus(),
    store.getSysConfig(),
  ]);
  const apps = categories.flatMap(({ appList = [] }) => appList).flatMap(({ uri, uri_pc }) => [uri, uri_pc]);
  const tabs = (menus?.tabs ?? []).map(tab => (tab as { uri?: string }).uri);
  const all = [...apps, ...tabs, ...serverUrls, ...(ownSites ?? []), WebAssistantAddress, pages.assistantUrl];
  return all.filter(url => url?.startsWith('http')) as string[];
}
