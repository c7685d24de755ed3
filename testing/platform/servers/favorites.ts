import { on, Refusal } from '../endpoints';
import type { House } from '../house';
import { deskOf } from '../world';

/** The messages that a person has saved. */
export const favorites = ({ conversations, world }: House) => {
  return [
    on(
      'GET /rest/favorite',
      { who: 'member', hasLanguage: true },
      ({ enterprise, person }) => deskOf(enterprise, person).favorites,
    ),
    on(
      'POST /rest/favorite',
      { who: 'member', hasLanguage: true, json: { type: 'text', source: 'text', content: 'text' } },
      ({ enterprise, person, body: { type, source, content } }) => {
        const favorites = deskOf(enterprise, person).favorites;
        if (type !== 'CHANNEL_MESSAGE') throw new Refusal(400, `no favorites of the type "${type}"`);
        if (favorites.length >= conversations.settings.favoriteLimit)
          throw new Refusal(400, 'too many favorites', { code: 'FavoriteMaxLimitExceeded' });
        favorites.unshift({ id: world.newId('f'), type, source, content, time: Date.now() });
        return { result: 'SUCCESS' };
      },
    ),
    on('DELETE /rest/favorite/{id}', { who: 'member', hasLanguage: true }, ({ enterprise, person, path }) => {
      const favorites = deskOf(enterprise, person).favorites;
      const place = favorites.findIndex(({ id }) => id === path.id);
      if (place < 0) throw new Refusal(404, `no favorite ${path.id}`);
      favorites.splice(place, 1);
      return { result: 'SUCCESS' };
    }),
  ];
};
