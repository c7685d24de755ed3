import { type Message, type MessageStates, type MessageStateUpdate, messageSendState } from '../../../shared/records';
import { hasFailed, isOnItsWay, type Push } from '../../services/messages';
import { getUid } from '../../services/session';
import type { ChangedMessages, ConversationState } from './conversation';

/** At most this many messages of the open conversation are in the state. */
export const MOST_HELD = 300;

const union = (a: string[] = [], b: string[] = []) => [...new Set([...a, ...b])];

/** `sent` comes whole each time and replaces the old list; `delivered` and `read` come in parts and are added up. */
const mergeMessageStates = (message: Message, { sent, delivered, read }: MessageStates): Message => ({
  ...message,
  states: {
    sent: sent?.length ? union(sent) : message.states?.sent,
    delivered: union(message.states?.delivered, delivered),
    read: union(message.states?.read, read),
  },
});

type Held = ChangedMessages & Pick<ConversationState, 'isNearEnd'>;

const change = (held: Held, id: string, run: (message: Message) => Message): Held => ({
  ...held,
  msgList: held.msgList.map(message => (message.id === id ? run(message) : message)),
});

/** An id that a message keeps: the user's own are given another `id` by the server, but not another `uploadId`. */
export const keyOf = ({ id, uploadId }: Message) => uploadId ?? id;

/** The number of messages up to the last one that the server has. Behind it stand only unsent ones. */
export const countToSent = (msgList: readonly Message[]) =>
  msgList.findLastIndex(message => !isOnItsWay(message) && !hasFailed(message)) + 1;

/** Messages that are still on their way stay last: the server will give them a later time than they have. */
export const putWaitingLast = (msgList: readonly Message[]) => [
  ...msgList.filter(message => !isOnItsWay(message)),
  ...msgList.filter(isOnItsWay),
];

/** Puts a message in its place by the server's time; messages that are still on their way stay last. */
function insert(msgList: readonly Message[], message: Message) {
  const at = msgList.findLastIndex(one => !isOnItsWay(one) && one.creationDate <= message.creationDate) + 1;
  return msgList.toSpliced(at, 0, message);
}

/**
 * Replaces the preview of an own message by the server's copy, and adds what only this client has: the file's path, and
 * read marks that came before the copy.
 */
function confirm(held: Held, preview: Message, message: Message): Held {
  const isAboutIt = ({ msgId }: MessageStateUpdate) => msgId === message.id;
  const { earlyStates = [] } = held;
  const copy = earlyStates.filter(isAboutIt).reduce<Message>((copy, { states }) => mergeMessageStates(copy, states), {
    ...message,
    localPath: preview.localPath,
  });
  return {
    ...held,
    msgList: insert(
      held.msgList.filter(one => one !== preview),
      copy,
    ),
    earlyStates: earlyStates.filter(update => !isAboutIt(update)),
  };
}

function add(held: Held, message: Message): Held {
  if (held.msgList.some(({ id }) => id === message.id)) return held;
  const preview = message.uploadId && held.msgList.find(({ id }) => id === message.uploadId);
  // There are unloaded messages before it: it is loaded with them.
  if (preview && held.hasNewer) return { ...held, msgList: held.msgList.filter(one => one !== preview) };
  if (preview) return confirm(held, preview, message);
  const isOwn = message.from.user === getUid();
  // For a reader who has scrolled up the message is only counted; it is loaded when they get there.
  if (held.hasNewer || !(held.isNearEnd || isOwn)) {
    const { belowCount = 0, firstUnseenId = message.id } = held;
    return { ...held, hasNewer: true, ...(!isOwn && { belowCount: belowCount + 1, firstUnseenId }) };
  }
  const msgList = insert(held.msgList, message);
  const hasOldest = held.hasOldest && msgList.length <= MOST_HELD;
  return { ...held, msgList: msgList.slice(-MOST_HELD), hasOldest, goTo: {} };
}

/** The open conversation's messages after a push about it: one record changes, all others stay the same. */
export function changeMessages(held: Held, push: Push): Held {
  switch (push.kind) {
    case 'message':
      return add(held, push.message);
    case 'recall': {
      const { id, recall } = push;
      return change(held, id, message => ({
        ...message,
        recall,
        isRecalled: true,
        sendState: messageSendState.RECALLED,
      }));
    }
    case 'states': {
      const { id, channel, states } = push;
      if (held.msgList.some(message => message.id === id))
        return change(held, id, message => mergeMessageStates(message, states));
      return { ...held, earlyStates: [...(held.earlyStates ?? []), { msgId: id, channelId: channel, states }] };
    }
    default:
      return held;
  }
}
