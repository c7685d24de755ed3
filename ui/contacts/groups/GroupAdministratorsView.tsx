import { Button } from 'antd';
import { useMemo, useState } from 'react';
import { StartGroupChatIcon } from '../../icons';
import { openDialog } from '../../services/dialogs';
import { useDirectoryName, useNameDetails } from '../../services/people';
import { type ActiveChannel, type MemberDisplayItem, useAppDispatch, useAppState } from '../../store';
import { deleteAdministrator } from '../../store/chat/groupActions';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { SubPage } from './pages';

interface AdministratorProps {
  person: MemberDisplayItem;
  /** Tells them from others with the same name. */
  detail?: string;
  /** Set while any administrator is being removed. */
  isWorking: boolean;
  isLeaving: boolean;
  onRemove(): void;
}

function Administrator({ person, detail, isWorking, isLeaving, onRemove }: AdministratorProps) {
  const text = useText();
  const name = useDirectoryName()(person);
  return (
    <li className="member-row">
      <span className="row-picture member-face">
        <Avatar userId={person.id} username={person.display} onClick={null} />
      </span>
      <span title={name}>
        {name}
        {detail && <small>{detail}</small>}
      </span>
      <Button
        size="small"
        disabled={isWorking}
        loading={isLeaving}
        aria-label={`${text('remove')} ${name}`}
        onClick={onRemove}
      >
        {text('remove')}
      </Button>
    </li>
  );
}

/** Lists the administrators, whom the owner can add and remove. */
export function GroupAdministratorsView({ channel, onBack }: { channel: ActiveChannel; onBack(): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const [leaving, setLeaving] = useState<string>();
  const members = useAppState(({ chat }) => chat.membersDisplay);
  const { owner, administrators } = channel;
  const people = useMemo(
    () => members?.filter(({ id }) => id !== owner && administrators?.includes(id)) ?? [],
    [members, owner, administrators],
  );
  const details = useNameDetails(people);
  const remove = async (id: string) => {
    setLeaving(id);
    await dispatch(deleteAdministrator(channel, [id]));
    setLeaving(undefined);
  };
  const add = () => void openDialog('addAdministrators', { channel: { members: [], administrators: [], ...channel } });
  return (
    <SubPage title={text('administrators')} onBack={onBack}>
      <button type="button" className="detail-row detail-add" onClick={add}>
        <StartGroupChatIcon width={16} height={16} color="--Ic08" />
        {text('addAdministrators')}
      </button>
      <ul className="member-rows">
        {people.map(person => (
          <Administrator
            key={person.id}
            person={person}
            detail={details.get(person.id)}
            isWorking={leaving !== undefined}
            isLeaving={leaving === person.id}
            onRemove={() => void remove(person.id)}
          />
        ))}
      </ul>
    </SubPage>
  );
}
