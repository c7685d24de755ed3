import { del, get, path, put } from '../http/requests';
import { asks, changes, withNames } from './api';

/** An account that people follow. */
export interface ServiceAccount {
  id: string;
  name: string;
  description?: string;
  group?: string;
  /** The conversation with it, for who follows it. */
  fiber?: string;
  currentUserSubscribed?: boolean;
}

export const services = {
  ...asks({
    getFollowedServiceNumberListData: () => get<ServiceAccount[]>('chat', '/rest/service/user', { read: withNames }),
    getAllServiceNumberListData: () =>
      get<ServiceAccount[]>('chat', '/rest/service?checkUserSubscribe=true', { read: withNames }),
    getSearchServiceNumberListData: (name: string) =>
      get<ServiceAccount[]>('chat', path`/rest/service/name/${name}?checkUserSubscribe=true`, { read: withNames }),
  }),
  ...changes({
    followedService: ({ id }: Pick<ServiceAccount, 'id'>) =>
      put('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
    cancelFollowService: ({ id }: Pick<ServiceAccount, 'id'>) =>
      del('chat', '/rest/service/subscription', { json: { serviceId: id }, isRepeatable: true }),
  }),
};
