import type { Message, MessageSendState, MessageStates } from '../../../shared/records';
import { database } from '../database';
import { here } from '../here';
import { logger } from '../logger';
import { SocketRequestApi } from './requests';

/** Id of the oldest message that the caller has: the answer has the ones before it. */
type Cursor = string | undefined;

/** The messages in the local database. Calls that fail reject. */
export const messageManager = {
  getSysConfig: () => database.query('getSysConfig'),

  /** The conversations as the chat server has them now, with their newest messages and unread counts. */
  async getAllChannelUnreadMsgs() {
    const channels = await here.call('getAllChannelUnreadMsgs');
    if (!channels) throw new Error('no conversations are open');
    return channels;
  },
  /** Resolves once everything that was missed is stored: with the conversations that have got messages. */
  saveOfflineMsgs: async () => (await here.call('saveOfflineMsgs')) ?? [],

  /** The newest messages before `cursor`, oldest first. */
  findChannelMsgs: (cid: string, limit = 20, type?: string, cursor?: Cursor) =>
    database.query('findChannelMsgs', { cid, limit, type, cursor }),
  /** Those that follow a message, oldest first. */
  findNextChannelMsgs: (cid: string, id: string, limit = 20) =>
    database.query('findNextChannelMsgs', { cid, id, limit }),
  /** The user's own, of all conversations, that were shown and never confirmed. */
  findMsgsOnTheirWay: () => database.query('findMsgsOnTheirWay'),
  /** Asks the server first, since it may know older ones than are stored; without it there are those that are. */
  async findPreMsgByChannel(cid: string, before?: string, cursor?: Cursor, limit = 20) {
    try {
      const msgs = await SocketRequestApi.wsQueryEarlierMessages(cid, before, limit);
      if (msgs.length) await database.execute('bulkSaveMessages', { msgs });
    } catch (error) {
      logger.error('findPreMsgByChannel', error);
    }
    return messageManager.findChannelMsgs(cid, limit, undefined, cursor);
  },
  getLocalMsg: (id: string) => database.query('getMsgById', { id }),
  getLastestMsg: () => database.query('getLatestMsg'),
  /** By the conversation's id. */
  getLastestMessageOfPerChannel: () => database.query('getLastestMessageOfPerChannel'),
  /** A message and those after it: the first 20, or all. */
  findContextMsgs: (channelId: string, msgId: string) => database.query('findContextMsgs', { channelId, msgId }),
  findChannelMsgsAfterTargetMsg: (channelId: string, msgId: string) =>
    database.query('findChannelMsgsAfterTargetMsg', { channelId, msgId }),
  /** The 20 next to a message on one side. */
  findMoreContextMsgs: (channelId: string, msgId: string, direction: 'prev' | 'next' = 'prev') =>
    database.query('findMoreContextMsgs', { channelId, msgId, direction }),
  /** Stored, or else from the server. */
  getMsg: async (id: string) => (await messageManager.getLocalMsg(id)) ?? SocketRequestApi.wsGetMessage(id),
  findComments: SocketRequestApi.wsGetMessageComments,

  // Histories and searches.
  findMessagesByMonth: (cid: string, type: string, cursor?: Cursor) =>
    database.query('findMessagesByMonth', { cid, type, cursor }),
  findChannelMsgCountByKeyword: (keyword: string) => database.query('findChannelMsgCountByKeyword', { keyword }),
  findMsgsByChannelAndKeyword: (keyword: string, cid: string, cursor?: Cursor) =>
    database.query('findMsgsByChannelAndKeyword', { keyword, cid, cursor }),
  findChannelMsgsWithKeywordAndType: (cid: string, limit = 20, type?: string, cursor?: Cursor, keyword?: string) =>
    database.query('findChannelMsgsWithKeywordAndType', { cid, limit, type, cursor, keyword }),
  findAllChannelMsgsWithKeywordAndType: (keyword?: string, type?: string, cursor?: Cursor) =>
    database.query('findAllChannelMsgsWithKeywordAndType', { keyword, type, cursor }),

  // What this client knows of a message.
  saveMsg: (msg: Message) => database.execute('saveMessage', { msg }),
  changeMsgState: (msgId: string, state: MessageSendState) => database.execute('changeMsgState', { msgId, state }),
  updateMessageReadStatusExt: (msgId: string, channelId: string, msgStates: MessageStates) =>
    database.execute('updateMessageReadStatusExt', { msgId, channelId, msgStates }),
  delMsg: (msgId: string) => database.execute('deleteMessage', { msgId }),
  delChannelMsgs: (channelId: string) => database.execute('deleteChannelMessages', { channelId }),

  // Where a message's file lies on this machine.
  getMsgLocalPathg: (id: string) => database.query('findMsgLocalPath', { id }),
  saveMsgLocalPath: (msgId: string, localPath: string) => database.execute('saveMsgLocalPath', { msgId, localPath }),
};
