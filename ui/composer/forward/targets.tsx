import type { ReactNode } from 'react';
import type { ChannelListItem, ContactHit } from '../../../shared/records';
import { Avatar } from '../../widgets/Avatar';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';

/** Somebody to forward to: a conversation, or a person with whom there may be no conversation yet. */
export interface Target {
  /** A person and the conversation with them have the same key. */
  key: string;
  name: string;
  /** Tells it from others with the same name. */
  detail?: string;
  picture: ReactNode;
  /** The id of the conversation, if there is one. */
  channel?: string;
  isDisabled?: boolean;
}

export function targetOfChannel(channel: ChannelListItem, name: string): Target {
  const { id, type, profile, input } = channel;
  return {
    key: (type === 'DIRECT' && profile?.id) || id,
    name,
    picture: <ChannelAvatar channel={channel} />,
    channel: id,
    isDisabled: !input,
  };
}

/** `path` has the names of the person's departments, from the company down. */
export function targetOfPerson({ id, name, name_global, update_time }: ContactHit, path: readonly string[]): Target {
  return {
    key: id,
    name: [name, name_global].filter(Boolean).join(' | '),
    detail: path.slice(1, 3).join(' - '),
    picture: <Avatar userId={id} username={name ?? ''} lastUpdate={update_time ?? undefined} onClick={null} />,
  };
}
