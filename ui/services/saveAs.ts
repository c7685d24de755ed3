import { desktop } from '../../desktop/page';
import { storedText } from '../texts';
import { alertManager } from './alertManager';
import { logger } from './logger';
import { getMyLocalTenantConfig, setMyLocalTenantConfig } from './session';
import { splitPath } from './utils/files';

/** Asks where to write what an address shows, and begins where the last one went. */
export async function saveAs(name: string, address: string, label: string) {
  const { saveAsDownloadDir: folder } = getMyLocalTenantConfig();
  const ending = name.includes('.') ? name.split('.').at(-1) : undefined;
  try {
    const saved = await desktop.call('saveAs', {
      ...{ title: storedText('saveAs') ?? '', name, folder },
      kinds: ending ? { label, endings: [ending] } : undefined,
      address,
    });
    if (saved) setMyLocalTenantConfig('saveAsDownloadDir', splitPath(saved).dir);
  } catch (error) {
    logger.error('a file can’t be saved:', error);
    alertManager.alert(storedText('requestFailed') ?? '', 'warning');
  }
}
