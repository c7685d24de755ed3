/*
 * Holds the parts from which the dialog and the page of replies are built. The list loads the
 * replies into the store and draws them from there, and the footer sends new ones and adds them to
 * the same place. List and footer know nothing of each other: they meet in the store's comment
 * list, which belongs to one message at a time. Unsent text is kept outside the components.
 */
import { Button } from 'antd';
import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import type { Message } from '../../../shared/records';
import { type Editor, EmojiSelector } from '../../composer/editor';
import { forEnterprise } from '../../services/here';
import { useLive } from '../../services/live';
import { recalled } from '../../services/messages';
import { useSenderName } from '../../services/people';
import { dateAndClock } from '../../services/utils/dates';
import { outgoingOf } from '../../services/utils/pieces';
import { useAppDispatch, useAppState } from '../../store';
import { initCommentList } from '../../store/chat/comments';
import { sendMsg } from '../../store/chat/sendMsg';
import { useLocale, useText } from '../../texts';
import { SenderAvatar } from '../../widgets/SenderAvatar';
import { MessageText } from '../cards';
import { CommentMentionInput, piecesIn } from './CommentMentionInput';
import './Replies.css';

/** A message or reply with its sender and time. */
export function Entry({ message: { id, from, creationDate }, children }: PropsWithChildren<{ message: Message }>) {
  const text = useText();
  const locale = useLocale();
  // Watched live, so an entry that is already on screen loses its text as soon as it is recalled.
  const isRecalled = useLive(recalled, id);
  const name = useSenderName(from);
  return (
    <article className="reply-entry">
      <span className="row-picture reply-face">
        <SenderAvatar from={from} />
      </span>
      <strong title={name}>{name}</strong>
      <time>{dateAndClock(creationDate, locale)}</time>
      <div>{isRecalled ? text('messageRecalled') : children}</div>
    </article>
  );
}

interface RepliesProps {
  /** The id of the message that is replied to. */
  id: string;
  channel: string;
}

/** All replies to a message, scrolled to the newest. */
export function CommentListView({ id, channel }: RepliesProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  // The store holds the replies to one message only. Until it has turned to this one, the list
  // stays empty instead of showing another's.
  const replies = useAppState(({ chat }) => (chat.originMsgId === id ? chat.commentList : undefined)) ?? [];
  const isEndWanted = useAppState(({ chat }) => chat.isCommentEndShown);
  const end = useRef<HTMLDivElement>(null);
  // The void keeps the result of the dispatch from React, which would take it for a clean-up
  // function.
  useEffect(() => void dispatch(initCommentList(id, channel)), [id, channel, dispatch]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each that comes
  useEffect(() => void (isEndWanted && end.current?.scrollIntoView()), [replies.length, isEndWanted]);
  return (
    <>
      <h3 className="rows-title">
        {text('replies')}
        {replies.length > 0 && ` (${replies.length})`}
      </h3>
      {replies.map(reply => (
        <Entry key={reply.id} message={reply}>
          <MessageText text={reply.content.text || `[${text('comment')}]`} mentions={reply.content.mentions} />
        </Entry>
      ))}
      <div ref={end} />
    </>
  );
}

/** Unsent replies by message, so that they are still there when its replies are shown again. */
const drafts = new Map<string, string>();
// The map outlives all footers, and nothing else empties it as a whole.
forEnterprise(() => drafts.clear());

/** The field for the next reply. */
export function CommentFooter({ id, channel }: RepliesProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const editor = useRef<Editor>(null);
  const channelType = useAppState(({ chat }) => chat.activeChannel?.type);
  // Read only when the footer is first drawn. To switch to another message's draft, it needs a new
  // key.
  const [value, setValue] = useState(() => drafts.get(id) ?? '');
  const change = (value: string) => {
    setValue(value);
    // Blanks alone don't count as a draft, and emptying the field removes the entry.
    if (value.trim()) drafts.set(id, value);
    else drafts.delete(id);
  };
  // Handed to sendMsg, which passes it the reply. Being a thunk, it reads the store at that time
  // and not when the user pressed the button.
  const add = (reply: Message) =>
    dispatch((dispatch, getState) => {
      const { originMsgId, commentList = [] } = getState().chat;
      // By then the store may have turned to another message, whose list must not get this reply.
      // Otherwise the end is asked for, too, which scrolls the new reply into view.
      if (originMsgId === id)
        dispatch({ type: 'UPDATE_COMMENTS', commentList: [...commentList, reply], isCommentEndShown: true });
    });
  const send = () => {
    // One text can give several outgoing parts, and each becomes a reply of its own. Parts with a
    // picture are passed over.
    for (const written of outgoingOf(piecesIn(value)))
      if (!('picture' in written))
        void dispatch(
          sendMsg({ type: 'comment/text-plain', ...written, message: id, channelType }, channel, undefined, add),
        );
    // Doesn't wait for the server. The empty value also deletes the draft and, through the input's
    // effect, clears the editor.
    change('');
  };
  return (
    <div className="reply-editor">
      <CommentMentionInput
        inputRef={editor}
        value={value}
        placeholder={text('enterMessage')}
        onChange={change}
        onSend={send}
      />
      <EmojiSelector onSelect={name => editor.current?.insert({ type: 'emoji', name })} />
      <Button type="primary" disabled={!value.trim()} onClick={send}>
        {text('send')}
      </Button>
    </div>
  );
}
