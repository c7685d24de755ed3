/** One of the platform's servers for an enterprise; `base_url` has no slash at its end. */
export interface ServiceCluster {
  service_name: string;
  base_url: string;
}

export interface Enterprise {
  id: string | number;
  name: string;
  clusters?: ServiceCluster[];
  /** Marks the one that the user was in last, where the passport knows it. */
  isCurrentEnterprise?: boolean;
}

/** The passport's record of the signed-in user, kept whole. */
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

/** The passport's answer as screens can rely on it: the user has all enterprises, and each has a name. */
export function toProfile(said: UserProfile): UserProfile {
  const { enterprise, enterprises } = said;
  const name = (one: Enterprise) => ({ ...one, name: one.name || String(one.id) });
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

/** Each server's place in the route, by the name of its service. */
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
  /** With its "Bearer " prefix. */
  access_token: string;
  refresh_token: string;
  /** Milliseconds since the epoch, by this machine's clock. */
  creationDate: number;
  /** As the passport gave it: milliseconds. */
  expiresIn: number;
}

/** What a page hands to the back end after a login and at a change of enterprise. */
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
