import { desktop } from '../../../desktop/page';
import { forgetOldest } from '../../../shared/forgetOldest';
import type { Message, SocketStatus } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { forEnterprise, whileHere } from '../../services/here';
import {
  ChatRefusal,
  messageManager,
  type OutgoingMessage,
  onPushes,
  type Push,
  SocketRequestApi,
} from '../../services/messages';
import { findLate } from '../../services/once';
import { getUid } from '../../services/session';
import { pause } from '../../services/utils/waiting';
import type { Work } from '..';
import { compareByCreationDate, toTimestampMs } from '../helpers';

/** A message that isn't sent after this time has failed. */
const LIMIT_MS = 60_000;
const BETWEEN_ATTEMPTS_MS = 1000;
/**
 * Messages of a conversation are sent one after the other. When the server has one and doesn't answer, the next waits
 * no longer than this.
 */
const LONGEST_TURN_MS = 10_000;

/** The message as the server gets it: without the fields that only concern this machine. */
function bodyOf({ type, channelType, uploadId, content }: Message) {
  const { local: _, localPath: __, ...said } = content;
  return { ...said, type, channelType, uploadId } as OutgoingMessage;
}

/** Resolves when the link to the chat server is there, or when it is gone. */
const linkChange =
  (isThere: boolean, { signal }: AbortController): Work =>
  (dispatch, getState) =>
    new Promise(resolve => {
      const isSo = (status?: SocketStatus) => (status === 'connected') === isThere;
      if (isSo(getState().link.socketStatus)) return resolve();
      const end = desktop.on('linkChanged', ({ status }) => isSo(status) && resolve());
      signal.addEventListener('abort', end);
      // The link may be there already: the page only hears of changes since it was loaded.
      if (isThere)
        void desktop.call('linkState').then(link => {
          if (!link || !isSo(link.status)) return;
          dispatch({ type: 'CHANGE_LINK', socketStatus: link.status, socketError: link.socketError });
          resolve();
        });
    });

/** For each message that is being sent, by its id: takes the server's copy when that comes by a push. */
const waiting = new Map<string, (copy: Message) => void>();
/** The last recalls, by the ids of their messages. */
const recalls = new Map<string, Extract<Push, { kind: 'recall' }>>();
const MOST_RECALLS = 1000;
onPushes(pushes => {
  for (const push of pushes) {
    if (push.kind === 'message') waiting.get(push.message.uploadId ?? '')?.(push.message);
    if (push.kind === 'recall') forgetOldest(recalls.set(push.id, push), MOST_RECALLS);
  }
});

/** The server may date a message earlier than `serverTime()` by this much. */
const CLOCK_MS = 2000;
/** A message that has arrived is dated at most this long after it was sent. */
const LONGEST_WAY_MS = 10_000;
/** Once a link is there, the server says within this time what was recalled without it. */
const BACKLOG_MS = 500;

type Sought = Pick<Message, 'id' | 'channel'> & Partial<Pick<Message, 'content'>>;

/**
 * The server lists no message that was recalled by its writer, or by the reader of what is read once. But it tells of the
 * recall: where this client never had the message, and it was sent when this one was, it is this one.
 */
async function findRecalled({ channel, content }: Sought, triedAt: number): Promise<Partial<Message> | undefined> {
  await whileHere(pause(BACKLOG_MS));
  for (const { id, creationDate = 0, recall, ...about } of recalls.values()) {
    const isByRight = recall.from.id === getUid() || content?.messageType === 'text/burn';
    const wayMs = creationDate - triedAt;
    if (about.channel !== channel || !isByRight || wayMs < -CLOCK_MS || wayMs > LONGEST_WAY_MS) continue;
    if (!(await messageManager.getLocalMsg(id))) return { id, creationDate, isRecalled: true, recall };
  }
  return undefined;
}

/** Looks at the server for a message that was sent at `triedAt` without an answer: it may have arrived all the same. */
export async function findSent(message: Sought, triedAt: number): Promise<Partial<Message> | undefined> {
  const { id, channel } = message;
  for (let before: string | undefined; ; ) {
    const { msgs: page } = await SocketRequestApi.queryEarlierMessages(channel, before, 100);
    const copy = page.find(({ content }) => content.uploadId === id);
    if (copy) return copy;
    const [oldest] = page.reverse().sort(compareByCreationDate); // the newest come first
    if (!oldest || oldest.id === before || toTimestampMs(oldest.creationDate) < triedAt - CLOCK_MS)
      return findRecalled(message, triedAt);
    before = oldest.id;
  }
}

/** For each conversation the end of the last message's turn; the next message is sent after it. */
const turns = new Map<string, Promise<unknown>>();
/** When the user came in: what was left over may have been tried until then, however long ago it was written. */
let cameAt = 0;
/** The server knows only the date; how long ago it was is told by a clock that nobody sets. */
const lastAt = (date: number) => Math.max(cameAt, performance.now() - Math.max(0, serverTime() - date));
forEnterprise(() => {
  cameAt = performance.now();
  waiting.clear();
  recalls.clear();
  turns.clear();
});

/**
 * Sends a message exactly once, even if the link breaks meanwhile, and answers the server's copy of it, which is empty
 * if the server only agrees. `triedAt`: the server may have the message from an attempt at that time.
 */
export const deliver =
  (message: Message, triedAt?: number): Work<Promise<Partial<Message>>> =>
  async dispatch => {
    const { id, channel } = message;
    const over = new AbortController();
    let lastTry = triedAt === undefined ? undefined : { date: triedAt, at: lastAt(triedAt) };
    const find = async (last = lastTry) => last && findLate(() => findSent(message, last.date), last.at);
    const expiry = whileHere(pause(LIMIT_MS)).then(async () => {
      if (over.signal.aborted) return {}; // nobody waits for it
      over.abort();
      const found = await find();
      if (!found) throw new Error('no answer within the limit');
      return found;
    });
    let endTurn = () => {};
    const turn = new Promise<void>(resolve => (endTurn = resolve));
    const work = async (): Promise<Partial<Message>> => {
      await whileHere(Promise.resolve(turns.get(channel)));
      while (!over.signal.aborted) {
        await whileHere(dispatch(linkChange(true, over)));
        let isSearching = true;
        try {
          const found = await find();
          if (found) return found;
          if (over.signal.aborted) break; // it has come by a push meanwhile, or counts as failed
          isSearching = false;
          lastTry = { date: serverTime(), at: performance.now() };
          const sending = SocketRequestApi.sendMessage(
            bodyOf(message),
            channel,
            triedAt === undefined ? undefined : `resend_${id}`,
          );
          const patience = setTimeout(endTurn, LONGEST_TURN_MS);
          const reply = await whileHere(
            Promise.race([sending, dispatch(linkChange(false, over))]).finally(() => clearTimeout(patience)),
          );
          if (reply) return reply;
        } catch (error) {
          // A server that refuses to search says nothing of the message.
          if (!isSearching && error instanceof ChatRefusal && !error.isUnreachable) throw error;
          await whileHere(pause(BETWEEN_ATTEMPTS_MS));
        }
      }
      return expiry;
    };
    const copy = new Promise<Message>(resolve => waiting.set(id, resolve));
    const delivery = whileHere(Promise.race([work(), copy, expiry]));
    turns.set(
      channel,
      Promise.race([delivery, turn]).catch(() => {}),
    );
    try {
      return await delivery;
    } finally {
      over.abort();
      waiting.delete(id);
    }
  };
