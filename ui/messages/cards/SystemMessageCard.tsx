import { openDialog } from '../../services/dialogs';
import { useNames } from '../../services/messages';
import { useText } from '../../texts';
import type { CardProps } from './card';
import { COMMA, eventLine, type NamedUser } from './groupEvents';
import './SystemMessageCard.css';

function SystemMessageUserName({ id, name, end }: NamedUser & { end: string }) {
  if (!id) return name + end;
  return (
    <span className="system-message-name">
      <button type="button" onClick={({ clientX: x, clientY: y }) => void openDialog('visitCard', { id, x, y })}>
        {name}
      </button>
      {end}
    </span>
  );
}

/** A line about something that has happened in a group. */
export function SystemMessageCard({ message }: CardProps<'text/system'>) {
  const text = useText();
  const line = useNames(nameOf => eventLine(message, text, nameOf));
  if (!line.length) return null;
  return (
    <p className="system-message">
      {line.map((part, place) => {
        if (typeof part === 'string') return part === COMMA ? '' : part;
        // biome-ignore lint/suspicious/noArrayIndexKey: parts of one sentence
        return <SystemMessageUserName key={place} {...part} end={line[place + 1] === COMMA ? COMMA : ''} />;
      })}
    </p>
  );
}
