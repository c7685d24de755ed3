import type { Message } from '../../../shared/records';
import { useText } from '../../texts';
import { useCardText } from './texts';

/** Stands for a message of a type that this version doesn't know, of none at all, or that only phones can show. */
export function UnsupportedMessageCard({ message, isForPhones }: { message?: Message; isForPhones?: boolean }) {
  const text = useText();
  const ownText = useCardText();
  const kind = ownText(message && !message.type ? 'newMessage' : 'unknownType');
  return <div className="message-text">{isForPhones ? text('not_support_yet') : kind}</div>;
}
