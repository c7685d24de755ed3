import type { Message } from '../../../shared/records';
import { database } from '../../services/database';
import { LiveValue } from '../../services/live';
import { logger } from '../../services/logger';
import { isKnownToServer, isSent, messageManager } from '../../services/messages';

const PAGE = 20;

interface Shown {
  /** The oldest first, as their messages are. */
  pages: readonly (readonly Message[])[];
  /** Of the page before them. */
  state: 'start' | 'success' | 'error';
  /** There is nothing before them. */
  isWhole: boolean;
}

/**
 * A conversation from its newest message back, a page at a time: all of it, or what is of one type or holds a word. For
 * another word there is another history, so that a late answer changes nothing that is shown.
 */
export class MessageHistory {
  readonly shown = new LiveValue<Shown>({ pages: [], state: 'success', isWhole: false });
  /** The oldest message that was read, shown or not. */
  #oldest?: string;
  #oldestAtServer?: string;

  constructor(
    private readonly channel: string,
    private readonly type?: string,
    private readonly keyword = '',
  ) {}

  async loadOlder() {
    const { state, isWhole, pages } = this.shown.get();
    if (state === 'start' || isWhole) return;
    this.shown.set({ pages, isWhole, state: 'start' });
    try {
      const page = await this.#read();
      this.#oldest = page[0]?.id ?? this.#oldest;
      this.#oldestAtServer = page.find(isKnownToServer)?.id ?? this.#oldestAtServer;
      const sent = page.filter(isSent);
      // Another list in any case: its reader looks whether it is enough.
      this.shown.set({
        pages: sent.length ? [sent, ...pages] : pages.slice(),
        state: 'success',
        isWhole: !page.length,
      });
    } catch (error) {
      logger.error('a conversation’s history can’t be read:', error);
      this.shown.set({ pages, isWhole, state: 'error' });
    }
  }

  /** Without a word or a type the server is asked too, which may have more than was ever stored here. */
  async #read() {
    const { channel, type, keyword } = this;
    if (type || keyword) {
      const found = await database.query('findChannelMsgsWithKeywordAndType', {
        cid: channel,
        limit: PAGE,
        type,
        cursor: this.#oldest,
        keyword,
      });
      return found.msgs;
    }
    return messageManager.findPreMsgByChannel(channel, this.#oldestAtServer, this.#oldest, PAGE);
  }
}
