import { flag, id, listOrNone, maybe, or, type Read, record, words } from '../../../shared/records';
import { del, get, path, put } from '../http/requests';
import { calls } from './api';

/** An account that people follow. */
const account = record({
  id,
  name: or(words, ''),
  description: maybe(words),
  group: maybe(id),
  /** The conversation with it, for who follows it. */
  fiber: maybe(id),
  currentUserSubscribed: maybe(flag),
});
export type ServiceAccount = Read<typeof account>;

export const services = calls({
  getFollowedServiceAccounts: () => get('chat', '/rest/service/user', { says: listOrNone(account) }),
  getAllServiceAccounts: () => get('chat', '/rest/service?checkUserSubscribe=true', { says: listOrNone(account) }),
  searchServiceAccounts: (name: string) =>
    get('chat', path`/rest/service/name/${name}?checkUserSubscribe=true`, { says: listOrNone(account) }),
  followService: ({ id }: Pick<ServiceAccount, 'id'>) =>
    put('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
  unfollowService: ({ id }: Pick<ServiceAccount, 'id'>) =>
    del('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
});
