import { type FavoriteEntry, favoriteEntry, list } from '../../../shared/records';
import { del, get, path, post } from '../http/requests';
import { asks, changes } from './api';

/** What the user keeps. A full list is refused with the code "FavoriteMaxLimitExceeded". */
export const favorites = {
  ...asks({ getCollectChatMsg: () => get('chat', '/rest/favorite', { says: list(favoriteEntry) }) }),
  ...changes({
    collectChatMsg: (favorite: Pick<FavoriteEntry, 'type' | 'source' | 'content'>) =>
      post('chat', '/rest/favorite', { json: favorite, consent: 'SUCCESS' }),
    deleteCollectChatMsg: (id: string) => del('chat', path`/rest/favorite/${id}`, { consent: 'SUCCESS' }),
  }),
};
