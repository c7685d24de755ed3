import type { Message } from '../../shared/records';
import { useSender, useSenderName } from '../services/people';
import { Avatar, type AvatarProps } from './Avatar';

interface SenderAvatarProps extends Pick<AvatarProps, 'onClick'> {
  from: Message['from'];
}

/** The picture of a message's sender: a person, or a program that has a picture of its own. */
export function SenderAvatar({ from, onClick = null }: SenderAvatarProps) {
  const { avatarUrl: url } = useSender(from.user) ?? {};
  return <Avatar userId={url ? undefined : from.user} url={url} username={useSenderName(from)} onClick={onClick} />;
}
