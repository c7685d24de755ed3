import { desktop } from '../../../desktop/page';
import { list, type mainTabMenus, navTab, type Read } from '../../../shared/records';
import { database } from '../database';
import { ExceptionReporter } from '../exceptionReporter';
import { here } from '../here';
import { ask, send } from '../http/client';
import { exchange, RequestError } from '../http/requests';
import { logger } from '../logger';
import { packageManifest } from '../packageManifest';
import { getMyLocalTenantConfig, setMyLocalTenantConfig, updatePcMainTabLastTime } from './configs';
import { type ClientConfig, distribution, tilo } from './endpoints';
import { getUid } from './identity';

const ALL_ON = { enable_contacts: 1, enable_file_send: 1, enable_image_send: 1 };
const SWITCHES = Object.keys(ALL_ON) as (keyof typeof ALL_ON)[];

/** What the tenant allows. It never fails: what the server doesn't say stands as it was last. */
export async function checkClientConfig(): Promise<ClientConfig> {
  const reply = await send(tilo.clientConfig());
  const last = getMyLocalTenantConfig();
  const { answer: said } = reply;
  if (said && Object.keys(said).length) {
    const config = { ...said };
    for (const name of SWITCHES) {
      config[name] ??= last[name] ?? ALL_ON[name];
      setMyLocalTenantConfig(name, config[name]);
    }
    return config;
  }
  if (!said) {
    if (reply.status !== 200 && reply.status !== 401 && !reply.failure) return ALL_ON;
    ExceptionReporter.sendException({ errorUrl: 'oauth/checkClientConfig', errorInfo: new RequestError(reply) });
  }
  return {
    // A directory that was never allowed stays hidden; files and pictures go until they are forbidden.
    enable_contacts: last.enable_contacts ? 1 : 0,
    enable_file_send: last.enable_file_send === 0 ? 0 : 1,
    enable_image_send: last.enable_image_send === 0 ? 0 : 1,
  };
}

/** Tells the server which version runs here; its answer changes nothing yet. */
function checkTiloIfNeedUpdate() {
  const { platform, version } = desktop.facts;
  const maintab = localStorage.getItem(`config_check_TiloTabVersion_${getUid()}`);
  return exchange(
    tilo.updateNeed({
      os: platform,
      osVersion: '',
      appId: packageManifest.build.appId,
      appVersion: version,
      appCoreVersion: version,
      ClientConfigVersions: { maintab },
    }),
  );
}

/** The navigation tabs of the main window, or what kept them from coming. */
export async function getTabMenus(): Promise<{ payload?: Read<typeof mainTabMenus>; error?: unknown }> {
  void checkTiloIfNeedUpdate();
  try {
    const { clientId = '' } = (await here.call('clientId')) ?? {};
    const menus = await ask(distribution.tabs(clientId));
    // An empty list isn't shown either, and would be all that the next start has.
    if (menus.payload.tabs.length)
      await database
        .execute('saveMainTabMenus', menus.payload)
        .catch(error => logger.error('getTabMenus: not stored', error));
    updatePcMainTabLastTime();
    return menus;
  } catch (error) {
    logger.error('getTabMenus', error);
    return { error };
  }
}

/** The tabs as they were stored last, perhaps by an earlier version. */
export async function getLocalTabMenus() {
  const stored = await database.execute('findMainTabMenus').catch(error => logger.error('getLocalTabMenus', error));
  return list(navTab)(stored?.tabs);
}

/** Whom the enterprise's people may turn to. */
export const getServiceContacts = () => ask(tilo.contacts());

/** Has the back end fetch the single-sign-on addresses again where that failed the last time. */
export const checkSetQuickAuthFilter = () => desktop.tell('checkSetQuickAuthFilter');
