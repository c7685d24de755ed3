import type { Enterprise, OAuthToken, SignInPayload, UserProfile } from '../records';

/** The session that the back end holds for every window; fields are absent before a sign-in. */
export interface OAuthReply {
  access_token?: string;
  refresh_token?: string;
  creationDate?: number;
  expiresIn?: number;
  profile?: UserProfile;
}
export interface AppConfigReply {
  /** Base address of the main server. */
  serverPath: string;
  token?: string;
  profile?: UserProfile;
  enterprises?: Enterprise[];
  quickAuthFiltersStauts?: string;
}

/** The session of the signed-in user. */
export type SignInMessages = {
  tells: {
    /** Taken from the signed-in main window alone. */
    tokenRefreshed: OAuthToken;
    /** The passport renews the token no more. */
    refreshTokenFailed: undefined;
  };
  calls: {
    oauth: { answer: OAuthReply };
    config: { answer: AppConfigReply };
    /** Answers only a refusal; otherwise "initIndexPageData" comes. */
    'signed-in': { data: SignInPayload; answer: { error: 'invalidRoute' } };
    'change-enterprise': { data: SignInPayload; answer: { defaultSavePath: string } };
    /** "all" answers nothing: "clean-all-cache-callback" goes to the main window. */
    'clean-cache': { data: { type: 'all' | 'web' }; answer: { type: 'web' } };
  };
  callsNow: object;
  events: {
    /** After sign-in: the page starts again as a signed-in window. */
    initIndexPageData: undefined;
    'update-token-for-reuse-window': Pick<OAuthToken, 'access_token' | 'refresh_token'>;
    'clean-all-cache-callback': { type: 'all' };
  };
};
