import type { ActiveChannel } from './conversation';

/** While a group is muted, only those who manage it write. */
export const isMuted = ({ type, silent, owner, administrators = [] }: ActiveChannel, me: string) =>
  type === 'GROUP' && silent && owner !== me && !administrators.includes(me);

/** Accounts that tell everybody something may take no answers. */
export const isOnlyRead = ({ type, serviceId, input }: ActiveChannel) =>
  (type === 'SERVICE' || (type === 'CAST' && !serviceId)) && !input;

export const canWrite = (channel: ActiveChannel, me: string) => !isMuted(channel, me) && !isOnlyRead(channel);
