import { type FavoriteEntry, favoriteEntry, listOrNone, oneOf, record } from '../../../shared/records';
import { del, get, path, post } from '../http/requests';
import { calls } from './api';

/** Nothing else counts as done. */
const success = record({ result: oneOf('SUCCESS') });

/** What the user keeps. A full list is refused with the code "FavoriteMaxLimitExceeded". */
export const favorites = calls({
  getCollectChatMsg: () => get('chat', '/rest/favorite', { says: listOrNone(favoriteEntry) }),
  collectChatMsg: (favorite: Pick<FavoriteEntry, 'type' | 'source' | 'content'>) =>
    post('chat', '/rest/favorite', { json: favorite, says: success }),
  deleteCollectChatMsg: (id: string) => del('chat', path`/rest/favorite/${id}`, { says: success }),
});
