import type { Message } from '../../../shared/records';
import { useMessageSummary } from '../../services/messages';
import { useSenderName } from '../../services/people';
import { HighlightText } from '../../widgets/HighlightText';

/** A message among others in one line: its sender, and what it says. */
export function SummaryLine({ message }: { message: Message }) {
  const summary = useMessageSummary(message);
  const sender = useSenderName(message.from);
  return <HighlightText text={[sender, summary].filter(Boolean).join('：')} renderEmoji />;
}
