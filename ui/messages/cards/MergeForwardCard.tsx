import { useMemo } from 'react';
import { messagesIn } from '../../services/messages';
import { WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';
import type { CardProps } from './card';
import { SummaryLine } from './SummaryLine';
import './cardFrame.css';
import './MergeForwardCard.css';

/** How many of its messages the card shows. */
const SHOWN = 3;

/** Several messages that were forwarded as one. */
export function MergeForwardCard({ message }: CardProps<'extended/complex-message'>) {
  const text = useText();
  const messages = useMemo(() => {
    const { content, channel, id } = message;
    return messagesIn(content.messageList, channel, id).sort((a, b) => a.creationDate - b.creationDate);
  }, [message]);
  return (
    <button
      type="button"
      className="card-frame merge-forward-card"
      onClick={() => void WindowManager.open('complexMessageWindow', message)}
    >
      <strong>{text('chatHistory')}</strong>
      {messages.slice(0, SHOWN).map(one => (
        <span key={one.id} dir="auto">
          <SummaryLine message={one} />
        </span>
      ))}
      <small>{text('chatHistory')}</small>
    </button>
  );
}
