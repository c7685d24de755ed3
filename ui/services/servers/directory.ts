import { id, list, maybe, onOff, openRecord, type Read, record, someWords, words } from '../../../shared/records';
import { get, path } from '../http/requests';
import { getRoute } from '../session/route';
import { calls } from './api';

/** The signed-in user as the directory's server describes them. */
const profileDetail = record({
  orgId: maybe(id),
  joinTime: maybe(words),
  /** What the tenant lets people do; 1: yes. */
  display: maybe(record({ showModifyPsd: maybe(onOff) })),
});
export type UserProfileDetail = Read<typeof profileDetail>;

/** A program that writes in conversations. */
const bot = openRecord({
  /** Begins with "BOT". */
  id,
  name: someWords,
  avatar: maybe(words),
});
export type BotProfile = Read<typeof bot>;

export const UserDirectoryApi = {
  ...calls({
    getUserProfileDetail: () => get('tilo', '/api/sys/v3.0/userprofile/detail', { says: profileDetail }),
    getAllBotProfiles: () => get('bot', '', { timeoutMs: 60_000, says: list(bot) }),
  }),
  getBotPicture: (avatar: string) => `${getRoute().storage?.base_url}${path`/res/stream/${avatar}`}`,
};
