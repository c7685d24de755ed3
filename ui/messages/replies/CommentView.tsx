/*
 * Keeps the choice of the shown replies in the window's address rather than in the store. The hook
 * turns the address into props for the view, and leaving just empties the address, which makes the
 * hook return undefined.
 */
import { Button } from 'antd';
import { useSyncExternalStore } from 'react';
import { BackIcon } from '../../icons';
import { useText } from '../../texts';
import { CommentFooter, CommentListView } from './Replies';

/**
 * Stands outside the hook to stay the same function, since a new one would be subscribed again
 * with each drawing.
 */
const watchAddress = (run: () => void) => {
  addEventListener('hashchange', run);
  return () => removeEventListener('hashchange', run);
};

/** Reads the replies' address at the end of the window's: "/commentview/MESSAGE/CONVERSATION/SENDER". */
export function useCommentRoute() {
  const address = useSyncExternalStore(watchAddress, () => location.hash);
  // "#/channel/a/commentview/m1/a/Ann" gives message m1, channel a and sender Ann. Only the sender
  // may be empty.
  const [, message, channel, sender] = /\/commentview\/([^/]+)\/([^/]+)\/([^/]*)$/.exec(address) ?? [];
  return message && channel ? { message, channel, sender: decodeURIComponent(sender ?? '') } : undefined;
}

/** Shows the replies to a message in place of the conversation's messages. */
export function CommentView({ message, channel, sender }: NonNullable<ReturnType<typeof useCommentRoute>>) {
  const text = useText();
  const leave = () => {
    location.hash = '';
  };
  // The footer's key makes a new one for each message, which then starts with that message's
  // draft.
  return (
    <section className="comment-view" aria-label={text('replyDetails')}>
      <header className="page-head">
        <Button type="text" aria-label={text('back')} icon={<BackIcon width={20} color="--Ic04" />} onClick={leave} />
        <h3>{`${text('replyDetails')} · ${sender}`}</h3>
      </header>
      <div className="reply-exchange">
        <CommentListView id={message} channel={channel} />
      </div>
      <CommentFooter key={message} id={message} channel={channel} />
    </section>
  );
}
