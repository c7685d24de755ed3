import type { DesktopWindow } from '../../desktop/types';
import type { SignInPayload, UserProfile } from '../../shared/records';
import type { Store } from '../store';

/** What the link needs of the back end's other managers. */
export interface LinkPartners {
  /** The main window; none while it isn't open. */
  mainWindow(): DesktopWindow | undefined;
  session: Session;
  /** The database of this enterprise. Once the user has entered another one, its operations fail. */
  storeOf(enterprise: string | number): Store;
  transfers: {
    /** Called when the network is back. */
    goOn(): void;
  };
  pingLog: {
    /** Pings the address's host and reports the outcome to the window; never fails. */
    pingNet(url: string, window: DesktopWindow | undefined, tag: string): void;
  };
  networkCheck: {
    /** Never rejects. */
    isNetworkAvailable(passportUrl?: string): Promise<boolean>;
  };
}

/** The signed-in session. */
export interface Session {
  init(payload: SignInPayload): void;
  readonly token?: string;
  readonly did?: string;
  readonly profile?: UserProfile;
  readonly currentEnterprise: string | number;
  readonly chatUrl?: string;
  readonly cloudDriveUrl?: string;
  readonly botUrl?: string;
  readonly passportUrl?: string;
  readonly socketServer?: string;
  readonly clientRegistryServer?: string;
  /** Address patterns of the single-sign-on requests. */
  quickAuthFilters?: string[];
  quickAuthStatus?: QuickAuthStatus;
}
export type QuickAuthStatus = 'success' | 'notFound' | 'fail';

/** Answers the reply's body; fails with the server's `status`, or without one where there is no link. */
export type AskChatServer = (path: string, query: Record<string, unknown>) => Promise<object | undefined>;
