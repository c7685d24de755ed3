import type { Message } from '../../../shared/records';
import { database } from '../database';
import { here } from '../here';
import { logger } from '../logger';
import { SocketRequestApi } from './requests';

/** The stored messages, and what the server knows beyond them. Calls that fail reject. */
export const messageManager = {
  /** The conversations as the chat server has them now, with their newest messages and unread counts. */
  async getAllChannelUnreadMsgs() {
    const channels = await here.call('getAllChannelUnreadMsgs');
    if (!channels) throw new Error('no conversations are open');
    return channels;
  },
  /** Resolves once everything that was missed is stored: with the conversations that have got messages. */
  saveOfflineMsgs: async () => (await here.call('saveOfflineMsgs')) ?? [],

  /**
   * The messages before `cursor`, the oldest one that is held. Asks the server first, since it may know older ones than
   * are stored; without it there are those that are. What a full disk has no room for is answered all the same.
   */
  async findPreMsgByChannel(cid: string, before?: string, cursor?: string, limit = 20): Promise<Message[]> {
    let unsaved: Message[] = [];
    try {
      unsaved = await SocketRequestApi.wsQueryEarlierMessages(cid, before, limit);
      if (unsaved.length) await database.execute('bulkSaveMessages', { msgs: unsaved });
      unsaved = [];
    } catch (error) {
      logger.error('findPreMsgByChannel', error);
    }
    const stored = await database.query('findChannelMsgs', { cid, limit, cursor });
    if (!unsaved.length) return stored;
    const known = new Set(stored.map(({ id }) => id));
    return [...stored, ...unsaved.filter(({ id }) => !known.has(id))]
      .sort((a, b) => a.creationDate - b.creationDate)
      .slice(-limit);
  },
  getLocalMsg: (id: string) => database.query('getMsgById', { id }),
  getLastestMsg: () => database.query('getLatestMsg'),
  /** Stored, or else from the server. */
  getMsg: async (id: string) => (await messageManager.getLocalMsg(id)) ?? SocketRequestApi.wsGetMessage(id),
  findComments: SocketRequestApi.wsGetMessageComments,

  saveMsg: (msg: Message) => database.execute('saveMessage', { msg }),
  delMsg: (msgId: string) => database.execute('deleteMessage', { msgId }),
  delChannelMsgs: (channelId: string) => database.execute('deleteChannelMessages', { channelId }),
  /** Where its file lies on this machine. */
  getMsgLocalPathg: (id: string) => database.query('findMsgLocalPath', { id }),
};
