import { Button } from 'antd';
import { useState } from 'react';
import type { DialogProps } from '../../services/dialogs';
import { useText } from '../../texts';
import { BaseModal } from '../../widgets/BaseModal';
import { MessageText } from './MessageText';
import './BurnAfterReadDetailModal.css';

const LEAVING_MS = 300;

/** Shows a message that is deleted after reading. Only its button closes it, so that it isn't lost by accident. */
export function BurnAfterReadDetailModal({ input: { message }, close }: DialogProps<'burnAfterRead'>) {
  const text = useText();
  const [isOpen, setOpen] = useState(true);
  const { content } = message;
  const leave = () => {
    setOpen(false);
    setTimeout(close, LEAVING_MS);
  };
  return (
    <BaseModal isOpen={isOpen} contentLabel={text('burnAfterReadingMessage')} className="burnt-message">
      <h2>{text('burnAfterReadingMessage')}</h2>
      <div className="burnt-message-text">
        <MessageText text={content.text ?? ''} mentions={content.mentions} />
      </div>
      <Button type="primary" onClick={leave}>
        {text('alreadyRead')}
      </Button>
    </BaseModal>
  );
}
