import type {
  Channel,
  ChannelListItem,
  ChannelRecord,
  ChatMessage,
  ContactHit,
  ContactPlace,
  ContactRow,
  ContactsInitResult,
  ContactWithOrg,
  Department,
  DepartmentShort,
  DirectoryStatus,
  Draft,
  GroupAnnouncement,
  LightAppCenterData,
  LightApplicationRow,
  LocalTabMenus,
  MainTabMenus,
  Message,
  MessageKeywordCount,
  MessageMonthGroup,
  MessageSendState,
  MessageStates,
  MultiOrgContactRow,
  OrganizationRow,
  OrgsInitResult,
  SysConfig,
} from '../records';
import type { AnswerOf, DataOf } from './contract';

/** True or absent: only what the directory's rules let the user see. */
type Controlled = { useControl?: boolean };
type Nothing = null | undefined;

/** What a page may ask with "db_query". */
export type DbQueries = {
  // The directory.
  /** Answered only while no newer one has been asked. */
  findContacts: { data: { keyword: string }; answer: ContactHit[] | Nothing };
  findContactsByOrgId: { data: { orgId: string }; answer: ContactWithOrg[] };
  /** Everybody in the departments and below them, each once; all where no limit is given. */
  findAllContactsByOrgIds: { data: { orgIds: string[]; limit?: number }; answer: ContactRow[] };
  findContactsByIds: { data: { uids: string[] }; answer: ContactWithOrg[] };
  getContactById: { data: Controlled & { uid: string }; answer: ContactRow | Nothing };
  getContactByPhone: { data: Controlled & { phone: string }; answer: ContactRow | Nothing };
  getContactByCode: { data: Controlled & { code: string }; answer: ContactRow | Nothing };
  getContactNumByOrgIds: { data: Controlled & { orgIds: string[] }; answer: { total_count: number } };
  findTopContacts: { answer: ContactRow[] };
  findAllContacts: { data: Controlled; answer: ContactPlace[] };
  findDeptsByParentId: { data: { parentId?: string }; answer: DepartmentShort[] };
  findDeptById: { data: Controlled & { id: string }; answer: Department | Nothing };
  findAllDepts: { data: Controlled; answer: OrganizationRow[] };
  findMultiOrgInfoById: { data: Controlled & { id: string }; answer: MultiOrgContactRow[] };
  getSysConfig: { answer: SysConfig };

  // Conversations.
  findAllChannels: { answer: ChannelListItem[] };
  /** Those at the top of the list. */
  findFirstChannels: { answer: ChannelListItem[] };
  /** By the conversation's id. */
  countMembers: { answer: Record<string, number> };
  /** The best hits first; answered only while no newer one has been asked. */
  findGroupChannel: { data: { keyword: string }; answer: { id: string; memberCount: number }[] | Nothing };
  findUtilityChannel: { data: { keyword: string }; answer: ChannelListItem[] };
  /** Saves the conversation and answers it as it is stored now. */
  saveAndLoadChannel: { data: { channel: ChannelRecord }; answer: Channel | Nothing };
  findGroupAnnouncement: { data: { channeId?: string }; answer: GroupAnnouncement | Nothing }; // spelt so by the callers

  // Messages: 1000 at most. `cursor` is the id of the oldest one that the page has: what is asked for lies before it.
  /** The newest, oldest first; 20 where no limit is given. */
  findChannelMsgs: {
    data: { cid: string; limit?: number; type?: string; cursor?: string };
    answer: Message[];
  };
  /** The user's own that may not have been sent, in their order. */
  findMsgsOnTheirWay: { answer: Message[] };
  /** Those that follow a message, oldest first; 20 where no limit is given. */
  findNextChannelMsgs: { data: { cid: string; id: string; limit?: number }; answer: Message[] };
  getMsgById: { data: { id: string }; answer: Message | Nothing };
  /** The newest that was sent, of all conversations; events and recalled ones don't count. */
  getLatestMsg: { answer: Message | Nothing };
  /** By the conversation's id. */
  getLastestMessageOfPerChannel: { answer: Record<string, Message> };
  findChannelMsgCountByKeyword: { data: { keyword: string }; answer: MessageKeywordCount[] };
  findMsgsByChannelAndKeyword: { data: { keyword: string; cid: string; cursor?: string }; answer: Message[] };
  findChannelMsgsWithKeywordAndType: {
    data: { keyword?: string; cid: string; type?: string; cursor?: string; limit: number };
    answer: { msgs: Message[]; keyword?: string };
  };
  findAllChannelMsgsWithKeywordAndType: {
    data: { keyword?: string; type?: string; cursor?: string };
    answer: Message[];
  };
  findMessagesByMonth: { data: { cid: string; type: string; cursor?: string }; answer: MessageMonthGroup[] };
  /** A message and those after it, 20 in all. */
  findContextMsgs: { data: { channelId: string; msgId: string }; answer: Message[] };
  /** The 20 next to a message on one side; "prev" when no direction is given. */
  findMoreContextMsgs: {
    data: { channelId: string; msgId: string; direction?: 'prev' | 'next' };
    answer: Message[];
  };
  /** The same without that limit. */
  findChannelMsgsAfterTargetMsg: { data: { channelId: string; msgId: string }; answer: Message[] };

  // Files beside messages: answered only while the file is there.
  findMsgLocalPath: { data: { id: string }; answer: { msgId: string; localPath: string } | Nothing };
  getFileLocalPath: { data: { fileKey: string }; answer: { fileKey: string; localPath: string } | Nothing };
  /** The cover's file name, or "". */
  getVideoCoverById: { data: { msgId: string }; answer: string };

  // Light apps.
  getAppByKeyword: { data: { keyword: string }; answer: LightApplicationRow[] };
};

/** What a page may do with "db_execute". */
export type DbExecutes = {
  /** Hides the conversation; nothing is deleted. */
  deleteChannel: { data: { cid: string } };
  showChannel: { data: { cid: string } };
  saveChannel: { data: { channel: ChannelRecord } };
  saveChannelMsgDraft: { data: { channelId: string; draft: Draft } };
  deleteChannelMsgDraft: { data: { channelId: string } };

  /** Keeps what the page itself says of a message: that it is being sent, that it failed, where its file lies. */
  saveMessage: { data: { msg: Message } };
  /** Keeps messages as the chat server said them. */
  bulkSaveMessages: { data: { msgs: ChatMessage[] } };
  changeMsgState: { data: { msgId: string; state: MessageSendState } };
  saveMsgProgress: { data: { msgId: string; progress: string | number } };
  updateMessageReadStatusExt: { data: { msgId: string; channelId: string; msgStates?: MessageStates } };
  deleteMessage: { data: { msgId: string } };
  deleteChannelMessages: { data: { channelId: string } };

  saveMsgLocalPath: { data: { msgId: string; localPath: string } };
  saveFileLocalPath: { data: { fileKey: string; localPath: string } };
  saveVideoMsgCoverFileName: { data: { message: Pick<Message, 'id' | 'content'> } };

  increaseContactClickCount: { data: { contactId: string } };

  bulkSaveLightAppCenterData: { data: LightAppCenterData };
  findLightAppCenterData: { answer: LightAppCenterData };
  bulkSaveCommonLightApplications: { data: LightApplicationRow[] };
  saveMainTabMenus: { data: MainTabMenus };
  findMainTabMenus: { answer: LocalTabMenus | Nothing };
};

/** What pages call on the database manager itself; a failure rejects. */
export type DbManagerCalls = {
  findAllChannels: { answer: ChannelListItem[] };
  getChannel: { data: string; answer: Channel | Nothing };
  saveChannel: { data: ChannelRecord };
  /** Hides unless `hide` is false. */
  hideChannel: { data: { id: string; hide?: boolean } };
  /** Deletes the conversation with its lists of people; its messages stay. */
  deleteChannel: { data: string };
  saveGroupAnnouncement: { data: GroupAnnouncement | undefined };
  /** 100 hits unless `limit` says otherwise. */
  findNotGroupChannel: { data: { keyword: string; curUid: string; limit?: number }; answer: { id: string }[] };
  getRootDept: { answer: Department | Nothing };
};

/** One request of "db_query" or "db_execute". */
export type DbRequest<Methods> = {
  [Name in keyof Methods]: { method: Name } & (DataOf<Methods[Name]> extends undefined
    ? { data?: unknown }
    : { data: DataOf<Methods[Name]> });
}[keyof Methods];

/** -1: the method failed; 404: there is none of that name. */
export type DbFailure = { errCode: -1 | 404; error: string };
export type DbQueryReply<Name extends keyof DbQueries> = AnswerOf<DbQueries[Name]> | DbFailure;
export type DbExecuteReply<Name extends keyof DbExecutes> =
  { errCode: 0; data?: AnswerOf<DbExecutes[Name]> } | DbFailure;

/** The encrypted local database of one user in one enterprise. */
export type StoreMessages = {
  tells: {
    /** Answered with "res_contacts_init" unless a sync is under way, whose result comes by itself. */
    checkContactsDbStatus: undefined;
    initContactsDb: undefined;
    /** Answered with "res_orgs_init" unless a sync is under way. */
    checkOrganizationDbStatus: undefined;
    initOrganizationDb: undefined;
  };
  calls: {
    db_query: { data: DbRequest<DbQueries>; answer: DbQueryReply<keyof DbQueries> };
    db_execute: { data: DbRequest<DbExecutes>; answer: DbExecuteReply<keyof DbExecutes> };
    /** Loads the directory anew. */
    contactAllInfoUpdated: { answer: DirectoryStatus };
  } & { [Name in keyof DbManagerCalls as `dbManager.${Name}`]: DbManagerCalls[Name] };
  callsNow: object;
  events: {
    res_contacts_init: ContactsInitResult;
    res_orgs_init: OrgsInitResult;
    sys_config_request_success: SysConfig;
    update_contact_authority_info_success: undefined;
  };
};
