import { logger } from '../services/logger';
import { VolumeApi, type VolumeFile } from '../services/servers';
import { getUid } from '../services/session';

/** What the drive offers the user; its server decides in the end. */
export interface DrivePermissions {
  canRead: boolean;
  canWrite: boolean;
}

const READ = 4;
const WRITE = 2;
/** Any other number, and none at all, allows everything. */
const LIMITED = [0, 1, READ, WRITE, READ | WRITE];

export function privilegeToPermissions(privilege?: number): DrivePermissions {
  const rights = privilege !== undefined && LIMITED.includes(privilege) ? privilege : READ | WRITE;
  return { canRead: (rights & READ) > 0, canWrite: (rights & WRITE) > 0 };
}

type Owned = Pick<VolumeFile, 'owner' | 'ownerPrivilege' | 'othersPrivilege'>;

export const isOwn = ({ owner }: { owner?: string }) => owner === getUid();

const decide = (entry: Owned, groups: readonly number[]) => {
  if (isOwn(entry)) return privilegeToPermissions(entry.ownerPrivilege);
  return privilegeToPermissions(groups.length ? Math.max(...groups) : entry.othersPrivilege);
};

/** What the user may do with an entry of a folder. */
export const entryPermissions = (entry: VolumeFile) => decide(entry, Object.values(entry.groups ?? {}));

/** What the user may do in a folder, or at the top of a disk: the user's groups there count. */
export async function folderPermissions(folder: Owned, volume: string) {
  if (isOwn(folder)) return decide(folder, []);
  const groups = await VolumeApi.getVolumeForGroups(volume, true).catch(error => {
    logger.warn('the groups of a volume can’t be had:', error);
    return [];
  });
  return decide(
    folder,
    groups.map(({ privilege = 0 }) => privilege),
  );
}
