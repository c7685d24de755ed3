import type { Enterprise } from '../../../shared/records';
import { logger } from '../logger';
import { formatDate } from '../utils/dates';
import { joinPath } from '../utils/files';
import { getCurrentEnterprise, getLocalStorageKeySuffix, getMyProfile, getUid } from './identity';
import { tellSessionChange } from './state';

/** What a user has chosen, and what the enterprise allows, on this installation. */
export interface TenantConfig {
  /** Where downloads go. */
  downloadDir?: string;
  /** The folder that was last chosen for "save as". */
  saveAsDownloadDir?: string;
  fileAutomaticDownload?: boolean;
  isPopUpAlert?: 'on' | 'off';
  isFlashAlert?: 'on' | 'off';
  modalLastShowTime?: number;
  passport20BaseUrl?: string;
  pcMainTabLastUpateTime?: number;
  initContactsDBLastTime?: number;
  enable_contacts?: number;
  enable_file_send?: number;
  enable_image_send?: number;
}

/** What a user has chosen for every enterprise under one binding. */
export interface UserConfig {
  isRememberTenant?: boolean | 'true';
  defaultEnterprise?: Enterprise['id'];
  autoHiddenWhenCapture?: boolean;
}

/** Undefined where nothing is stored; a text that can't be read counts as an empty record. */
function readRecord(key: string) {
  const text = localStorage.getItem(key);
  try {
    return text === null ? undefined : ((JSON.parse(text) ?? {}) as Record<string, unknown>);
  } catch (error) {
    logger.warn(`${key} is unreadable`, error);
    return {};
  }
}

const tenantKey = (enterprise = getCurrentEnterprise()) => `config_${getUid()}_${enterprise}`;
/** An older installation's folder lies under "downloadDir" and is out of date. */
const storedName = (key: string) => (key === 'downloadDir' ? 'downloadDirV1' : key);

export function getMyLocalTenantConfig(): TenantConfig {
  const { downloadDirV1, ...stored } = readRecord(tenantKey()) ?? {};
  return { ...stored, downloadDir: downloadDirV1 as string | undefined };
}

export function setMyLocalTenantConfig<Key extends keyof TenantConfig>(
  key: Key,
  value: TenantConfig[Key],
  enterprise?: Enterprise['id'],
) {
  const record = tenantKey(enterprise);
  localStorage.setItem(record, JSON.stringify({ ...readRecord(record), [storedName(key)]: value }));
  tellSessionChange();
  return getMyLocalTenantConfig();
}

const userKey = () => `config_${getUid()}${getLocalStorageKeySuffix()}`;
export const getMyLocalConfig = () => readRecord(userKey()) as UserConfig | undefined;
export const setMyLocalConfig = (config: UserConfig) => localStorage.setItem(userKey(), JSON.stringify(config));

/** The default folder stands in wherever the user has chosen none. */
export function fillDownloadFolders(defaultSavePath: string) {
  for (const key of ['downloadDir', 'saveAsDownloadDir'] as const)
    if (!getMyLocalTenantConfig()[key]) setMyLocalTenantConfig(key, defaultSavePath);
}

export const updatePcMainTabLastTime = () => void setMyLocalTenantConfig('pcMainTabLastUpateTime', Date.now());
export const getPcMainTabLastTime = () => getMyLocalTenantConfig().pcMainTabLastUpateTime ?? 0;
export const updateInitContactsDBLastTime = () => void setMyLocalTenantConfig('initContactsDBLastTime', Date.now());
export const getInitContactsDBLastTime = () => getMyLocalTenantConfig().initContactsDBLastTime ?? 0;

/** This month's folder for received files of a kind; "" while no download folder is known. */
function getDownloadFullDir(kind: 'ImageRecv' | 'FileRecv' | 'CloudDisk') {
  const { downloadDir } = getMyLocalTenantConfig();
  const { code, id } = getMyProfile();
  const parts = [downloadDir, 'TessalyFiles', code || id, kind, formatDate(new Date(), 'yyyy-MM')];
  return downloadDir ? joinPath(...parts) : '';
}
export const getImageDownloadFullDir = () => getDownloadFullDir('ImageRecv');
export const getFileDownloadFullDir = () => getDownloadFullDir('FileRecv');
export const getCloudDiskDownloadFullDir = () => getDownloadFullDir('CloudDisk');
