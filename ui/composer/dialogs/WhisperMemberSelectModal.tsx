import { Checkbox } from 'antd';
import { useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { ChannelUser } from '../../../shared/records';
import { EVERYBODY } from '../../services/utils/mentions';
import type { MemberDisplayItem } from '../../store';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { DialogBox } from '../../widgets/DialogBox';
import { SearchInput } from '../../widgets/SearchInput';
import { useMembers } from '../editor';
import './dialogs.css';

type Recipient = Pick<ChannelUser, 'id' | 'name'>;

interface WhisperMemberSelectModalProps {
  /** Who gets the whisper so far. */
  selectedUsers: readonly Recipient[];
  onConfirm(users: Recipient[]): void;
  onClose(): void;
}

/** Asks which members of a group a text is for. */
export function WhisperMemberSelectModal({ selectedUsers, onConfirm, onClose }: WhisperMemberSelectModalProps) {
  const text = useText();
  const [keyword, setKeyword] = useState('');
  const [selected, setSelected] = useState([...selectedUsers]);
  const members = useMembers().filter(({ id }) => id !== EVERYBODY);
  const shown = members.filter(({ display }) => display.includes(keyword));
  const toggle = ({ id, display }: MemberDisplayItem) =>
    setSelected(selected =>
      selected.some(user => user.id === id)
        ? selected.filter(user => user.id !== id)
        : [...selected, { id, name: display }],
    );

  return (
    <DialogBox
      title={text('whisper_msg')}
      isConfirmDisabled={!selected.length}
      onConfirm={() => onConfirm(selected)}
      onClose={onClose}
    >
      <SearchInput placeholder={text('search_group_member')} onChange={setKeyword} />
      <Virtuoso
        className="whisper-select-list"
        style={{ height: 320 }}
        data={shown}
        fixedItemHeight={48}
        itemContent={(_, member) => (
          <Checkbox
            className="whisper-member"
            checked={selected.some(user => user.id === member.id)}
            onChange={() => toggle(member)}
          >
            <span className="row-picture whisper-picture" aria-hidden>
              <Avatar userId={member.id} username={member.display} onClick={null} />
            </span>
            <span className="whisper-name" title={member.display}>
              {member.display}
            </span>
          </Checkbox>
        )}
      />
    </DialogBox>
  );
}
