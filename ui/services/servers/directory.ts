import { get, path } from '../http/requests';
import { getRoute } from '../session/route';
import { asks } from './api';

/** The signed-in user as the directory's server describes them. */
export interface UserProfileDetail {
  orgId?: string;
  joinTime?: string;
  /** What the tenant lets people do; 1: yes. */
  display?: { showModifyPsd?: number };
  [field: string]: unknown;
}

/** A program that writes in conversations. */
export interface BotProfile {
  /** Begins with "BOT". */
  id: string;
  name: string;
  avatar?: string;
  [field: string]: unknown;
}

export const UserDirectoryApi = {
  ...asks({
    getUserProfileDetail: () => get<UserProfileDetail>('tilo', '/api/sys/v3.0/userprofile/detail'),
    getAllBotProfiles: () => get<BotProfile[]>('bot', '', { timeoutMs: 60_000 }),
  }),
  getBotImgByBotAvatar: (avatar: string) => `${getRoute().storage?.base_url}${path`/res/stream/${avatar}`}`,
};
