import { useMemo, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { useDirectoryName, useNameDetails } from '../../services/people';
import { getSearchGroupMembers } from '../../services/utils/members';
import { type ActiveChannel, type MemberDisplayItem, useAppState } from '../../store';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { FaceText } from '../../widgets/ListFaces';
import { SearchInput } from '../../widgets/SearchInput';
import { PersonPresence } from '../PersonPresence';
import { showMember } from './MemberTiles';
import { membersOf } from './members';
import { SubPage } from './pages';

interface MemberProps {
  channel: ActiveChannel;
  member: MemberDisplayItem;
  /** Tells them from others with the same name. */
  detail?: string;
}

function Member({ channel, member, detail }: MemberProps) {
  const text = useText();
  const { id } = member;
  const name = useDirectoryName()(member);
  const role = id === channel.owner ? 'groupLeader' : channel.administrators?.includes(id) && 'administrators';
  return (
    <div className="member-row">
      <span className="row-picture member-face">
        <Avatar userId={id} username={name} onClick={showMember(channel, id)} />
      </span>
      <span title={name}>
        {name}
        {detail && <small>{detail}</small>}
      </span>
      <PersonPresence id={id} />
      {role && <span className="member-role">{text(role)}</span>}
    </div>
  );
}

/** All members of a group. Only the visible rows are drawn and loaded. */
export function GroupAllMembersView({ channel, onBack }: { channel: ActiveChannel; onBack(): void }) {
  const text = useText();
  const mentionable = useAppState(({ chat }) => chat.membersDisplay);
  const members = useMemo(() => membersOf(mentionable), [mentionable]);
  const details = useNameDetails(members);
  const [keyword, setKeyword] = useState('');
  const shown = (keyword && getSearchGroupMembers(members, keyword)) || members;
  return (
    <SubPage title={text('groupMembers')} onBack={onBack}>
      <SearchInput placeholder={text('searchGroupMember')} onChange={setKeyword} />
      {shown.length ? (
        <Virtuoso
          className="detail-scroll"
          data={shown}
          fixedItemHeight={52}
          initialItemCount={Math.min(shown.length, 15)}
          computeItemKey={(_, { id }) => id}
          itemContent={(_, member) => <Member channel={channel} member={member} detail={details.get(member.id)} />}
        />
      ) : (
        <FaceText text={text('noResultsYet')} />
      )}
    </SubPage>
  );
}
