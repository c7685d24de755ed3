/**
 * What pages may ask with "dbQuery" and "dbExecute", and nothing else. The user's id comes from the back end, never
 * from the page.
 */
import { factsOf } from '../../desktop/drives';
import { type AnswerOf, type DataOf, type DbExecutes, type DbQueries, JsonText } from '../../shared/contract';
import type { TextStore } from './operations';

/** Compiles only if every method that is declared for pages has an entry with the same types. */
type Requests<Methods> = {
  [Name in keyof Methods]: (
    store: TextStore,
    data: DataOf<Methods[Name]>,
    userId: string,
  ) => Promise<JsonText<AnswerOf<Methods[Name]>> | undefined>;
};

/**
 * Whether a stored file is still at its path. Asked here, since a network drive that doesn't answer would hold up the
 * database's thread.
 */
const hasFile = async (row?: JsonText<{ localPath: string } | null | undefined>) =>
  Boolean(await factsOf(row?.toJSON()?.localPath ?? ''));

export const queries: Requests<DbQueries> = {
  findContacts: (store, { keyword }, userId) => store.findContacts(keyword, userId),
  findContactsByOrgId: (store, { orgId }) => store.findContactsByOrgId(orgId),
  findAllContactsByOrgIds: (store, { orgIds, limit }) => store.findAllContactsByOrgIds(orgIds, limit),
  findContactsByIds: (store, { uids }) => store.findContactsByIds(uids),
  getContactById: (store, { uid, useControl }) => store.getContactById(uid, useControl),
  getContactByPhone: (store, { phone, useControl }) => store.getContactByPhone(phone, useControl),
  getContactByCode: (store, { code, useControl }) => store.getContactByCode(code, useControl),
  getContactNumByOrgIds: (store, { orgIds, useControl }) => store.getContactNumByOrgIds(orgIds, useControl),
  findTopContacts: store => store.findTopContacts(),
  findAllContacts: (store, { useControl }) => store.findAllContacts(useControl),
  findDeptsByParentId: (store, { parentId }) => store.findDeptsByParentId(parentId),
  findDeptById: (store, { id, useControl }) => store.findDeptById(id, useControl),
  findAllDepts: (store, { useControl }) => store.findAllDepts(useControl),
  findMultiOrgInfoById: (store, { id, useControl }) => store.findMultiOrgInfoById(id, useControl),
  getSysConfig: store => store.getSysConfig(),

  findAllChannels: (store, _, userId) => store.findAllChannels(userId),
  findFirstChannels: (store, _, userId) => store.findFirstChannels(userId),
  findChannels: (store, { ids }, userId) => store.findChannels(userId, ids),
  countMembers: store => store.countMembers(),
  findGroupChannel: (store, { keyword }) => store.findGroupChannel(keyword),
  findUtilityChannel: (store, { keyword }, userId) => store.findUtilityChannel(keyword, userId),
  findGroupAnnouncement: (store, { channelId }) => store.findGroupAnnouncement(channelId),
  saveAndLoadChannel: (store, { channel }, userId) => store.saveAndLoadChannel(userId, channel),

  findMsgLocalPath: async (store, { id }) => {
    const found = await store.findMsgLocalPath(id);
    return (await hasFile(found)) ? found : new JsonText('null');
  },
  getFileLocalPath: async (store, { fileKey }) => {
    const found = await store.getFileLocalPath(fileKey);
    if (await hasFile(found)) return found;
    await store.deleteFileLocalPath(fileKey);
    return undefined;
  },
  getVideoCoverById: (store, { msgId }) => store.getVideoCoverById(msgId),

  findChannelMsgs: (store, { cid, limit, type, cursor }) => store.findChannelMsgs(cid, limit, type, cursor),
  findMsgsOnTheirWay: store => store.findMsgsOnTheirWay(),
  findNextChannelMsgs: (store, { cid, id, limit }) => store.findNextChannelMsgs(cid, id, limit),
  countMsgsFrom: (store, { cid, id }, userId) => store.countMsgsFrom(userId, cid, id),
  getMsgById: (store, { id }) => store.getMsgById(id),
  getLatestMsg: store => store.getLatestMsg(),
  getLatestChannelMessages: store => store.getLatestChannelMessages(),
  findChannelMsgCountByKeyword: (store, { keyword }) => store.findChannelMsgCountByKeyword(keyword),
  findMsgsByChannelAndKeyword: (store, { keyword, cid, cursor }) =>
    store.findMsgsByChannelAndKeyword(keyword, cid, cursor),
  findChannelMsgsWithKeywordAndType: (store, { keyword, cid, type, cursor, limit }) =>
    store.findChannelMsgsWithKeywordAndType(keyword, cid, type, cursor, limit),
  findAllChannelMsgsWithKeywordAndType: (store, { keyword, type, cursor }) =>
    store.findAllChannelMsgsWithKeywordAndType(keyword, type, cursor),
  findMessagesByMonth: (store, { cid, type, cursor }) => store.findMessagesByMonth(cid, type, cursor),
  findContextMsgs: (store, { channelId, msgId }) => store.findContextMsgs(channelId, msgId),
  findMoreContextMsgs: (store, { channelId, msgId, direction }) =>
    store.findMoreContextMsgs(channelId, msgId, direction),
  findChannelMsgsAfterTargetMsg: (store, { channelId, msgId }) => store.findChannelMsgsAfterTargetMsg(channelId, msgId),

  getAppByKeyword: (store, { keyword }) => store.getAppByKeyword(keyword),
};

/** Searches that run while the user types. They aren't answered if a newer one of the same kind has come. */
export const newestOnly = new Set<keyof DbQueries>(['findContacts', 'findGroupChannel']);

export const executes: Requests<DbExecutes> = {
  deleteChannel: (store, { cid }) => store.hideChannel(cid, true),
  showChannel: (store, { cid }) => store.hideChannel(cid, false),
  saveChannel: (store, { channel }) => store.saveChannel(channel),

  saveChannelMsgDraft: (store, { channelId, draft }) => store.saveChannelMsgDraft(channelId, draft),
  deleteChannelMsgDraft: (store, { channelId }) => store.deleteChannelMsgDraft(channelId),

  saveMessage: (store, { msg }) => store.saveMessage(msg),
  saveMessages: (store, { msgs }, userId) => store.saveMessages(msgs, userId),
  changeMsgState: (store, { msgId, state }) => store.changeMsgState(msgId, state),
  saveMsgProgress: (store, { msgId, progress }) => store.saveMsgProgress(msgId, progress),
  saveMessageStates: (store, { msgId, channelId, msgStates }) => store.saveMessageStates(msgId, channelId, msgStates),
  deleteMessage: (store, { msgId }) => store.deleteMessage(msgId),
  deleteChannelMessages: (store, { channelId }) => store.deleteChannelMessages(channelId),

  saveMsgLocalPath: (store, { msgId, localPath }) => store.saveMsgLocalPath(msgId, localPath),
  saveFileLocalPath: (store, { fileKey, localPath }) => store.saveFileLocalPath(fileKey, localPath),
  saveVideoMsgCoverFileName: (store, { message }) => store.saveVideoMsgCoverFileName(message),

  increaseContactClickCount: (store, { contactId }) => store.increaseContactClickCount(contactId),

  saveLightAppCenterData: (store, data) => store.saveLightAppCenterData(data),
  findLightAppCenterData: store => store.findLightAppCenterData(),
  saveCommonLightApplications: (store, apps) => store.saveCommonLightApplications(apps),
  saveMainTabMenus: (store, menus) => store.saveMainTabMenus(menus),
  findMainTabMenus: store => store.findMainTabMenus(),
};
