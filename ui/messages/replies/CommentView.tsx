import { Button } from 'antd';
import { useSyncExternalStore } from 'react';
import { BackIcon } from '../../icons';
import { useText } from '../../texts';
import { CommentFooter, CommentListView } from './Replies';

const watchAddress = (run: () => void) => {
  addEventListener('hashchange', run);
  return () => removeEventListener('hashchange', run);
};

/** The end of the window's address that leads to the replies to a message: "/commentview/MESSAGE/CONVERSATION/SENDER". */
export function useCommentRoute() {
  const address = useSyncExternalStore(watchAddress, () => location.hash);
  const [, msgmid, msgcid, sender] = /\/commentview\/([^/]+)\/([^/]+)\/([^/]*)$/.exec(address) ?? [];
  return msgmid && msgcid ? { msgmid, msgcid, sender: decodeURIComponent(sender ?? '') } : undefined;
}

/** The replies to a message as a page, in place of its conversation's messages. */
export function CommentView({ msgmid, msgcid, sender }: NonNullable<ReturnType<typeof useCommentRoute>>) {
  const text = useText();
  const leave = () => {
    location.hash = '';
  };
  return (
    <section className="comment-view" aria-label={text('reply_details')}>
      <header className="page-head">
        <Button
          type="text"
          aria-label={text('navBack')}
          icon={<BackIcon width={20} color="--Ic04" />}
          onClick={leave}
        />
        <h3>{`${text('reply_details')} · ${sender}`}</h3>
      </header>
      <div className="reply-exchange">
        <CommentListView id={msgmid} channel={msgcid} />
      </div>
      <CommentFooter key={msgmid} id={msgmid} channel={msgcid} />
    </section>
  );
}
