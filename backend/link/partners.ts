import type { DesktopWindow } from '../../desktop/types';
import type { JsonText } from '../../shared/messages';
import type {
  Channel,
  ChannelListItem,
  ChannelRecord,
  ChatMessage,
  ContactRow,
  Message,
  SignInPayload,
  UserProfile,
} from '../../shared/records';

/** What the link needs of the back end's other managers. */
export interface LinkPartners {
  /** The main window; none while it isn't open. */
  mainWindow(): DesktopWindow | undefined;
  session: Session;
  /** The database of this enterprise: it takes nothing any more once another one is open. */
  storeOf(enterprise: string | number): MessageStore;
  /** The same, with its answers on their way to a page. */
  rowsOf(enterprise: string | number): ConversationRows;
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
  readonly botUrl?: string;
  readonly passportUrl?: string;
  readonly socketServer?: string;
  readonly clientRegistryServer?: string;
  /** Address patterns of the single-sign-on requests. */
  quickAuthFilters?: string[];
  quickAuthFiltersStauts?: QuickAuthStatus;
}
export type QuickAuthStatus = 'success' | 'notFound' | 'fail';

type Id = string | number;

/** Answers the reply's body; fails with the server's `status`, or without one where there is no link. */
export type AskChatServer = (path: string, query: Record<string, unknown>) => Promise<object | undefined>;

export interface ConversationRows {
  findAllChannels(userId: string): Promise<JsonText<ChannelListItem[]> | undefined>;
  findChannels(userId: string, ids: string[]): Promise<JsonText<ChannelListItem[]> | undefined>;
}

/** The database of one user in one enterprise, as far as the chat server changes it. */
export interface MessageStore {
  saveMessage(message: Message): Promise<unknown>;
  receiveMessage(message: Message, userId: string): Promise<unknown>;
  markRead(channelIds: string[]): Promise<unknown>;
  /** Up to this message all that the chat server said is stored. */
  keepPlace(): Promise<string | undefined>;
  savePlace(messageId: string): Promise<unknown>;
  getMsgById(id: string): Promise<Message | null | undefined>;
  bulkSaveMessage(said: ChatMessage[], userId: string): Promise<unknown>;
  saveMissedMessages(said: ChatMessage[], userId: string): Promise<string>;
  saveChannelList(list: string, bots?: string): Promise<number>;
  saveRecentMessages(recent: object, userId: string): Promise<string[]>;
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
