/** One of the platform's servers for an enterprise. `base_url` doesn't end with a slash. */
export interface ServiceCluster {
  service_name: string;
  base_url: string;
}

export interface Enterprise {
  id: string | number;
  name: string;
  clusters?: ServiceCluster[];
  /** Marks the enterprise that the user was in last, if the passport knows it. */
  isCurrentEnterprise?: boolean;
}

/** The passport's record of the signed-in user, with all its fields. */
export interface UserProfile {
  id: number;
  code?: string;
  first_name?: string;
  last_name?: string;
  i18n_first_name?: string;
  i18n_middle_name?: string;
  i18n_last_name?: string;
  phone?: string;
  mail?: string;
  enterprise?: Enterprise;
  enterprises?: Enterprise[];
}

/** The passport's record with what the screens rely on: a list of the user's enterprises, each with a name. */
export function toProfile(said: UserProfile): UserProfile {
  const { enterprise, enterprises } = said;
  const name = (one: Enterprise) => ({ ...one, name: String(one.name || one.id) });
  return {
    ...said,
    ...(enterprise && { enterprise: name(enterprise) }),
    enterprises: (enterprises?.length ? enterprises : [enterprise]).flatMap(one => (one?.id ? name(one) : [])),
  };
}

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
export interface TokenReply {
  access_token?: string;
  refresh_token?: string;
  /** Milliseconds; some passports write them as a text. */
  expires_in?: number | string;
}

/** The token in a passport's answer; nothing where there is none. A renewal may leave the `old` refresh token valid. */
export const toToken = (reply?: TokenReply, old?: OAuthToken): OAuthToken | undefined =>
  reply?.access_token
    ? {
        access_token: `Bearer ${reply.access_token}`,
        refresh_token: reply.refresh_token ?? old?.refresh_token ?? '',
        creationDate: Date.now(),
        expiresIn: Number(reply.expires_in ?? 0),
      }
    : undefined;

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
