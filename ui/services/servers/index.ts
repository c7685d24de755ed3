import { channels } from './channels';
import { favorites } from './favorites';
import { files } from './files';
import { groups } from './groups';
import { services } from './services';

export { AppCenterApi, type CommonAppRef } from './apps';
export type { DeviceOnlineStatus } from './channels';
export { type BotProfile, UserDirectoryApi, type UserProfileDetail } from './directory';
export * from './drive';
export type { ServiceAccount } from './services';

/** All that a page asks of the chat server by itself. Each call throws what the server refuses. */
export const ChannelApi = { ...channels, ...groups, ...files, ...favorites, ...services };
