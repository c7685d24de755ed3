import type { ChannelListItem } from '../../shared/records';
import { useBot } from '../services/people';
import { Avatar } from './Avatar';
import { useChannelTitle } from './channelTitle';
import { GroupAvatar } from './GroupAvatar';
import './ChannelAvatar.css';

const signs = {
  /** A megaphone. */
  service: 'M11 17.5v5h3.5l9.5 5.5v-16l-9.5 5.5zM15 22.5l1.5 6M27.5 16.5a5 5 0 0 1 0 7',
  /** An arrow up and an arrow down. */
  'file-transfer': 'M15.5 28V12.5M11 17l4.5-4.5L20 17M24.5 12v15.5M20 23l4.5 4.5L29 23',
};

const AccountPicture = ({ kind }: { kind: keyof typeof signs }) => (
  <svg className={`account-picture account-picture-${kind}`} viewBox="0 0 40 40" aria-hidden="true">
    <path d={signs[kind]} />
  </svg>
);

/** A bot's conversation has the bot's id as its name. */
function BotPicture({ id, title }: { id: string; title: string }) {
  const bot = useBot(id);
  return <Avatar username={bot?.name ?? title} url={bot?.avatarUrl} onClick={null} />;
}

type Shown = Pick<ChannelListItem, 'type' | 'serviceId' | 'profile' | 'memberUsers' | 'title' | 'title_en' | 'name'>;

/**
 * The picture of any conversation, the same in every list. It fills the element around it, which also gets the clicks.
 */
export function ChannelAvatar({ channel }: { channel: Shown }) {
  const { type, serviceId, profile, memberUsers, name } = channel;
  const title = useChannelTitle(channel);
  if (type === 'ServiceNumberList' || serviceId) return <AccountPicture kind="service" />;
  if (type === 'FILE_TRANSFER') return <AccountPicture kind="file-transfer" />;
  if (type === 'GROUP') return <GroupAvatar members={memberUsers} />;
  if (type !== 'DIRECT') return <BotPicture id={name} title={title} />;
  const { id, img, lastUpdate } = profile ?? {};
  return <Avatar userId={id} username={title} url={img} lastUpdate={lastUpdate} onClick={null} />;
}
