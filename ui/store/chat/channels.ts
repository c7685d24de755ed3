import type { ChannelListItem, Message } from '../../../shared/records';
import type { Push } from '../../services/messages';
import type { ActiveChannel } from './conversation';

/** Pinned ones first, then by the newest message; those without any come last. */
export function compareChannels(a: ChannelListItem, b: ChannelListItem) {
  if (!a.msg || !b.msg) return Number(!a.msg) - Number(!b.msg);
  return Number(b.stick) - Number(a.stick) || b.msg.creationDate - a.msg.creationDate || 0;
}

/** Who reads, and whether what comes into the open conversation is seen at once. */
export interface Reader {
  id: string;
  openChannel?: string;
  isLooking: boolean;
}

const mentions = ({ content }: Message, id: string) =>
  Object.values(content.mentions ?? {}).some(user => user === id || user === 'EVERYBODY');

function receive(channel: ChannelListItem, message: Message, reader: Reader): ChannelListItem | undefined {
  const isOwn = message.from.user === reader.id;
  if (message.type === 'text/system') {
    const { text } = message.content;
    if (text === 'GROUP_MEMBER_QUIT' && isOwn) return undefined;
    return { ...channel, msg: message, ...(text === 'GROUP_CHAT_DISMISS' && { state: 'REMOVED' }) };
  }
  const shown = { ...channel, msg: message, hide: false };
  if (channel.id === reader.openChannel && (isOwn || reader.isLooking))
    return { ...shown, unReadNums: 0, hasAtMe: false };
  if (isOwn) return shown;
  // Until it is read, the list goes on showing the message that mentions the user.
  const isMention = channel.type === 'GROUP' && mentions(message, reader.id);
  return {
    ...shown,
    msg: channel.hasAtMe && !isMention ? channel.msg : message,
    unReadNums: channel.unReadNums + 1,
    hasAtMe: channel.hasAtMe || isMention,
  };
}

/** The conversation after a push about it; undefined when it leaves the list. */
export function changeChannel(channel: ChannelListItem, push: Push, reader: Reader): ChannelListItem | undefined {
  switch (push.kind) {
    case 'message':
      return receive(channel, push.message, reader);
    case 'recall':
      if (channel.msg?.id !== push.id) return channel;
      return { ...channel, msg: { ...channel.msg, isRecalled: true, recall: push.recall } };
    case 'read':
      return { ...channel, unReadNums: 0, hasAtMe: false };
    case 'dismiss':
      return undefined;
    default:
      return changeFacts(channel, push);
  }
}

/** What is said of the conversation itself: all that an open one has to know. */
export function changeFacts<Item extends ActiveChannel>(channel: Item, push: Push): Item {
  if (push.kind === 'channel') {
    const { name, ...change } = push.change;
    return { ...channel, ...change, ...(name !== undefined && { title: name }) };
  }
  if (push.kind !== 'administrators' || !channel.administrators) return channel;
  const { added = [], removed = [] } = push;
  const administrators = [...new Set([...channel.administrators, ...added])].filter(id => !removed.includes(id));
  return { ...channel, administrators };
}

const channelsOf = (push: Push): readonly string[] => {
  if (push.kind === 'message') return [push.message.channel];
  if (push.kind === 'read') return push.channels;
  return 'channel' in push ? [push.channel] : [];
};

/** Pushes by the conversation that they are about, each in their order. */
export function sortPushes(pushes: readonly Push[]) {
  const sorted = new Map<string, Push[]>();
  for (const push of pushes)
    for (const id of channelsOf(push)) {
      const about = sorted.get(id);
      if (about) about.push(push);
      else sorted.set(id, [push]);
    }
  return sorted;
}
