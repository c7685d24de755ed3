import type { MouseEvent } from 'react';
import { VirtuosoGrid } from 'react-virtuoso';
import { openDialog } from '../../services/dialogs';
import { useDirectoryName } from '../../services/people';
import { useSession } from '../../services/session';
import { getSearchGroupMembers } from '../../services/utils/members';
import type { ActiveChannel, MemberDisplayItem } from '../../store';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import { useOwnText } from '../texts';
import { useGroupMemberLimit } from '../useGroupMemberLimit';
import { roleOf } from './roles';

/** How many members are shown without a search. */
const MOST = 14;

/** Shows a member's card. The staff of service accounts have none. */
export const showMember = ({ serviceId }: ActiveChannel, id: string) =>
  serviceId ? null : ({ clientX: x, clientY: y }: MouseEvent) => void openDialog('visitCard', { id, x, y });

function MemberTile({ channel, member }: { channel: ActiveChannel; member: MemberDisplayItem }) {
  const ownText = useOwnText();
  const name = useDirectoryName()(member);
  const badge = member.id === channel.owner ? 'leader' : channel.administrators?.includes(member.id) && 'administrator';
  return (
    <div className="member-tile">
      <span className="row-picture member-face">
        <Avatar userId={member.id} username={name} onClick={showMember(channel, member.id)} />
      </span>
      {channel.type === 'GROUP' && badge && <small className="member-role">{ownText(badge)}</small>}
      <span title={name}>{name}</span>
    </div>
  );
}

function SignTile({ title, sign, onClick }: { title: string; sign: string; onClick(): void }) {
  return (
    <button type="button" className="member-tile" onClick={onClick}>
      <span className="row-picture member-face member-sign">
        <svg viewBox="0 0 40 40" aria-hidden="true">
          <path d={sign} />
        </svg>
      </span>
      <span>{title}</span>
    </button>
  );
}

interface MemberTilesProps {
  channel: ActiveChannel;
  members: readonly MemberDisplayItem[];
  keyword: string;
}

/** The first members of a group, or the results of a search, with buttons to add and remove people. */
export function MemberTiles({ channel, members, keyword }: MemberTilesProps) {
  const text = useText();
  const hasContacts = useSession(({ config }) => Boolean(config.enable_contacts));
  const limit = useGroupMemberLimit() ?? 0;
  const isGroup = channel.type === 'GROUP';
  const { me, isManager } = roleOf(channel);
  const others = isGroup ? members : members.filter(({ id }) => id !== me);
  const shown = keyword ? (getSearchGroupMembers([...others], keyword) ?? []) : others.slice(0, MOST);
  const canAdd = hasContacts && shown.length < limit && (isManager || !channel.admin_invite_only);
  const withPeople = { members: [], administrators: [], ...channel };
  const signs = [
    canAdd && (
      <SignTile
        key="add"
        title={text('add')}
        sign="M20 12v16M12 20h16"
        onClick={() => void openDialog('addMembers', { channel: withPeople })}
      />
    ),
    isGroup && isManager && (
      <SignTile
        key="remove"
        title={text('remove')}
        sign="M12 20h16"
        onClick={() => void openDialog('removeMembers', { channel: withPeople })}
      />
    ),
  ].filter(Boolean);
  const draw = (place: number) => {
    const member = shown[place];
    return member ? <MemberTile key={member.id} channel={channel} member={member} /> : signs[place - shown.length];
  };
  const count = shown.length + signs.length;
  if (!keyword) return <div className="member-tiles">{Array.from({ length: count }, (_, place) => draw(place))}</div>;
  // A search can find thousands, so only the visible ones are drawn.
  return (
    <VirtuosoGrid
      listClassName="member-tiles"
      totalCount={count}
      initialItemCount={Math.min(count, MOST)}
      itemContent={draw}
    />
  );
}
