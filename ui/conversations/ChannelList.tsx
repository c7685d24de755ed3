import { memo } from 'react';
import type { ChannelListItem } from '../../shared/records';
import { useAppDispatch, useAppState } from '../store';
import { openChannel } from '../store/chat/openChannel';

/** One conversation: drawn again when its record changes, and when it is opened or left. */
export const ChannelRow = memo(({ channel }: { channel: ChannelListItem }) => {
  const dispatch = useAppDispatch();
  const isOpen = useAppState(state => state.chat.activeChannel?.id === channel.id);
  return (
    <li aria-current={isOpen}>
      <button type="button" onClick={() => void dispatch(openChannel(channel))}>
        {channel.title ?? channel.name} {channel.unReadNums || ''}
      </button>
    </li>
  );
});

/** Plainly, all conversations. */
export function ChannelList() {
  const channels = useAppState(state => state.chat.channelList);
  return (
    <ul style={{ width: 272, height: '100%', margin: 0, padding: 8, overflow: 'auto', listStyle: 'none' }}>
      {channels.map(channel => !channel.hide && <ChannelRow key={channel.id} channel={channel} />)}
    </ul>
  );
}
