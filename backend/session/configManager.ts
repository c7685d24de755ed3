import type { AppConfigReply, OAuthReply } from '../../shared/contract';
import type { DeploymentSettings, Enterprise, SignInPayload, UserProfile } from '../../shared/records';

/** What a page hands over at sign-in; the profile may be JSON text. */
type SessionPayload = Omit<SignInPayload, 'userProfile'> & { userProfile: UserProfile | string };

/** The deployment's settings, and the signed-in session for everything that talks to a server. */
export class ConfigManager {
  readonly mainServer: string;
  currentEnterprise: string | number = '';
  #token?: string;
  #waiting: (() => void)[] = [];
  refresh_token?: string;
  tokenCreationDate?: number;
  tokenExpiresIn?: number;
  did?: string;
  profile?: UserProfile;
  enterprises?: Enterprise[];
  /** Address patterns of the requests for single sign-on, and the outcome of fetching them. */
  quickAuthFilters?: string[];
  quickAuthStatus?: 'success' | 'notFound' | 'fail';
  chatUrl?: string;
  cloudDriveUrl?: string;
  botUrl?: string;
  passportUrl?: string;
  /** The addresses of all the platform's servers in this enterprise. */
  serverUrls: string[] = [];
  /** Address of the chat link. */
  socketServer?: string;
  /** The server at which this client registers before it opens the link. */
  clientRegistryServer?: string;

  constructor(readonly config: DeploymentSettings) {
    this.mainServer = config.server;
  }

  get token() {
    return this.#token;
  }
  set token(token) {
    this.#token = token;
    for (const go of this.#waiting.splice(0)) go();
  }
  /** Resolves when the token was replaced or removed. */
  tokenChanged = () => new Promise<void>(resolve => this.#waiting.push(resolve));

  /** Takes over the session after sign-in or a change of enterprise. */
  init(payload: SessionPayload) {
    const profile: UserProfile =
      typeof payload.userProfile === 'string' ? JSON.parse(payload.userProfile) : payload.userProfile;
    this.token = payload.access_token;
    this.refresh_token = payload.refresh_token;
    this.tokenCreationDate = payload.tokenCreationDate;
    this.tokenExpiresIn = payload.tokenExpiresIn;
    this.did = payload.did;
    this.profile = profile;
    this.enterprises = profile.enterprises;
    this.currentEnterprise = payload.currentEnterprise || (profile.enterprise?.id ?? '');
    this.quickAuthFilters = this.quickAuthStatus = undefined;

    const { chat, passport, clientRegistry, cloudDrive, bot } = payload.route;
    this.serverUrls = Object.values(payload.route).flatMap(server => server?.base_url ?? []);
    this.cloudDriveUrl = cloudDrive?.base_url;
    this.botUrl = bot?.base_url;
    if (!chat) return;
    this.chatUrl = chat.base_url;
    this.passportUrl = passport.base_url;
    this.socketServer = `${new URL(chat.base_url).origin}/api/v1`;
    this.clientRegistryServer = `${clientRegistry?.base_url}/client`;
  }

  clearToken() {
    this.token = this.refresh_token = this.tokenCreationDate = this.tokenExpiresIn = undefined;
  }

  oauth = (): OAuthReply => ({
    access_token: this.token,
    refresh_token: this.refresh_token,
    creationDate: this.tokenCreationDate,
    expiresIn: this.tokenExpiresIn,
    profile: this.profile,
  });

  pageConfig = (): AppConfigReply => ({
    serverPath: this.mainServer && (this.mainServer.includes('://') ? this.mainServer : `https://${this.mainServer}`),
    token: this.token,
    profile: this.profile,
    enterprises: this.enterprises,
    currentEnterprise: this.currentEnterprise,
    quickAuthStatus: this.quickAuthStatus,
  });
}
