import { on, Refusal } from '../endpoints';
import type { House } from '../house';

/** What clients ask over the chat link. */
export const messages = ({ clients }: House) => [
  on('put /client/{id}/state', { who: 'device', json: { state: 'text' } }, ({ path, client }) => {
    if (path.id !== client.id) throw new Refusal(403, 'this is another client');
    clients.sendBacklog(client);
    return {};
  }),
];
