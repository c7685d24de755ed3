import { useAppState } from '../../store';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { useOwnText } from '../texts';
import { ROW } from './DepartmentView';
import { PersonRow } from './PersonRow';

/** The people whose cards the user opens most. */
export function TopContacts() {
  const text = useText();
  const ownText = useOwnText();
  const people = useAppState(({ contacts }) => contacts.topContacts);
  return (
    <div className="directory-page">
      <header className="page-head">
        <h2>{text('topContacts')}</h2>
      </header>
      <ListFaces
        state={people ? 'success' : 'start'}
        isEmpty={!people?.length}
        emptyText={ownText('noTopContacts')}
        height={ROW}
      >
        {people?.map(person => (
          <PersonRow key={person.id} person={person} />
        ))}
      </ListFaces>
    </div>
  );
}
