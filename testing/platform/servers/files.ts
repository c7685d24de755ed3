import { on, Reply } from '../endpoints';
import type { House } from '../house';

/** The files of conversations: where they lie, and their sharing with other conversations. */
export const files = ({ conversations: { find }, address }: House) => {
  return [
    on(
      'GET /rest/v1/channel/{id}/file/url',
      { who: 'member', query: { path: 'text' } },
      ({ enterprise, person, path, query }) => {
        const channel = find(enterprise, path.id, person);
        const url = `${address('storage', enterprise)}/chat/${channel.id}/${encodeURIComponent(query.path)}`;
        return new Reply(200, url, { 'Content-Type': 'text/plain' });
      },
    ),
    ...['image', 'regular-file', 'video'].map(kind =>
      on(
        `POST /rest/v1/channel/{id}/${kind}/share`,
        { who: 'member', query: { path: 'text', to: 'text' } },
        ({ enterprise, person, path, query }) => {
          find(enterprise, path.id, person);
          find(enterprise, query.to, person);
          return { path: query.path };
        },
      ),
    ),
  ];
};
