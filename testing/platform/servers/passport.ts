import type { UserProfile } from '../../../shared/records';
import { identify } from '../callers';
import { on, page, Refusal, Reply } from '../endpoints';
import type { EnterpriseServer, House } from '../house';
import type { Enterprise, Person } from '../world';

const SERVICES: Record<string, EnterpriseServer> = {
  'com.norvale.ravo.chat': 'chat',
  'com.norvale.ravo.client-registry': 'clientRegistry',
  'com.norvale.ravo.cloud-drive': 'drive',
  'com.norvale.ravo.bot': 'bot',
  'com.norvale.ravo.storage.legacy': 'storage',
  'com.norvale.ravo.distribution': 'distribution',
  'com.norvale.tilo': 'tilo',
  'com.norvale.passport': 'tenantPassport',
};

function profileOf({ address }: House, person: Person): UserProfile {
  const [firstGlobal, lastGlobal] = person.nameGlobal.split(' ');
  const describe = (enterprise: Enterprise) => ({
    id: Number(enterprise.id),
    name: enterprise.name,
    clusters: Object.entries(SERVICES).flatMap(([service_name, server]) =>
      server === 'drive' && !enterprise.hasDrive ? [] : { service_name, base_url: address(server, enterprise) },
    ),
  });
  const enterprises = person.enterprises.map(describe);
  return {
    id: Number(person.id),
    code: person.code,
    first_name: person.surname,
    last_name: person.givenName,
    i18n_first_name: firstGlobal,
    i18n_middle_name: '',
    i18n_last_name: lastGlobal,
    phone: person.phone,
    mail: person.mail,
    enterprise: enterprises[0],
    enterprises,
  };
}

const withQuery = (address: string, values: Record<string, string | undefined>) => {
  const url = new URL(address);
  for (const [name, value] of Object.entries(values)) if (value !== undefined) url.searchParams.set(name, value);
  return String(url);
};

/**
 * The calls of every passport. An enterprise's own passport also wants the enterprise's id in the request for the
 * profile.
 */
const everywhere = (house: House, who: 'user' | 'member') => [
  on('GET /oauth2.0/profile', { who, query: { destroy: 'text?' } }, ({ person, query }) => {
    if (query.destroy === 'ALL') house.accounts.signOut(person);
    return profileOf(house, person);
  }),
  on(
    'GET /oauth2.0/authorize',
    { who: 'anybody', query: { client_id: 'text', redirect_uri: 'text', state: 'text?' } },
    call => {
      return new Reply(302, undefined, { Location: withQuery(`${call.base}/login`, call.query) });
    },
  ),
  on('GET /login', { who: 'anybody' }, () => page('登录', '请在客户端登录后再打开应用。')),
  on(
    'GET /oauth2.0/quick_authz_code',
    { who: 'user', query: { response_type: 'text', client_id: 'text', redirect_uri: 'text' } },
    ({ person, query }) => ({
      redirect_uri: withQuery(query.redirect_uri, { code: house.accounts.issueCode(person) }),
    }),
  ),
];

/** The enterprises' own passports only refresh tokens. Sign-in happens at the default and the bound one. */
export const tenantPassport = (house: House) => [
  on(
    'POST /oauth2.0/token',
    { who: 'client', form: { grant_type: 'text', refresh_token: 'text' }, isSecret: true },
    ({ body }) => house.accounts.refresh(body.refresh_token),
  ),
  on('GET /rest/api/v0/ext/info', { who: 'anybody' }, ({ base }) => ({ quick_auth: [`${base}/oauth2.0/authorize`] })),
  ...everywhere(house, 'member'),
];

/**
 * `isEncrypted`: the default passport only accepts encrypted passwords, the bound one accepts them as they are typed.
 */
export function passport(house: House, isEncrypted: boolean) {
  const { accounts } = house;
  const qrStates = { CREATED: 'CREATED', SCANNED: 'BOUNDED', AUTHORIZED: 'AUTHORIZED', EXPIRED: 'EXPIRED' };
  return [
    on(
      'POST /oauth2.0/token',
      {
        who: 'client',
        form: { grant_type: 'text', username: 'text?', password: 'text?', refresh_token: 'text?' },
        isSecret: true,
      },
      ({ body: { grant_type, username, password, refresh_token } }) => {
        if (grant_type === 'refresh_token' && refresh_token) return accounts.refresh(refresh_token);
        if (grant_type === 'password' && username && password) return accounts.signIn(username, password, isEncrypted);
        throw new Refusal(400, `can't grant "${grant_type}" for these fields`, { error: 'invalid_request' });
      },
    ),
    on('GET /api/v1/passcode', { who: 'anybody', query: { phone: 'text' } }, ({ query }) =>
      accounts.sendSms(query.phone),
    ),
    on(
      'PUT /console/api/v1/account/password',
      { who: 'anybody', query: { new: 'text?', old: 'text?', passcode: 'text?', version: 'text?' }, isSecret: true },
      ({ query, headers }) => {
        if (!query.new || (!query.old && !query.passcode))
          throw new Refusal(400, 'a parameter is missing', { code: 21001 });
        if (query.version !== (isEncrypted ? 'v1' : 'v0')) throw new Refusal(400, 'wrong version', { code: 21005 });
        const open = (text: string) => (isEncrypted ? accounts.decrypt(text) : text);
        const person = headers.authorization ? identify(accounts, headers, 'user').person : undefined;
        const old = query.old && open(query.old);
        accounts.changePassword(person, { old, passcode: query.passcode }, open(query.new));
      },
    ),
    on('GET /rest/api/v0/ext/info', { who: 'anybody' }, ({ base }) => ({
      version: isEncrypted ? 'v1.0.0' : 'v2.1.0',
      quick_auth: [`${base}/oauth2.0/authorize`],
    })),
    // Each passport has its own protocol for QR codes. The default one's:
    ...(isEncrypted
      ? [
          on('POST /oauth2.0/otp', { who: 'anybody' }, ({ base }) => {
            const { code, state } = accounts.makeQrCode();
            return { code, link: `${base}/qr/${code}`, state };
          }),
          on('POST /oauth2.0/otp/state', { who: 'anybody', form: { code: 'text' } }, ({ body }) => {
            const { code, otp, state } = accounts.qrCode(body.code);
            return { code, otp: state === 'AUTHORIZED' ? otp : undefined, state: qrStates[state] };
          }),
        ]
      : // The bound one's, where the code itself is the one-time password:
        [
          on('POST /rest/api/v1/qr-otp/request', { who: 'anybody' }, ({ base }) => {
            const qr = accounts.makeQrCode();
            qr.otp = qr.code;
            return { code: qr.code, value: `${base}/qr/${qr.code}` };
          }),
          on('GET /rest/api/v1/qr-otp/{code}/state', { who: 'anybody' }, ({ path }) => ({
            state: accounts.qrCode(path.code).state,
          })),
        ]),
    ...everywhere(house, 'user'),
  ];
}
