import { type Message, type MessageStates, type MessageStateUpdate, messageSendState } from '../../../shared/records';
import { hasFailed, isOnItsWay, type Push } from '../../services/messages';
import { getUid } from '../../services/session';
import type { ChangedMessages, ConversationState } from './conversation';

/** So many messages of the open conversation are held. */
export const MOST_HELD = 300;

const union = (a: string[] = [], b: string[] = []) => [...new Set([...a, ...b])];

/** The server says anew whom a message went to, and adds who has received and read it. */
export const mergeMessageStates = (message: Message, { sent, delivered, read }: MessageStates): Message => ({
  ...message,
  states: {
    sent: sent?.length ? union(sent) : message.states?.sent,
    delivered: union(message.states?.delivered, delivered),
    read: union(message.states?.read, read),
  },
});

type Held = ChangedMessages & Pick<ConversationState, 'contentScreenBottom'>;

const change = (held: Held, id: string, run: (message: Message) => Message): Held => ({
  ...held,
  msgList: held.msgList.map(message => (message.id === id ? run(message) : message)),
});

/** A message's id, also before the server has given it one. */
export const keyOf = ({ id, uploadId }: Message) => uploadId ?? id;

/** How many there are up to the last that the server has; others may have written before those behind it. */
export const countToSent = (msgList: readonly Message[]) =>
  msgList.findLastIndex(message => !isOnItsWay(message) && !hasFailed(message)) + 1;

/** In the server's order; what it doesn't have yet comes last. */
function insert(msgList: readonly Message[], message: Message) {
  const at = msgList.findLastIndex(one => !isOnItsWay(one) && one.creationDate <= message.creationDate) + 1;
  return msgList.toSpliced(at, 0, message);
}

/** The server's copy of a message that stands here as its preview takes what only this machine knows of it. */
function confirm(held: Held, preview: Message, message: Message): Held {
  const isAboutIt = ({ msgId }: MessageStateUpdate) => msgId === message.id;
  const { notSaveStates = [] } = held;
  const copy = notSaveStates.filter(isAboutIt).reduce<Message>((copy, { states }) => mergeMessageStates(copy, states), {
    ...message,
    localPath: preview.localPath,
  });
  return {
    ...held,
    msgList: insert(
      held.msgList.filter(one => one !== preview),
      copy,
    ),
    notSaveStates: notSaveStates.filter(update => !isAboutIt(update)),
  };
}

function add(held: Held, message: Message): Held {
  if (held.msgList.some(({ id }) => id === message.id)) return held;
  const preview = message.uploadId && held.msgList.find(({ id }) => id === message.uploadId);
  // What lies between is loaded with it.
  if (preview && held.hasNewer) return { ...held, msgList: held.msgList.filter(one => one !== preview) };
  if (preview) return confirm(held, preview, message);
  const isOwn = message.from.user === String(getUid());
  // Whoever reads further up isn't moved, and the list doesn't grow behind them.
  if (held.hasNewer || !(held.contentScreenBottom || isOwn)) {
    const { bottomNoticeNum = 0, firstUnseenId = message.id } = held;
    return { ...held, hasNewer: true, ...(!isOwn && { bottomNoticeNum: bottomNoticeNum + 1, firstUnseenId }) };
  }
  const msgList = insert(held.msgList, message);
  const isTheEnd = held.isTheEnd && msgList.length <= MOST_HELD;
  return { ...held, msgList: msgList.slice(-MOST_HELD), isTheEnd, goTo: {} };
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
      return { ...held, notSaveStates: [...(held.notSaveStates ?? []), { msgId: id, channelId: channel, states }] };
    }
    default:
      return held;
  }
}
