import type { ReactNode } from 'react';
import type { ChannelListItem, ContactHit } from '../../../shared/records';
import { Avatar } from '../../widgets/Avatar';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';

/** Who can get something: a conversation, or a person, with whom there may be none yet. */
export interface Target {
  /** Somebody and the conversation with them are one target. */
  key: string;
  name: string;
  /** What tells two of one name apart. */
  detail?: string;
  picture: ReactNode;
  /** A conversation's id. */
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

/** `path`: the departments above somebody, from the company down. */
export function targetOfPerson({ id, name, name_global, update_time }: ContactHit, path: readonly string[]): Target {
  return {
    key: id,
    name: [name, name_global].filter(Boolean).join(' | '),
    detail: path.slice(1, 3).join(' - '),
    picture: <Avatar userId={id} username={name ?? ''} lastUpdate={update_time ?? undefined} onClick={null} />,
  };
}
