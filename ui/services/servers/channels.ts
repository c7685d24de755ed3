import {
  anything,
  channelRecord,
  id,
  list,
  listOrNone,
  type MessageContent,
  maybe,
  number,
  oneOf,
  or,
  type Read,
  record,
  words,
} from '../../../shared/records';
import { get, path, post, put } from '../http/requests';
import { calls } from './api';

/** `onLineStatus`: 1 online, 0 offline. */
const device = record({ deviceType: oneOf('MOBILE', 'PC'), onLineStatus: maybe(number) });
const deviceOnlineStatus = record({ userId: id, deviceStatus: or(list(device), []) });
export type DeviceOnlineStatus = Read<typeof deviceOnlineStatus>;

const configuration = record({ profiles: or(list(record({ name: words, value: maybe(anything) })), []) });

/** Messages that one member sends on. */
export interface BatchForward {
  messageList: readonly { parent: string; parentCid: string; messageBody: MessageContent }[];
  enterprise: string | number;
  /** Where they go. */
  channel: string;
  fromUserName: string;
  fromUserId: string;
  to: readonly string[];
}

/** Something done with a card of one of the company's apps. */
export interface CardActionCommand {
  action: 'client.chat.message.card.action';
  from: string;
  /** The card's sender. */
  to: string[];
  parameters: { messageId: string; channelId: string; type: string; [field: string]: unknown };
  enterprise: string;
}

/** Conversations, and what a member has beside them. */
export const channels = calls({
  /** With one person, where the one that there is is answered, or a group. */
  createChannel: (channel: { mate: string } | { members: readonly string[]; name: string }) =>
    'mate' in channel
      ? post('chat', '/rest/v1/channel/direct', { json: channel, isRepeatable: true, says: channelRecord })
      : post('chat', '/rest/v1/channel/group', { json: channel, says: channelRecord }),
  findById: (id: string) => get('chat', path`/rest/v1/channel/${id}`, { isRepeatable: true, says: channelRecord }),
  getChatConfiguration: () => get('chat', '/rest/profile', { says: configuration }),
  getUserDeviceOnlineStatus: (ids: readonly string[]) =>
    get('chat', `/rest/client/device/online-status?${ids.map(id => path`users=${id}`).join('&')}`, {
      says: listOrNone(deviceOnlineStatus),
    }),
  /** Pins it to the top. */
  focusChannel: (id: string, stick = true) =>
    put('chat', path`/rest/v1/channel/${id}/focus`, { json: { stick }, isRepeatable: true }),
  /** No notices of it. */
  muteChannel: (id: string, dnd = true) =>
    put('chat', path`/rest/v1/channel/${id}/dnd`, { json: { dnd }, isRepeatable: true }),
  /** Several messages into one conversation: all of them or none. */
  forwardMessages: (forward: BatchForward) => put('chat', '/rest/packet/message/batch/dispatch', { json: forward }),
  /** What the user has made of a card, for the program that sent it. */
  saveSuperviseInfo: (command: CardActionCommand) => post('chat', '/rest/v1/client/command', { json: command }),
  hideChannel: (id: string, hide = true) =>
    put('chat', path`/rest/v1/channel/${id}/visuality`, { json: { hide }, isRepeatable: true }),
});
