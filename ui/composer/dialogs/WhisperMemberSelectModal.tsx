/*
 * Lists the members whose names match the search, and keeps the chosen people in a state of its
 * own until they are confirmed. Mouse and keyboard both end in `toggle`: the checkboxes call it
 * directly, the keys through `useChoice`. The focus stays in the search field meanwhile, so the
 * active row is marked by a class and scrolled into view.
 */
import { Checkbox, type InputRef } from 'antd';
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { type ChannelUser, EVERYBODY } from '../../../shared/records';
import { useNamesakes } from '../../services/people';
import type { MemberDisplayItem } from '../../store';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { DialogBox } from '../../widgets/DialogBox';
import { FaceText } from '../../widgets/ListFaces';
import { SearchInput } from '../../widgets/SearchInput';
import { useSpokenRow } from '../../widgets/useSpokenRow';
import { useChoice, useMembers } from '../editor';
import './dialogs.css';

type Recipient = Pick<ChannelUser, 'id' | 'name'>;

interface WhisperMemberSelectModalProps {
  /** The people who are chosen so far. */
  selectedUsers: readonly Recipient[];
  /**
   * Gets the whole new choice, not only what was added. It can't be empty, since the button is
   * disabled then.
   */
  onConfirm(users: Recipient[]): void;
  onClose(): void;
}

/** Lets the user choose the members of a group who may read a text. */
export function WhisperMemberSelectModal({ selectedUsers, onConfirm, onClose }: WhisperMemberSelectModalProps) {
  const text = useText();
  const [keyword, setKeyword] = useState('');
  // Only the start value comes from outside. Closing without confirming leaves the parent's choice
  // as it was, and later changes of `selectedUsers` don't arrive here.
  const [selected, setSelected] = useState([...selectedUsers]);
  const members = useMembers();
  // One matching name is enough, and case counts: "nn" finds Anna, but "an" doesn't. An empty
  // keyword fits every name. People who are chosen stay so when the search hides them.
  const shown = useMemo(
    () => members.filter(({ id, names }) => id !== EVERYBODY && names.some(name => name.includes(keyword))),
    [members, keyword],
  );
  const details = useNamesakes(shown);
  const search = useRef<InputRef>(null);
  // Compares ids, because two members may share a name. With A and B chosen, toggling A leaves B,
  // and toggling A again gives B, A: whoever is added goes to the end.
  const toggle = ({ id, display }: MemberDisplayItem) => {
    setSelected(selected =>
      selected.some(user => user.id === id)
        ? selected.filter(user => user.id !== id)
        : [...selected, { id, name: display }],
    );
    search.current?.select(); // so that the next name takes the place of this one
  };
  const choice = useChoice(shown, keyword, toggle);
  const list = useRef<VirtuosoHandle>(null);
  const active = choice.list.selected;
  // Follows the active row, which the keys can move out of sight. There is no list to scroll while
  // nobody matches.
  useLayoutEffect(() => list.current?.scrollIntoView({ index: active }), [active]);
  // The id is undefined if the search finds nobody.
  const spoken = useSpokenRow(shown[active]?.id);

  return (
    <DialogBox
      title={text('whisper')}
      isConfirmDisabled={!selected.length}
      onConfirm={() => onConfirm(selected)}
      onClose={onClose}
    >
      <div
        onKeyDownCapture={(event: KeyboardEvent) => {
          // Heard in the capture phase, before the search field gets the key. A key that the
          // choice has used loses its default effect, and all others go on to the field as typing.
          if (choice.onKey(event.nativeEvent)) event.preventDefault();
        }}
      >
        <SearchInput setInputRef={search} placeholder={text('searchGroupMember')} onChange={setKeyword} />
        <div className="whisper-select-list">
          {shown.length ? (
            <Virtuoso
              ref={list}
              id={spoken.list}
              tabIndex={-1} // the keyboard stays in the search field: Enter here would undo the last choice
              data={shown}
              fixedItemHeight={48}
              itemContent={(index, member) => (
                <Checkbox
                  id={spoken.idOf(member.id)}
                  className={`whisper-member ${index === active ? 'whisper-active' : ''}`}
                  tabIndex={-1}
                  checked={selected.some(user => user.id === member.id)}
                  onChange={() => toggle(member)}
                >
                  <span className="row-picture whisper-picture" aria-hidden>
                    <Avatar userId={member.id} username={member.display} onClick={null} />
                  </span>
                  <span className="whisper-name" title={member.display}>
                    <bdi>{member.display}</bdi>
                    {details.has(member.id) && <small>{details.get(member.id)}</small>}
                  </span>
                </Checkbox>
              )}
            />
          ) : (
            <FaceText text={text('noResultsYet')} />
          )}
        </div>
      </div>
    </DialogBox>
  );
}
