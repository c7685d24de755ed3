import { on, Refusal, Reply } from '../endpoints';
import { uploaded } from '../files';
import type { House } from '../house';

/** The files of conversations: permission to upload and download, addresses, and sharing with other conversations. */
export const files = ({ conversations: { find }, files, storage, address }: House) => [
  ...['image', 'file', 'video'].map(kind =>
    on(
      `POST /rest/v1/channel/{id}/${kind}/request`,
      { who: 'member', query: { strategy: 'text?' }, json: { name: 'text', base: 'object?' } },
      ({ enterprise, person, path, query, body, base }) => {
        const { id } = find(enterprise, path.id, person);
        if (Boolean(body.base) !== (query.strategy === 'multipart'))
          throw new Refusal(400, 'an upload goes on with both a base and the strategy "multipart"');
        const addresses = { url: address('objects'), callbackUrl: `${base}/rest/v1/file/uploaded` };
        return files.grantUpload({ volume: `chn:${id}`, name: body.name }, body.base, addresses);
      },
    ),
  ),
  on('POST /rest/v1/file/uploaded', { who: 'member', json: uploaded }, async ({ enterprise, person, body }) => {
    const channel = find(enterprise, body['x:volume'].replace('chn:', ''), person);
    const { path, file } = await files.finishUpload(`chn:${channel.id}`, body);
    channel.files.set(path, file);
    return { name: file.name, path };
  }),
  on(
    'GET /rest/v1/channel/{id}/file/request',
    { who: 'member', query: { strategy: 'text', path: 'text' } },
    ({ enterprise, person, path, query }) =>
      files.grantDownload(files.find(find(enterprise, path.id, person), query.path), address('objects')),
  ),
  on(
    'GET /api/v1/channel/{id}/file/request',
    { who: 'member', query: { path: 'text', inlineContent: 'text' } },
    ({ enterprise, person, path, query, headers }) =>
      files.send(files.find(find(enterprise, path.id, person), query.path), headers),
  ),
  on(
    'GET /rest/v1/channel/{id}/file/url',
    { who: 'member', query: { path: 'text' } },
    ({ enterprise, person, path, query, base }) => {
      const channel = find(enterprise, path.id, person);
      files.find(channel, query.path);
      const file = encodeURIComponent(query.path);
      const url = storage.settings.isAtChat
        ? `${base}/api/v1/channel/${channel.id}/file/request?path=${file}&inlineContent=true`
        : `${address('storage', enterprise)}/chat/${channel.id}/${file}`;
      return new Reply(200, url, { 'Content-Type': 'text/plain' });
    },
  ),
  // Videos can also be shared as pictures.
  ...['image', 'regular-file', 'video'].map(kind =>
    on(
      `POST /rest/v1/channel/{id}/${kind}/share`,
      { who: 'member', query: { path: 'text', to: 'text' } },
      ({ enterprise, person, path, query }) => ({
        path: files.keep(find(enterprise, query.to, person), files.find(find(enterprise, path.id, person), query.path)),
      }),
    ),
  ),
];
