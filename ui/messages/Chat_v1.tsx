import { ChatFooter } from '../composer';
import type { ActiveChannel } from '../store';
import { useChannelTitle } from '../widgets/channelTitle';
import { ChatTop } from './ChatTop';
import { InNoticeChannel } from './cards';
import { NetworkBanner } from './NetworkBanner';
import { ChatContent } from './pane/ChatContent';

/** The open conversation: its head, its messages, and where the next ones are written. */
export function Chat_v1({ channel }: { channel: ActiveChannel }) {
  const title = useChannelTitle(channel);
  const { id, type, serviceId, input } = channel;
  const isNotice = type === 'CAST' && !serviceId;
  return (
    <div className="chat-view">
      <ChatTop channel={channel} />
      <NetworkBanner />
      <InNoticeChannel value={isNotice}>
        <ChatContent id={id} title={title} />
      </InNoticeChannel>
      <ChatFooter shouldHide={(isNotice || type === 'SERVICE') && !input} />
    </div>
  );
}
