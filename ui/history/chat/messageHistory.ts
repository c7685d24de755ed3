import type { Message } from '../../../shared/records';
import { database } from '../../services/database';
import { LiveValue } from '../../services/live';
import { logger } from '../../services/logger';
import { isKnownToServer, isSent, messageManager } from '../../services/messages';

interface Shown {
  /** Pages of messages, the oldest first. */
  pages: readonly (readonly Message[])[];
  /** The state of loading the page before these. */
  state: 'start' | 'success' | 'error';
  /** Whether there are no older messages. */
  isWhole: boolean;
}

/**
 * Loads a conversation backwards from its newest message, one page at a time: all messages, or those of a type or with
 * a keyword. Each search has an object of its own, so that a late answer doesn't change the list of another one.
 */
export class MessageHistory {
  readonly shown = new LiveValue<Shown>({ pages: [], state: 'success', isWhole: false });
  /** The id of the oldest message that was loaded, even if it isn't shown. */
  #oldest?: string;
  #oldestAtServer?: string;

  constructor(
    private readonly channel: string,
    private readonly type?: string,
    private readonly keyword = '',
    private readonly atOnce = 20,
  ) {}

  async loadOlder() {
    const { state, isWhole, pages } = this.shown.get();
    if (state === 'start' || isWhole) return;
    this.shown.set({ pages, isWhole, state: 'start' });
    try {
      const isFirst = !this.#oldest;
      const first = isFirst && !this.type && !this.keyword ? await this.#showStored() : undefined;
      const { msgs, isWhole } = await this.#read();
      if (!msgs.length && !isWhole) throw new Error('nobody knows what was written before');
      this.#oldest = msgs[0]?.id ?? this.#oldest;
      this.#oldestAtServer = msgs.find(isKnownToServer)?.id ?? this.#oldestAtServer;
      const sent = msgs.filter(isSent);
      // A page that is shown goes on beginning with the same message, so that its reader stays where they are.
      const shownFrom = Math.max(
        0,
        sent.findIndex(({ id }) => id === first),
      );
      const found = [sent.slice(0, shownFrom), sent.slice(shownFrom)].filter(page => page.length);
      // Always a new list, so that the component checks whether it has to load more.
      this.shown.set({ pages: [...found, ...(isFirst ? [] : pages)], state: 'success', isWhole });
    } catch (error) {
      logger.error('a conversation’s history can’t be read:', error);
      this.shown.set({ ...this.shown.get(), state: 'error' });
    }
  }

  /**
   * Shows the newest messages that are here, until the server has answered: then its page takes their place. Answers the
   * id of the first.
   */
  async #showStored() {
    const stored = await database.query('findChannelMsgs', { cid: this.channel, limit: this.atOnce });
    const sent = stored.filter(isSent);
    if (sent.length) this.shown.set({ ...this.shown.get(), pages: [sent] });
    return sent[0]?.id;
  }

  /**
   * Loads the next page. Without a keyword or type the server is asked, too, because it may have messages that were
   * never stored here.
   */
  async #read() {
    const { channel, type, keyword, atOnce } = this;
    if (type || keyword) {
      const found = await database.query('findChannelMsgsWithKeywordAndType', {
        cid: channel,
        limit: atOnce,
        type,
        cursor: this.#oldest,
        keyword,
      });
      return { msgs: found.msgs, isWhole: !found.msgs.length };
    }
    return messageManager.findEarlierMsgs(channel, this.#oldestAtServer, this.#oldest, atOnce);
  }
}
