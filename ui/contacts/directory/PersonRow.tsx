import type { MouseEvent } from 'react';
import type { ContactRow } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { Avatar } from '../../widgets/Avatar';
import { PersonPresence } from '../PersonPresence';

/** A person in one of the lists. A click shows their card. */
export function PersonRow({ person: { id, name, name_global, office } }: { person: ContactRow }) {
  const showCard = ({ clientX: x, clientY: y }: MouseEvent) => void openDialog('visitCard', { id, x, y });
  return (
    <button type="button" className="row-button directory-row" onClick={showCard}>
      <span className="row-picture directory-picture" aria-hidden>
        <Avatar userId={id} username={name ?? ''} onClick={null} />
      </span>
      <span className="directory-text">
        <span>
          <span className="directory-name">{name}</span>
          {name_global && <small>{name_global}</small>}
          <PersonPresence id={id} />
        </span>
        {office && <small>{office}</small>}
      </span>
    </button>
  );
}
