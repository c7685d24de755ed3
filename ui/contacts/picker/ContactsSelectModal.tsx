import type { ContactRow } from '../../../shared/records';
import { database } from '../../services/database';
import type { DialogProps } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { ContactsService } from '../../services/people';
import { getUid } from '../../services/session';
import { Toast } from '../../services/toast';
import { useAppDispatch } from '../../store';
import { createChatChannel } from '../../store/chat/createChatChannel';
import { addGroupMember } from '../../store/chat/groupActions';
import { useText } from '../../texts';
import { useOwnText } from '../texts';
import { useGroupMemberLimit } from '../useGroupMemberLimit';
import type { Choice } from './choices';
import { SelectUserBaseModalView } from './SelectUserBaseModalView';
import { useDirectoryChoices } from './useDirectoryChoices';

interface ContactsSelectModalProps {
  title: string;
  /** The ids of people who are members already. */
  fixed?: readonly string[];
  /** The highest number of people, including those who are members already. */
  limit?: number;
  hasStrip?: boolean;
  confirmTitleOf?(chosen: readonly Choice[]): string;
  /** The dialog is disabled until this has ended. */
  onChoose(people: ContactRow[]): unknown;
  onClose(): void;
}

/**
 * Lets the user choose people from the whole directory. A chosen department stands for everybody in it and below it.
 */
function ContactsSelectModal({ fixed = [], limit, onChoose, onClose, ...looks }: ContactsSelectModalProps) {
  const text = useText();
  const ownText = useOwnText();
  const choices = useDirectoryChoices();

  const choose = async (chosen: readonly Choice[]) => {
    const departments = chosen.flatMap(row => ('dept' in row ? row.dept.id : []));
    const below = departments.length
      ? await database.query('findAllContactsByOrgIds', { orgIds: departments, limit: limit && limit + 1 })
      : [];
    const ids = new Set([
      ...chosen.flatMap(row => ('person' in row ? row.person.id : [])),
      ...below.map(({ id }) => id),
    ]);
    if (limit && new Set([...ids, ...fixed]).size > limit)
      return Toast.show(text('groupMemberLimitNotice', { groupMemberLimit: limit }));
    for (const id of fixed) ids.delete(id);
    if (ids.size) return onChoose(await ContactsService.findByIds(...ids));
    Toast.show(ownText('nobodyToAdd'));
    onClose();
  };
  const confirm = (chosen: readonly Choice[]) =>
    choose(chosen).catch(error => {
      logger.error('ContactsSelectModal', error);
      Toast.showTextWithKey('errorOccurred');
    });

  return (
    <SelectUserBaseModalView
      {...looks}
      choices={choices}
      fixed={fixed}
      hasSelectAll
      onConfirm={confirm}
      onClose={onClose}
    />
  );
}

export function ChoosePeopleModal({ input, close }: DialogProps<'choosePeople'>) {
  const { mode = 'select', addMember, ...looks } = input;
  const text = useText();
  const dispatch = useAppDispatch();
  const titles = {
    select: () => text('sure'),
    'create-channel': ({ length }: readonly Choice[]) => text(length === 1 ? 'newChat' : 'newGroupChat'),
    'add-group-member': () => text('joinGroupChat'),
  };
  const choose = async (people: ContactRow[]) => {
    if (mode === 'create-channel' && !(await dispatch(createChatChannel(people)))) return;
    if (mode === 'add-group-member') await addMember?.(people);
    close(people);
  };
  return <ContactsSelectModal {...looks} confirmTitleOf={titles[mode]} onChoose={choose} onClose={close} />;
}

/** Starts a conversation. For one person it opens the existing one, for several it creates a group. */
export function CreateChatModal({ close }: DialogProps<'createChat'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const create = async (people: ContactRow[]) => {
    await dispatch(createChatChannel(people));
    close();
  };
  return (
    <ContactsSelectModal
      title={text('newGroupChat')}
      fixed={[getUid()]}
      limit={useGroupMemberLimit()}
      onChoose={create}
      onClose={close}
    />
  );
}

/** Adds people to a conversation. For a direct conversation it creates a new group with both and the chosen people. */
export function AddMembersModal({ input: { channel }, close }: DialogProps<'addMembers'>) {
  const text = useText();
  const dispatch = useAppDispatch();
  const add = async (people: ContactRow[]) => {
    if (channel.type === 'GROUP')
      await dispatch(
        addGroupMember(
          channel,
          people.map(({ id }) => id),
        ),
      );
    else await dispatch(createChatChannel([...people, ...(await ContactsService.findByIds(...channel.members))]));
    close();
  };
  return (
    <ContactsSelectModal
      title={text('selectContacts')}
      fixed={channel.members}
      limit={useGroupMemberLimit()}
      onChoose={add}
      onClose={close}
    />
  );
}
