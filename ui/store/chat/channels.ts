import type { ChannelListItem, Message } from '../../../shared/records';
import { isSent, type Push } from '../../services/messages';
import { getUid } from '../../services/session';
import type { RootState } from '..';
import type { ActiveChannel } from './conversation';

/** The time by which the list is sorted: that of the newest message, or of the conversation's beginning. */
export const timeOf = ({ msg, creationDate }: ChannelListItem) => msg?.creationDate ?? creationDate;

/** Pinned ones first, then the newest. */
export const compareChannels = (a: ChannelListItem, b: ChannelListItem) =>
  Number(b.stick) - Number(a.stick) || timeOf(b) - timeOf(a) || 0;

/**
 * Sorts the list. The entry that stands for all service accounts gets the newest of their messages first, and its place
 * by it.
 */
export function sortChannels(channels: ChannelListItem[]) {
  channels.sort(compareChannels);
  const entry = channels.find(({ type }) => type === 'ServiceNumberList');
  const msg = channels.find(({ serviceId, msg }) => serviceId && msg)?.msg;
  if (!entry || entry.msg?.id === msg?.id) return channels;
  channels[channels.indexOf(entry)] = { ...entry, msg };
  return channels.sort(compareChannels);
}

/** The conversation with somebody, where there is one. */
export const findPrivateChannel = (channels: readonly ChannelListItem[], person: string) =>
  channels.find(({ type, profile }) => type === 'DIRECT' && profile?.id === person);

/** Who reads, and whether what comes into the open conversation is seen at once. */
export interface Reader {
  id: string;
  openChannel?: string;
  isLooking: boolean;
}

/** Whether the open conversation can be seen: on its tab, with no settings over it. */
export const isChatShown = ({ channel: tabs, appPageManager }: RootState) =>
  (tabs.activeTabId ?? tabs.defaultActiveTabId) === 'native://communicate' && !appPageManager.settingPageDisplay;

export const readerOf = (state: RootState): Reader => ({
  id: getUid(),
  openChannel: state.chat.activeChannel?.id,
  isLooking: isChatShown(state) && document.hasFocus(),
});

export const isMention = ({ content, isRecalled }: Message, id: string) =>
  !isRecalled && Object.values(content.mentions ?? {}).some(user => user === id || user === 'EVERYBODY');

/** The kind of a group's event, as the back end writes it down. */
export const eventOf = ({ type, content }: Message) => (type === 'text/system' ? String(content.text) : '');

/** Whether the list can't have the message yet: it is newer than what it shows. */
export const isNewIn = ({ creationDate }: Message, channel: ChannelListItem) => creationDate > timeOf(channel);

/** What the list says of a conversation that the user has read. */
export const READ = { unReadNums: 0, atMsg: undefined };

function receive(channel: ChannelListItem, message: Message, reader: Reader): ChannelListItem {
  const isOwn = message.from.user === reader.id;
  const event = eventOf(message);
  const isNew = isNewIn(message, channel);
  // The server's copy of what was just sent may have an earlier time than that.
  const msg = isNew || !channel.msg || !isSent(channel.msg) ? message : channel.msg;
  if (event) return { ...channel, msg, ...(event === 'GROUP_CHAT_DISMISS' && { state: 'REMOVED' }) };
  const shown = { ...channel, msg, hide: false };
  if (channel.id === reader.openChannel && (isOwn || reader.isLooking)) return { ...shown, ...READ };
  if (isOwn) return shown;
  // What comes late may be in the number already, which the server counts: soon the database says that.
  const isForMe = isNew && channel.type === 'GROUP' && isMention(message, reader.id);
  return { ...shown, ...(isForMe && { atMsg: message }), unReadNums: channel.unReadNums + Number(isNew) };
}

/** Whether the user is in the conversation no more. */
export const isFarewell = (push: Push, reader: Reader) =>
  push.kind === 'dismiss' ||
  (push.kind === 'message' && eventOf(push.message) === 'GROUP_MEMBER_QUIT' && push.message.from.user === reader.id);

function changeOnce(channel: ChannelListItem, push: Push, reader: Reader): ChannelListItem | undefined {
  if (isFarewell(push, reader)) return undefined;
  if (push.kind === 'message') return receive(channel, push.message, reader);
  return push.kind === 'read' ? { ...channel, ...READ } : changeFacts(channel, push);
}

/** The conversation as it is after these pushes; undefined when it leaves the list. */
export const changeChannel = (channel: ChannelListItem, pushes: readonly Push[], reader: Reader) =>
  pushes.reduce<ChannelListItem | undefined>((channel, push) => channel && changeOnce(channel, push, reader), channel);

/** Applies a push about the conversation itself, such as its name; the open conversation needs no others. */
export function changeFacts<Item extends ActiveChannel>(channel: Item, push: Push): Item {
  if (push.kind === 'channel') {
    const { name, ...change } = push.change;
    return { ...channel, ...change, ...(name !== undefined && { name, title: name }) };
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
