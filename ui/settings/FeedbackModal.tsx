import { Input } from 'antd';
import { useId, useState } from 'react';
import { alertManager } from '../services/alertManager';
import type { DialogProps } from '../services/dialogs';
import { logger } from '../services/logger';
import { UsageStatistics } from '../services/usageStatistics';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { useWork } from '../widgets/useWork';
import './dialogs.css';

/** Lets the user send a suggestion to the makers of the program. */
export function FeedbackModal({ close }: DialogProps<'feedback'>) {
  const text = useText();
  const id = useId();
  const [content, setContent] = useState('');
  const [contact, setContact] = useState('');

  async function send() {
    try {
      await UsageStatistics.sendFeedback(content, contact);
      close();
      alertManager.alert(text('feedbackSuccess'), 'info', { timeout: 1000 });
    } catch (error) {
      logger.warn('sendFeedback', error); // the text stays, so that the user can try again
      alertManager.alert(text('feedbackFailed'), 'error');
    }
  }
  const [isSending, commitFeedback] = useWork(() =>
    content.trim() ? send() : alertManager.alert(text('feedbackContentRequired'), 'warning', { timeout: 2000 }),
  );

  return (
    <DialogBox
      title={text('feedback')}
      width={520}
      confirmTitle={text('commit')}
      isWorking={isSending}
      isKept
      onConfirm={() => void commitFeedback()}
      onClose={() => close()}
    >
      <div className="feedback">
        <label htmlFor={id}>{text('feedback')}</label>
        <Input.TextArea
          id={id}
          autoSize={{ minRows: 5, maxRows: 12 }}
          placeholder={text('enterFeedback')}
          value={content}
          onChange={({ target }) => setContent(target.value)}
        />
        <label htmlFor={`${id}-contact`}>{text('contactInformation')}</label>
        <Input
          id={`${id}-contact`}
          placeholder={text('enterContactInformation')}
          value={contact}
          onChange={({ target }) => setContact(target.value)}
        />
      </div>
    </DialogBox>
  );
}
