import { openDialog } from '../../services/dialogs';
import { type ActiveChannel, useAppDispatch } from '../../store';
import { changeInvitePermission, silenceGroup } from '../../store/chat/groupActions';
import { useText } from '../../texts';
import { LinkRow, type PlaceProps, SubPage, SwitchRow } from './pages';
import { roleOf } from './roles';

interface GroupManagerViewProps extends PlaceProps {
  channel: ActiveChannel;
  onBack(): void;
}

/** The group's settings for its owner and administrators. */
export function GroupManagerView({ channel, onBack, from, onShow }: GroupManagerViewProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const transfer = () => void openDialog('transferGroup', { channel: { members: [], administrators: [], ...channel } });
  return (
    <SubPage title={text('groupManagement')} onBack={onBack}>
      {roleOf(channel).isOwner && (
        <>
          <LinkRow title={text('groupTransfer')} onClick={transfer} />
          <LinkRow
            title={text('administrators')}
            autoFocus={from === 'administrators'}
            onClick={() => onShow('administrators')}
          />
        </>
      )}
      <SwitchRow
        title={text('muteAll')}
        isOn={channel.silent}
        onChange={isOn => dispatch(silenceGroup(channel, isOn))}
      />
      <SwitchRow
        title={text('onlyAdministratorsInvite')}
        isOn={channel.admin_invite_only}
        onChange={isOn => dispatch(changeInvitePermission(channel, isOn))}
      />
    </SubPage>
  );
}
