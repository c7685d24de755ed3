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
  getFollowedServiceNumberListData: () => get('chat', '/rest/service/user', { says: listOrNone(account) }),
  getAllServiceNumberListData: () =>
    get('chat', '/rest/service?checkUserSubscribe=true', { says: listOrNone(account) }),
  getSearchServiceNumberListData: (name: string) =>
    get('chat', path`/rest/service/name/${name}?checkUserSubscribe=true`, { says: listOrNone(account) }),
  followedService: ({ id }: Pick<ServiceAccount, 'id'>) =>
    put('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
  cancelFollowService: ({ id }: Pick<ServiceAccount, 'id'>) =>
    del('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
});
