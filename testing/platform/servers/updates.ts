import { on, Refusal } from '../endpoints';
import type { House } from '../house';

/** The update feed, at the address that the version check names. */
export const updates = ({ files, releases }: House) => [
  on('GET /{platform}/{file}', { who: 'anybody' }, ({ path, headers }) => {
    const file = releases.find(`${path.platform}/${path.file}`);
    if (!file) throw new Refusal(404, `no release has ${path.file}`);
    return files.send(file, headers);
  }),
];
