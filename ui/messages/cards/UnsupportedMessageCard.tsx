import type { Message } from '../../../shared/records';
import { useText } from '../../texts';
import type { CardProps } from './card';
import { useOwnText } from './texts';

/** The back end keeps what is too large to be a message as one that is "oversized". */
const kinds: Partial<Record<string, 'newMessage' | 'oversized'>> = { '': 'newMessage', 'text/oversized': 'oversized' };

interface UnsupportedMessageCardProps extends Partial<Pick<CardProps<never>, 'place'>> {
  message?: Message;
  isForPhones?: boolean;
}

/** Stands for a message of a type that this version doesn't know, of none at all, or that only phones can show. */
export function UnsupportedMessageCard({ message, isForPhones, place }: UnsupportedMessageCardProps) {
  const text = useText();
  const ownText = useOwnText();
  const kind = kinds[message?.type ?? 'none'];
  const isInHistory = place === 'history' || place === 'merged';
  const unknown = isInHistory ? text('unknown_msg_type') : ownText('unknownType');
  return <div className="message-text">{isForPhones ? text('not_support_yet') : kind ? ownText(kind) : unknown}</div>;
}
