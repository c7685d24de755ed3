import { send } from '../http/client';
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

/** A department; `org_type` 0 or 9 is the company's level. */
export interface OrgDetail {
  parent_id?: string;
  org_type?: number;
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
  /** What the server says, a refusal too; null where it says nothing. */
  getOrgDetail: async (id: string) =>
    (await send(get<OrgDetail>('tilo', path`/api/sys/v3.0/organization/detail?id=${id}`))).data ?? null,
  ...asks({
    getUserProfileDetail: () => get<UserProfileDetail>('tilo', '/api/sys/v3.0/userprofile/detail'),
    getAllBotProfiles: () => get<BotProfile[]>('bot', '', { timeoutMs: 60_000 }),
  }),
  getBotImgByBotAvatar: (avatar: string) => `${getRoute().storage?.base_url}${path`/res/stream/${avatar}`}`,
};
