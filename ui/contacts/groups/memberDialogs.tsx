/** Dialogs that choose among the members of a group. */
import { type DialogProps, openDialog } from '../../services/dialogs';
import { useDirectoryName } from '../../services/people';
import { useAppDispatch } from '../../store';
import { addAdministrator, deleteGroupMember, transferGroup } from '../../store/chat/groupActions';
import { useText } from '../../texts';
import type { Person } from '../picker/choices';
import { SelectUserBaseModalView } from '../picker/SelectUserBaseModalView';
import { useMemberChoices } from '../picker/useMemberChoices';
import { roleOf } from './roles';

interface MemberSelectModalProps {
  title: string;
  selectedTitle?: string;
  isSingle?: boolean;
  isLetterSort?: boolean;
  members: readonly string[];
  /** Resolves with false if the user has changed their mind. */
  onChoose(people: readonly Person[]): Promise<unknown>;
  close(): void;
}

function MemberSelectModal({ members, onChoose, close, ...looks }: MemberSelectModalProps) {
  const choices = useMemberChoices(members);
  const choose = async (people: readonly Person[]) => {
    if ((await onChoose(people)) !== false) close();
  };
  return (
    <SelectUserBaseModalView
      {...looks}
      choices={choices}
      onConfirm={chosen => choose(chosen.flatMap(row => ('person' in row ? row.person : [])))}
      onClose={close}
    />
  );
}

const idsOf = (people: readonly Person[]) => people.map(({ id }) => id);

/** Lets the user remove members. Administrators can't remove each other or the owner. */
export function GroupMemberRemoveModal({ input: { channel }, close }: DialogProps<'removeMembers'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { me, isOwner } = roleOf(channel);
  const kept = isOwner ? [me] : [me, channel.owner, ...channel.administrators];
  return (
    <MemberSelectModal
      title={text('removeGroupMembers')}
      selectedTitle={text('selectContacts')}
      members={channel.members.filter(id => !kept.includes(id))}
      onChoose={async people => void (await dispatch(deleteGroupMember(channel, idsOf(people))))}
      close={close}
    />
  );
}

export function GroupAdministratorAddModal({ input: { channel }, close }: DialogProps<'addAdministrators'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { me } = roleOf(channel);
  return (
    <MemberSelectModal
      title={text('selectAdministrators')}
      isLetterSort
      members={channel.members.filter(id => id !== me && !channel.administrators.includes(id))}
      onChoose={async people => void (await dispatch(addAdministrator(channel, idsOf(people))))}
      close={close}
    />
  );
}

export function GroupOwnerTransferModal({ input: { channel }, close }: DialogProps<'transferGroup'>) {
  const text = useText();
  const nameOf = useDirectoryName();
  const dispatch = useAppDispatch();
  const transfer = async ([person]: readonly Person[]) => {
    if (!person) return false;
    const title = text('groupTransferConfirm', { name: nameOf(person) });
    const work = async () => void (await dispatch(transferGroup(channel, person.id)));
    return (await openDialog('confirm', { title, work, danger: true })) ?? false;
  };
  return (
    <MemberSelectModal
      title={text('selectNewOwner')}
      isSingle
      isLetterSort
      members={channel.members.filter(id => id !== channel.owner)}
      onChoose={transfer}
      close={close}
    />
  );
}
