import { Button } from 'antd';
import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import type { Message, Piece } from '../../../shared/records';
import { ChatEditor, type Editor, EmojiSelector } from '../../composer/editor';
import type { DialogProps } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { messageManager } from '../../services/messages';
import { useSender, useSenderName } from '../../services/people';
import { dateAndClock } from '../../services/utils/dates';
import { outgoingOf } from '../../services/utils/pieces';
import { useAppDispatch, useAppState } from '../../store';
import { sendMsg } from '../../store/chat/sendMsg';
import { useLocale, useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { Dialog } from '../../widgets/Dialog';
import { cardOf, MessageText } from '../cards';
import './CommentDetailModal.css';

/** What was begun in answer to a message, by its id: it is there when the dialog is opened again. */
const drafts = new Map<string, Piece[]>();

/** Who wrote something and when, above what they wrote. */
function Entry({ message: { from, creationDate }, children }: PropsWithChildren<{ message: Message }>) {
  const locale = useLocale();
  const sender = useSender(from.user);
  const name = useSenderName(from);
  const { avatarUrl } = sender ?? {};
  return (
    <article className="reply-entry">
      <span className="row-picture reply-face">
        <Avatar userId={avatarUrl ? undefined : from.user} url={avatarUrl} username={name} onClick={null} />
      </span>
      <strong title={name}>{name}</strong>
      <time>{dateAndClock(creationDate, locale)}</time>
      <div>{children}</div>
    </article>
  );
}

function useReplies({ id, channel }: Message) {
  const [replies, setReplies] = useState<readonly Message[]>([]);
  useEffect(() => {
    let isShown = true;
    messageManager
      .findComments(id, channel)
      .then(found => isShown && setReplies(found))
      .catch(error => logger.error('the replies are missing', error));
    return () => {
      isShown = false;
    };
  }, [id, channel]);
  return { replies, add: (reply: Message) => setReplies(before => [...before, reply]) };
}

/** Where the next reply is written. */
function ReplyEditor({ message, onSent }: { message: Message; onSent(reply: Message): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const editor = useRef<Editor>(null);
  const channel = useAppState(({ chat }) => chat.activeChannel);
  const [isBlank, setBlank] = useState(true);
  const { id } = message;
  useEffect(() => {
    editor.current?.setPieces(drafts.get(id) ?? []);
    editor.current?.focus();
  }, [id]);

  const keep = () => {
    const pieces = editor.current?.getPieces() ?? [];
    const isBlank = !outgoingOf(pieces).length;
    setBlank(isBlank);
    if (isBlank) drafts.delete(id);
    else drafts.set(id, pieces);
  };
  const send = () => {
    for (const written of outgoingOf(editor.current?.getPieces() ?? [])) {
      if ('picture' in written || !channel) continue;
      const reply = { type: 'comment/text-plain', ...written, message: id, channelType: channel.type } as const;
      void dispatch(sendMsg(reply, message.channel, undefined, onSent));
    }
    editor.current?.setPieces([]);
  };
  return (
    <div className="reply-editor">
      <ChatEditor ref={editor} placeholder={text('chatInputTip')} onChange={keep} onSend={send} />
      <EmojiSelector onSelect={name => editor.current?.insert({ type: 'emoji', name })} />
      <Button type="primary" disabled={isBlank} onClick={send}>
        {text('sendNew')}
      </Button>
    </div>
  );
}

/** A message with all that was answered to it, and room for one more answer. */
export function CommentDetailModal({ input: { message }, close }: DialogProps<'replies'>) {
  const text = useText();
  const { replies, add } = useReplies(message);
  const end = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest comes into view
  useEffect(() => void end.current?.scrollIntoView(), [replies.length]);
  const Card = cardOf(message);
  return (
    <Dialog open width={440} footer={null} title={text('reply_details')} onCancel={() => close()}>
      <div className="reply-exchange">
        <Entry message={message}>
          <Card message={message as never} place="quote" />
        </Entry>
        <h3 className="rows-title">
          {text('reply_msgs')}
          {replies.length > 0 && ` (${replies.length})`}
        </h3>
        {replies.map(reply => (
          <Entry key={reply.id} message={reply}>
            <MessageText text={reply.content.text ?? ''} mentions={reply.content.mentions} />
          </Entry>
        ))}
        <div ref={end} />
      </div>
      <ReplyEditor message={message} onSent={add} />
    </Dialog>
  );
}
