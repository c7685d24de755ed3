/**
 * Operations that run in the writing thread with transactions of their own, so that they may wait for something in
 * between.
 */

export { loadSysConfig } from './config';
export { fillInitials } from './directory/initials';
export { syncDirectory } from './directory/sync';
export { loadAuthority } from './directory/visibility';
export { keepRoom } from './room';
export { upgradeSchema } from './schema';
