import { openDialog } from '../../services/dialogs';
import { useNames } from '../../services/messages';
import { useText } from '../../texts';
import type { CardProps } from './card';
import { eventLine, type NamedUser } from './groupEvents';
import './SystemMessageCard.css';

function SystemMessageUserName({ id, name }: NamedUser) {
  if (!id) return name;
  return (
    <button type="button" onClick={({ clientX: x, clientY: y }) => void openDialog('visitCard', { id, x, y })}>
      {name}
    </button>
  );
}

/** A line about something that has happened in a group. */
export function SystemMessageCard({ message }: CardProps<'text/system'>) {
  const text = useText();
  const line = useNames(nameOf => eventLine(message, text, nameOf));
  if (!line.length) return null;
  return (
    <p className="system-message">
      {line.map((part, place) =>
        // biome-ignore lint/suspicious/noArrayIndexKey: parts of one sentence
        typeof part === 'string' ? part : <SystemMessageUserName key={place} {...part} />,
      )}
    </p>
  );
}
