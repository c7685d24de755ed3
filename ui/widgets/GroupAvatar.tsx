import { memo } from 'react';
import type { ChannelUser } from '../../shared/records';
import { logger } from '../services/logger';
import { Avatar } from './Avatar';
import './GroupAvatar.css';

/** The classes that place the first four members, by how many there are. */
const CELLS = [
  [],
  ['place-whole'],
  ['place-left', 'place-right'],
  ['place-left', 'place-right-top', 'place-right-bottom'],
  ['place-left-top', 'place-right-top', 'place-left-bottom', 'place-right-bottom'],
];

/** A group's picture, made of its members' pictures. It is only drawn again when `members` is another list. */
export const GroupAvatar = memo(function GroupAvatar({
  members,
}: {
  members?: readonly Pick<ChannelUser, 'id' | 'name'>[];
}) {
  if (!members)
    return (
      <svg className="group-avatar default-avatar" viewBox="0 0 40 40" aria-hidden="true">
        <circle cx="27" cy="15.5" r="4.5" />
        <path d="M25.5 22.5c5.5-.8 10 3 10 8.5h-7.3" />
        <circle cx="16" cy="15" r="5.5" />
        <path d="M5 32a11 9.5 0 0 1 22 0z" />
      </svg>
    );
  // Of members with the same id the last record counts, at the place of the first.
  const distinct = [...new Map(members.map(member => [String(member.id), member])).values()];
  if (distinct.length < members.length) logger.warn('GroupAvatar: members that stand there twice', members);
  const cells = CELLS[Math.min(distinct.length, 4)] ?? [];
  return (
    <div className="group-avatar">
      {cells.map((cell, i) => (
        <div key={cell} className={cell}>
          <Avatar userId={distinct[i]?.id} username={distinct[i]?.name ?? ''} onClick={null} />
        </div>
      ))}
    </div>
  );
});
