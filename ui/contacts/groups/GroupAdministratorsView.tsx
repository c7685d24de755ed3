import { Button } from 'antd';
import { useState } from 'react';
import { StartGroupChatIcon } from '../../icons';
import { openDialog } from '../../services/dialogs';
import { usePerson } from '../../services/people';
import { type ActiveChannel, useAppDispatch } from '../../store';
import { deleteAdministrator } from '../../store/chat/groupActions';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { useDirectoryName } from '../useDirectoryName';
import { SubPage } from './pages';

interface AdministratorProps {
  id: string;
  /** Somebody is being removed. */
  isWorking: boolean;
  isLeaving: boolean;
  onRemove(): void;
}

function Administrator({ id, isWorking, isLeaving, onRemove }: AdministratorProps) {
  const text = useText();
  const name = useDirectoryName()(usePerson(id));
  return (
    <li className="member-row">
      <span className="row-picture member-face">
        <Avatar userId={id} username={name} onClick={null} />
      </span>
      <span title={name}>{name}</span>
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

/** Whom the owner has made administrators. */
export function GroupAdministratorsView({ channel, onBack }: { channel: ActiveChannel; onBack(): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const [leaving, setLeaving] = useState<string>();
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
        {text('addadministrators')}
      </button>
      <ul className="member-rows">
        {channel.administrators
          ?.filter(id => id !== channel.owner)
          .map(id => (
            <Administrator
              key={id}
              id={id}
              isWorking={leaving !== undefined}
              isLeaving={leaving === id}
              onRemove={() => void remove(id)}
            />
          ))}
      </ul>
    </SubPage>
  );
}
