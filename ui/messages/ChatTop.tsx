import { usePresence } from '../services/people';
import { getUid } from '../services/session/identity';
import { type ActiveChannel, useAppState } from '../store';
import { useChannelTitle } from '../widgets/channelTitle';
import { DeviceOnlineStatus } from '../widgets/DeviceOnlineStatus';
import './ChatTop.css';

/** On which devices the other one of a direct conversation is online. */
function PeerStatus({ channel }: { channel: ActiveChannel }) {
  const isAllowed = useAppState(({ chat }) => chat.configInfo?.EnableUserDeviceStatus);
  const peer = channel.profile?.id ?? channel.members?.find(id => id !== String(getUid()));
  return <DeviceOnlineStatus {...usePresence(isAllowed ? peer : undefined)} />;
}

/** Whose conversation it is. */
export function ChatTop({ channel }: { channel: ActiveChannel }) {
  const title = useChannelTitle(channel);
  const { type, members } = channel;
  return (
    <header className="chat-top">
      <h2 title={title}>{title}</h2>
      {type === 'GROUP' && Boolean(members?.length) && <span>({members?.length})</span>}
      {type === 'DIRECT' && <PeerStatus channel={channel} />}
    </header>
  );
}
