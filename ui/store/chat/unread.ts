import type { ChannelListItem } from '../../../shared/records';

/** A service account's conversation is reached through the entry that gathers them all. */
export const isServiceChannel = ({ type, serviceId }: ChannelListItem) => type === 'CAST' && Boolean(serviceId);
/** Whether the list of conversations shows it. */
export const isListed = (channel: ChannelListItem) => !channel.hide && !isServiceChannel(channel);

export const countUnread = (channels: readonly ChannelListItem[]) =>
  channels.reduce((sum, { unreadCount }) => sum + unreadCount, 0);

let counted: { list?: readonly ChannelListItem[]; total: number } = { total: 0 };
/** Unread messages of all that the list shows; counted once for each list. */
export function unreadTotal(list: readonly ChannelListItem[]) {
  if (counted.list !== list) counted = { list, total: countUnread(list.filter(isListed)) };
  return counted.total;
}
