import { type InputRef, Tabs } from 'antd';
import { useEffect, useRef, useState } from 'react';
import type { ChannelListItem } from '../../../shared/records';
import type { WindowView } from '../../services/windowManager';
import { type MessageKey, useText } from '../../texts';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';
import { useChannelTitle } from '../../widgets/channelTitle';
import type { EmptyPictureName } from '../../widgets/EmptyPicture';
import { type SearchBox, SearchInput } from '../../widgets/SearchInput';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { WindowFrame } from '../WindowFrame';
import { MessageTab } from './MessageTab';
import { PictureTab } from './PictureTab';
import './ChatHistoryWindow.css';

const tabs: { key: string; title: MessageKey; picture: EmptyPictureName; type?: string }[] = [
  { key: 'all', title: 'allTab', picture: 'messages' },
  { key: 'files', title: 'filesTab', picture: 'files', type: 'file/regular-file' },
  { key: 'picOrVideo', title: 'imagesTab', picture: 'pictures', type: 'media/image' },
  { key: 'link', title: 'linksTab', picture: 'links', type: 'extended/links' },
];

function ChatHistory({ channel }: { channel: ChannelListItem }) {
  const text = useText();
  const title = useChannelTitle(channel);
  const [shown, setShown] = useState('all');
  const [keyword, setKeyword] = useState('');
  const search = useRef<SearchBox>(null);
  const field = useRef<InputRef>(null);
  // When the window is opened again, it starts with an empty search on the first tab. The loaded lists are kept.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening brings another record
  useEffect(() => {
    setShown('all');
    search.current?.clearInput();
    field.current?.focus();
  }, [channel]);
  return (
    <WindowFrame title={title} picture={<ChannelAvatar channel={channel} />}>
      <div className="chat-history">
        <SearchInput setRef={search} setInputRef={field} onChange={setKeyword} />
        <Tabs
          activeKey={shown}
          onChange={setShown}
          items={tabs.map(({ key, title, type, picture }) => ({
            key,
            label: text(title),
            children:
              type === 'media/image' ? (
                <PictureTab channel={channel.id} />
              ) : (
                <MessageTab channel={channel.id} type={type} keyword={keyword} picture={picture} />
              ),
          }))}
        />
      </div>
    </WindowFrame>
  );
}

/** The history of a conversation: all messages, and separately its files, pictures and links. */
export const ChatHistoryWindow: WindowView<'chatHistory'> = ({ input }) => {
  useWindowTitle(useText()('chatHistory'));
  return <ChatHistory key={input.id} channel={input} />;
};
