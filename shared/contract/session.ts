import type { Enterprise, OAuthToken, SignInPayload, UserProfile } from '../records';

/** The session that the back end keeps for all windows. The fields are missing before somebody signs in. */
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
  /** The one that the user is in. */
  currentEnterprise?: Enterprise['id'];
  quickAuthStatus?: string;
}

/** The session of the signed-in user. */
export type SignInContract = {
  tells: {
    /** Accepted only from the signed-in main window. */
    tokenRefreshed: OAuthToken;
    /** The passport no longer renews the token. */
    refreshTokenFailed: undefined;
  };
  calls: {
    oauth: { answer: OAuthReply };
    config: { answer: AppConfigReply };
    /** Answers only if the sign-in is refused. Otherwise the page gets "startPage". */
    signedIn: { data: SignInPayload; answer: { error: 'invalidRoute' } };
    changeEnterprise: { data: SignInPayload; answer: { defaultSavePath: string } };
    /** For "all" there is no answer: the main window gets "cacheCleaned". */
    cleanCache: { data: { type: 'all' | 'web' }; answer: { type: 'web' } };
  };
  callsNow: object;
  events: {
    /** Sent after sign-in: the page now starts as that of a signed-in window. */
    startPage: undefined;
    tokenChanged: Pick<OAuthToken, 'access_token' | 'refresh_token'>;
    cacheCleaned: { type: 'all' };
  };
};
