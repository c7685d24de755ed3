import { type FavoriteEntry, favoriteEntry, listOrNone, oneOf, record } from '../../../shared/records';
import { del, get, path, post } from '../http/requests';
import { calls } from './api';

/** Nothing else counts as done. */
const success = record({ result: oneOf('SUCCESS') });

/** What the user keeps. A full list is refused with the code "FavoriteMaxLimitExceeded". */
export const favorites = calls({
  getFavorites: () => get('chat', '/rest/favorite', { says: listOrNone(favoriteEntry) }),
  addFavorite: (favorite: Pick<FavoriteEntry, 'type' | 'source' | 'content'>) =>
    post('chat', '/rest/favorite', { json: favorite, says: success }),
  deleteFavorite: (id: string) => del('chat', path`/rest/favorite/${id}`, { says: success }),
});
