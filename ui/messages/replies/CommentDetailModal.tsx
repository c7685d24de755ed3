/*
 * Joins the parts from Replies in a dialog. The message is drawn as an entry like its replies, so
 * its body, too, gives way to a note once it is recalled. List and field must get the same id and
 * channel to work together through the store.
 */
import type { DialogProps } from '../../services/dialogs';
import { useText } from '../../texts';
import { Dialog } from '../../widgets/Dialog';
import { MessageBody } from '../cards';
import { CommentFooter, CommentListView, Entry } from './Replies';

/** A message with all replies to it, and a field for a new one. */
export function CommentDetailModal({ input: { message }, close }: DialogProps<'replies'>) {
  const text = useText();
  return (
    <Dialog open width={440} footer={null} title={text('replyDetails')} onCancel={() => close()}>
      <div className="reply-exchange">
        <Entry message={message}>
          <MessageBody message={message} place="quote" />
        </Entry>
        <CommentListView id={message.id} channel={message.channel} />
      </div>
      <CommentFooter id={message.id} channel={message.channel} />
    </Dialog>
  );
}
