import { on, Refusal } from '../endpoints';
import type { House } from '../house';

export const tilo = ({ devices }: House) => [
  on(
    'POST /api/mdm/v3.0/mdm/check_state',
    {
      who: 'member',
      hasLanguage: true,
      json: { user_code: 'id', udid: 'text', tenant_id: 'id', mdm_user_auth_type: 'text' },
    },
    ({ headers, person, enterprise, body }) => {
      if (headers['x-device-id'] !== body.udid) throw new Refusal(400, 'X-Device-ID is missing or another device');
      if (String(body.user_code) !== person.id || String(body.tenant_id) !== enterprise.id)
        throw new Refusal(400, 'user_code or tenant_id is not the caller');
      return { state: devices.stateOf(person, body.udid) };
    },
  ),
  on('GET /api/sys/v3.0/user/sign_out', { who: 'leaver' }, () => ({})),
];
