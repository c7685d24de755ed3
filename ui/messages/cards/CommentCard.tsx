import type { PropsWithChildren } from 'react';
import { drawable } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { useQuoteLine } from '../../services/messages';
import { useSender } from '../../services/people';
import { Toast } from '../../services/toast';
import { useText } from '../../texts';
import { HighlightText } from '../../widgets/HighlightText';
import type { CardProps } from './card';
import { MessageText } from './MessageText';
import { fileOf } from './messageFile';
import { openQuoted } from './openQuoted';
import { usePictureSource } from './usePictureSource';
import { useQuoted } from './useQuoted';
import './CommentCard.css';

/** A small picture, or `children` where it can't be had. */
function Thumbnail({ message, children }: PropsWithChildren<{ message: Message<'media/image'> }>) {
  const { name, media } = fileOf(message);
  const { source } = usePictureSource(message.channel, media, message.localPath);
  if (source === null) return children;
  return source ? <img src={drawable(source)} alt={name} decoding="async" /> : <i />;
}

/** The quoted message in one line, or as a small picture. */
function Quote({ message }: { message: Message }) {
  const text = useText();
  const { type, isRecalled, from } = message;
  const { user, userName } = from;
  const sender = useSender(user)?.name || userName || (user && `${text('unknownUser')}[${user}]`);
  const line = useQuoteLine(message);
  if (isRecalled) return line;
  const words = <HighlightText text={line} renderEmoji />;
  return (
    <>
      {sender && (
        <>
          <bdi>{sender}</bdi>：
        </>
      )}
      {type === 'media/image' ? <Thumbnail message={message as Message<'media/image'>}>{words}</Thumbnail> : words}
    </>
  );
}

/**
 * A reply with the message that it answers. A click shows all replies to that message or, for a forwarded reply, opens
 * the quoted file.
 */
export function CommentCard({ message, place, keyword }: CardProps<'comment/text-plain'>) {
  const text = useText();
  const quoted = useQuoted(message);
  const { text: words, mentions } = message.content;
  const isForwarded = (message.type as string) === 'text/plain';
  const open = () => {
    if (getSelection()?.toString() || quoted === undefined) return;
    if (!quoted || quoted.isRecalled) return Toast.showTextWithKey('thisMessageRecalled');
    if (isForwarded) void openQuoted(quoted);
    else if (place === 'conversation' && message.content.message) void openDialog('replies', { message: quoted });
  };
  return (
    // biome-ignore lint/a11y: the quote is a button that does the same
    <div className="comment-card message-text" onClick={open}>
      <button type="button" className="comment-quote" dir="auto">
        {quoted === null ? text('messageRecalled') : quoted && <Quote message={quoted} />}
      </button>
      <MessageText text={words.trim() ? words : `[${text('comment')}]`} mentions={mentions} keyword={keyword} />
    </div>
  );
}
