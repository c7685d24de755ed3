import { desktop } from '../../../desktop/page';
import type { Message, SocketStatus } from '../../../shared/records';
import { forEnterprise, whileHere } from '../../services/here';
import { ChatRefusal, type OutgoingMessage, onPushes, SocketRequestApi } from '../../services/messages';
import { pause, timeoutPromise } from '../../services/utils/waiting';
import type { Work } from '..';
import { compareByCreationDate, toTimestampMs } from '../helpers';

/** So long after it was written a message is sent, or has failed. */
const LIMIT_MS = 60_000;
const BETWEEN_ATTEMPTS_MS = 1000;
/** So long a message waits, while there is a link, for the one before it, which may never be answered. */
const LONGEST_TURN_MS = 10_000;

/** What the server gets: text, file or link as they were written, and nothing of this machine. */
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
      if (isSo(getState().channel.socketStatus)) return resolve();
      const end = desktop.on('ws_status', ({ status }) => isSo(status) && resolve());
      signal.addEventListener('abort', end);
      // It may have come before this page heard of anything.
      if (isThere)
        void desktop.call('ws_get_status').then(link => {
          if (!link || !isSo(link.status)) return;
          dispatch({ type: 'WS_STATUS_INIT', socketStatus: link.status, socketError: link.socketError });
          resolve();
        });
    });

/** Resolves when the link has stood for the longest turn. */
const longestTurn =
  (over: AbortController): Work =>
  async dispatch => {
    for (let isCut = true; isCut; ) {
      await dispatch(linkChange(true, over));
      const cut = dispatch(linkChange(false, over)).then(() => true);
      isCut = await whileHere(Promise.race([cut, pause(LONGEST_TURN_MS).then(() => false)]));
    }
  };

/** Who waits for the server's copy of the message that was sent under this id. */
const waiting = new Map<string, (copy: Message) => void>();
onPushes(pushes => {
  for (const push of pushes) if (push.kind === 'message') waiting.get(push.message.uploadId ?? '')?.(push.message);
});

/** Clocks differ: so much earlier than here the server may have got the message. */
const CLOCK_MS = 600_000;

/** The server's copy of a message that may have arrived there. */
async function findSent({ id, channel, creationDate }: Message) {
  for (let before: string | undefined; ; ) {
    const page = await SocketRequestApi.wsQueryEarlierMessages(channel, before, 100);
    const copy = page.find(({ content }) => content.uploadId === id);
    if (copy) return copy;
    const [oldest] = page.sort(compareByCreationDate);
    if (!oldest || oldest.id === before || toTimestampMs(oldest.creationDate) < creationDate - CLOCK_MS)
      return undefined;
    before = oldest.id;
  }
}

/** The last message of each conversation that is on its way: the next one goes after it. */
const turns = new Map<string, Promise<unknown>>();
forEnterprise(() => {
  waiting.clear();
  turns.clear();
});

/**
 * Has the server take a message once, whatever happens to the link meanwhile, and answers its copy; that of a server
 * which says nothing but yes is empty. `isRepeat`: it may have it already.
 */
export const deliver =
  (message: Message, isRepeat = false): Work<Promise<Partial<Message>>> =>
  async dispatch => {
    const { id, channel } = message;
    const over = new AbortController();
    const work = async (): Promise<Partial<Message>> => {
      await turns.get(channel);
      for (let mayBeThere = isRepeat; !over.signal.aborted; mayBeThere = true) {
        await whileHere(dispatch(linkChange(true, over)));
        try {
          const found = mayBeThere && (await findSent(message));
          if (found) return found;
          const sending = SocketRequestApi.wsSendMessage(
            bodyOf(message),
            channel,
            isRepeat ? `resend_${id}` : undefined,
          );
          const reply = await whileHere(Promise.race([sending, dispatch(linkChange(false, over))]));
          if (reply) return reply;
        } catch (error) {
          if (error instanceof ChatRefusal && !error.isUnreachable) throw error;
          await whileHere(pause(BETWEEN_ATTEMPTS_MS));
        }
      }
      throw new Error('given up');
    };
    const copy = new Promise<Message>(resolve => waiting.set(id, resolve));
    const delivery = whileHere(Promise.race([work(), copy, timeoutPromise(LIMIT_MS, 'ws_send')]));
    turns.set(
      channel,
      Promise.race([delivery, dispatch(longestTurn(over))]).catch(() => {}),
    );
    try {
      return await delivery;
    } finally {
      over.abort();
      waiting.delete(id);
    }
  };
