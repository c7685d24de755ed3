/** What runs in the writing thread too, with transactions of its own; it may also wait for something in between. */

export { loadSysConfig } from './config';
export { fillInitials } from './directory/initials';
export { syncDirectory } from './directory/sync';
export { loadAuthority } from './directory/visibility';
export { clearAllTables, upgradeSchema } from './schema';
