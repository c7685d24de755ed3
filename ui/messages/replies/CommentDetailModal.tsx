import type { DialogProps } from '../../services/dialogs';
import { useText } from '../../texts';
import { Dialog } from '../../widgets/Dialog';
import { MessageBody } from '../cards';
import { CommentFooter, CommentListView, Entry } from './Replies';

/** A message with all that was answered to it, and room for one more answer. */
export function CommentDetailModal({ input: { message }, close }: DialogProps<'replies'>) {
  const text = useText();
  return (
    <Dialog open width={440} footer={null} title={text('reply_details')} onCancel={() => close()}>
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
