import {
  address,
  after,
  amount,
  flag,
  id,
  type Kind,
  list,
  maybe,
  openRecord,
  or,
  orNone,
  type Read,
  record,
  token,
  words,
} from './fields';

/** As the server writes it, a number or a text: it gets it back so. */
const ownId: Kind<string | number> = said => (id(said) ? (said as string | number) : undefined);
const text = maybe(words);

/** One of the platform's servers for an enterprise. `base_url` doesn't end with a slash. */
const serviceCluster = openRecord({ service_name: words, base_url: address });
export type ServiceCluster = Read<typeof serviceCluster>;

const enterprise = after(
  openRecord({
    id: ownId,
    name: text,
    clusters: maybe(list(serviceCluster)),
    /** Marks the enterprise that the user was in last, if the passport knows it. */
    isCurrentEnterprise: maybe(flag),
  }),
  said => ({ ...said, name: said.name || String(said.id) }),
);
export type Enterprise = Read<typeof enterprise>;

/** The passport's record of the signed-in user, with all its fields. */
export const userProfile = after(
  openRecord({
    id: ownId,
    code: text,
    first_name: text,
    last_name: text,
    i18n_first_name: text,
    i18n_middle_name: text,
    i18n_last_name: text,
    phone: text,
    mail: text,
    enterprise: maybe(enterprise),
    enterprises: orNone(list(enterprise), []),
  }),
  said => ({ ...said, enterprises: said.enterprises.length ? said.enterprises : [said.enterprise ?? []].flat() }),
);
export type UserProfile = Omit<Read<typeof userProfile>, 'enterprises'> & { enterprises?: Enterprise[] };

/** The base addresses of one enterprise's servers. */
export interface Route {
  passport: { base_url: string };
  chat?: ServiceCluster;
  clientRegistry?: ServiceCluster;
  cloudDrive?: ServiceCluster;
  bot?: ServiceCluster;
  tilo?: ServiceCluster;
  storage?: ServiceCluster;
  distribution?: ServiceCluster;
}

/** The field of `Route` for each server, by the name of its service. */
export const routeKeys: Readonly<Record<string, keyof Route>> = {
  'com.norvale.ravo.chat': 'chat',
  'com.norvale.ravo.client-registry': 'clientRegistry',
  'com.norvale.ravo.cloud-drive': 'cloudDrive',
  'com.norvale.ravo.bot': 'bot',
  'com.norvale.tilo': 'tilo',
  'com.norvale.ravo.storage.legacy': 'storage',
  'com.norvale.ravo.distribution': 'distribution',
};

export interface OAuthToken {
  /** Includes the prefix "Bearer ". */
  access_token: string;
  refresh_token: string;
  /** Milliseconds since the epoch, by this machine's clock. */
  creationDate: number;
  /** In milliseconds, as the passport gives it. */
  expiresIn: number;
}

/** What a passport answers to a sign-in or a renewal. */
export const tokenReply = record({
  access_token: token,
  refresh_token: maybe(token),
  /** Milliseconds. */
  expires_in: or(amount, 0),
  /** Where the user's tokens are renewed from now on. */
  passport_url: maybe(address),
});

/** The token in a passport's answer; nothing where there is none. A renewal may leave the `old` refresh token valid. */
export function toToken(said: unknown, old?: OAuthToken): OAuthToken | undefined {
  const reply = tokenReply(said);
  return (
    reply && {
      access_token: `Bearer ${reply.access_token}`,
      refresh_token: reply.refresh_token ?? old?.refresh_token ?? '',
      creationDate: Date.now(),
      expiresIn: reply.expires_in,
    }
  );
}

/** What signs a user in again at the next start. */
export interface AutoLoginInfo {
  authInfo: OAuthToken;
  profile: UserProfile;
}
/** The name under which it lies among the encrypted settings. */
export const AUTO_LOGIN_INFO = 'automatic_login_token_info_key';

/** What a page gives to the back end after sign-in and at a change of enterprise. */
export interface SignInPayload {
  userProfile: UserProfile;
  access_token: string;
  refresh_token: string;
  tokenCreationDate: number;
  tokenExpiresIn: number;
  did: string;
  currentEnterprise: string | number;
  route: Route;
}
