import { type PropsWithChildren, useState } from 'react';
import { drawable } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { ArrowRightIcon } from '../../icons';
import { mergeMessages, nameMentions, useMessageSummary, useNames } from '../../services/messages';
import { findMedia } from '../../services/transfers';
import { useLoaded } from '../../services/useLoaded';
import { fileAddress } from '../../services/utils/files';
import { stripMarkdown } from '../../services/utils/text';
import { WindowManager } from '../../services/windowManager';
import { useAppState } from '../../store';
import { useText } from '../../texts';
import { HighlightText } from '../../widgets/HighlightText';

/** A picture, with `children` until it is there. If its file was deleted here, the server has it. */
function Picture({ message, children }: PropsWithChildren<{ message: Message<'media/image'> }>) {
  const { channel, content, localPath } = message;
  const media = content.raw?.media;
  const [isGone, setGone] = useState(false);
  const own = isGone ? undefined : localPath;
  const found = useLoaded(() => (own || !media ? undefined : findMedia(channel, media)), [own, channel, media]);
  const path = own ?? found;
  if (!path) return children;
  return <img src={drawable(fileAddress(path))} alt={content.name} onError={() => setGone(true)} />;
}

/** The text as it will arrive: without Markdown's signs, and without the message that a reply answers. */
function Words({ message: { type, content } }: { message: Message }) {
  const text = useText();
  const words = useNames(nameOf => nameMentions(content, text, nameOf));
  return <HighlightText text={type === 'text/markdown' ? stripMarkdown(words) : words} renderEmoji />;
}

function OneMessage({ message }: { message: Message }) {
  const summary = useMessageSummary(message);
  if (message.type === 'text/markdown' || message.type === 'comment/text-plain') return <Words message={message} />;
  const name = /^(file|media)\//.test(message.type) ? message.content.name : '';
  const line = <HighlightText text={`${summary} ${name ?? ''}`} renderEmoji />;
  if (message.type !== 'media/image') return line;
  return <Picture message={message as Message<'media/image'>}>{line}</Picture>;
}

/** The title of the conversation that the messages come from. A click shows them. */
function SeveralMessages({ messages, isMerged }: { messages: readonly Message[]; isMerged?: boolean }) {
  const text = useText();
  const channel = useAppState(({ chat }) => chat.channelList.find(({ id }) => id === messages[0]?.channel));
  const name = channel?.type === 'GROUP' ? text('groupChat') : channel?.title || channel?.name || '';
  const show = async () => {
    const [first] = messages;
    if (!first) return;
    const content = { messageList: await mergeMessages(messages) };
    // Without an id, because the merged message isn't sent yet. The messages in it keep theirs, so that their files are
    // found.
    await WindowManager.open('complexMessageWindow', { ...first, id: '', type: 'extended/complex-message', content });
  };
  return (
    <button type="button" onClick={() => void show()}>
      {text(isMerged ? 'recordsForwardedMerged' : 'recordsForwardedOneByOne', { name })} ({messages.length})
      <ArrowRightIcon width={12} height={12} color="--Ic07" />
    </button>
  );
}

/** Shows what will be forwarded. */
export function Preview({ messages, isMerged }: { messages: readonly Message[]; isMerged?: boolean }) {
  const [message, ...others] = messages;
  if (!message) return null;
  return (
    <div className="forward-preview">
      {isMerged || others.length > 0 ? (
        <SeveralMessages messages={messages} isMerged={isMerged} />
      ) : (
        <OneMessage message={message} />
      )}
    </div>
  );
}
