/*
 * Registers a member's desktop client by its device id and returns the id of the registration.
 */
import { on, Refusal } from '../endpoints';
import type { House } from '../house';

export const clientRegistry = ({ clients }: House) => [
  on(
    'POST /client',
    {
      who: 'member',
      json: { deviceId: 'text', deviceName: 'text', notificationProvider: 'text', notificationTracer: 'text' },
    },
    ({ person, enterprise, headers, body }) => {
      // A missing header fails this test too, and the refusal then says "missing".
      if (!headers['user-agent']?.startsWith('PC_DESK/Tessaly_Desktop/'))
        throw new Refusal(400, `user-agent is ${headers['user-agent'] ?? 'missing'}`);
      return { id: clients.register(person, enterprise, body.deviceId).id };
    },
  ),
];
