import { Button } from 'antd';
import { DETAIL_PANEL } from '../contacts';
import { BackIcon, GroupDetailsIcon } from '../icons';
import { usePresence } from '../services/people';
import { getUid } from '../services/session';
import { type ActiveChannel, useAppDispatch, useAppState } from '../store';
import { openChannel } from '../store/chat/openChannel';
import { useText } from '../texts';
import { useChannelTitle } from '../widgets/channelTitle';
import { DeviceOnlineStatus } from '../widgets/DeviceOnlineStatus';
import './ChatTop.css';

/** The devices on which the other person of a direct conversation is online. */
function PeerStatus({ channel }: { channel: ActiveChannel }) {
  const isAllowed = useAppState(({ chat }) => chat.configInfo?.EnableUserDeviceStatus);
  const peer = channel.profile?.id ?? channel.members?.find(id => id !== getUid());
  return <DeviceOnlineStatus {...usePresence(isAllowed ? peer : undefined)} />;
}

/** Leads from an account's conversation back to the list of all accounts. */
function ServiceBack({ channel: { type, serviceId } }: { channel: ActiveChannel }) {
  const dispatch = useAppDispatch();
  const accounts = useAppState(({ chat }) => chat.channelList.find(({ type }) => type === 'ServiceNumberList'));
  if (type !== 'CAST' || !serviceId || !accounts) return null;
  return (
    <Button
      type="text"
      aria-label={accounts.name}
      icon={<BackIcon width={20} color="--Ic04" />}
      onClick={() => void dispatch(openChannel(accounts))}
    />
  );
}

interface ChatTopProps {
  channel: ActiveChannel;
  isDetailShown: boolean;
  /** Shows or hides the conversation's details. */
  onDetail(): void;
}

/** The title of the conversation. With people, a click on it shows the details. */
export function ChatTop({ channel, isDetailShown, onDetail }: ChatTopProps) {
  const text = useText();
  const title = useChannelTitle(channel);
  const { type, members } = channel;
  const hasDetail = type === 'GROUP' || type === 'DIRECT';
  const toggle = { 'aria-controls': DETAIL_PANEL, 'aria-expanded': isDetailShown, onClick: onDetail };
  return (
    <header className="page-head chat-top">
      <ServiceBack channel={channel} />
      <h2 title={title} dir="auto">
        {hasDetail ? (
          <button type="button" {...toggle}>
            {title}
          </button>
        ) : (
          title
        )}
      </h2>
      {type === 'GROUP' && Boolean(members?.length) && <span>({members?.length})</span>}
      {type === 'DIRECT' && <PeerStatus channel={channel} />}
      {hasDetail && (
        <Button
          type="text"
          className="chat-top-more"
          aria-label={text('showMore').trim()}
          icon={<GroupDetailsIcon width={20} color="--Ic04" />}
          {...toggle}
        />
      )}
    </header>
  );
}
