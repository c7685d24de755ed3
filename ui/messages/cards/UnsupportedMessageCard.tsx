import type { Message } from '../../../shared/records';
import { useText } from '../../texts';
import { useOwnText } from './texts';

/** The back end keeps what is too large to be a message as one that is "oversized". */
const kinds: Partial<Record<string, 'newMessage' | 'oversized'>> = { '': 'newMessage', 'text/oversized': 'oversized' };

/** Stands for a message of a type that this version doesn't know, of none at all, or that only phones can show. */
export function UnsupportedMessageCard({ message, isForPhones }: { message?: Message; isForPhones?: boolean }) {
  const text = useText();
  const ownText = useOwnText();
  const kind = ownText(kinds[message?.type ?? 'none'] ?? 'unknownType');
  return <div className="message-text">{isForPhones ? text('not_support_yet') : kind}</div>;
}
