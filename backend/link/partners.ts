import type { DesktopWindow } from '../../desktop/types';
import type { Channel, ChannelRecord, ContactRow, Message, SignInPayload, UserProfile } from '../../shared/records';

/** What the link needs of the back end's other managers. */
export interface LinkPartners {
  /** The main window; none while it isn't open. */
  mainWindow(): DesktopWindow | undefined;
  session: Session;
  /** The database of this enterprise: it takes nothing any more once another one is open. */
  storeOf(enterprise: string | number): MessageStore;
  transfers: {
    /** The network is back. */
    goOn(): void;
  };
  mainLoggerManager: {
    /** Pings the address's host and reports the outcome to the window; never fails. */
    pingNet(url: string, window: DesktopWindow | undefined, tag: string): void;
  };
  networkCheckUtil: {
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
  readonly passportUrl?: string;
  readonly socketServer?: string;
  readonly clientRegistryServer?: string;
  /** Address patterns of the single-sign-on requests. */
  quickAuthFilters?: string[];
  quickAuthFiltersStauts?: QuickAuthStatus;
}
export type QuickAuthStatus = 'success' | 'notFound' | 'fail';

type Id = string | number;

/** The database of one user in one enterprise, as far as pushes change it. */
export interface MessageStore {
  saveMessage(message: Message): Promise<unknown>;
  saveMsgLocalPath(msgId: string, localPath: string): Promise<unknown>;
  recallMessage(msgId: string, fromUserId?: Id, fromUsername?: string): Promise<unknown>;
  findContactsByIds(ids: string[]): Promise<ContactRow[]>;
  getContactById(id: string, useControl?: boolean): Promise<ContactRow | null | undefined>;
  getChannel(userId: string, id: string): Promise<Channel | null | undefined>;
  saveChannel(channel: ChannelRecord): Promise<unknown>;
  deleteChannel(id: string): Promise<unknown>;
  changeChannelSlientStatus(id: string, isSilent: boolean): Promise<unknown>;
  changeChannelGroupName(id: string, name: string): Promise<unknown>;
  changeChannelOwner(id: string, owner: string): Promise<unknown>;
  changeChannelAdminInviteOnly(id: string, isOn: boolean): Promise<unknown>;
  addChannelAdmins(id: string, users: string[]): Promise<unknown>;
  deleteChannelAdmins(id: string, users: string[]): Promise<unknown>;
}
