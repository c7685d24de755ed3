import type { EventMember, Message } from '../../../shared/records';
import type { NameOf } from '../../services/messages';
import type { TextLookup } from '../../texts';

/** A person in a line about a group. If the id is known, a click shows their card. */
export interface NamedUser {
  id?: string;
  name: string;
}
type Line = (string | NamedUser)[];
/** Stands between names, and never at the beginning of a line. */
export const COMMA = '，';

/** The line about a group's event, in pieces so that names can be clicked. Empty for unknown events. */
export function eventLine({ content, from }: Message<'text/system'>, text: TextLookup, nameOf: NameOf): Line {
  const { text: event, members = '', extra } = content;
  const people = extra?.members?.filter(one => typeof one !== 'string') ?? [];
  const quote = (...people: NamedUser[]): Line => [
    text('quoteStart'),
    ...people.flatMap((person, at) => (at ? [COMMA, person] : [person])),
    text('quoteEnd'),
  ];
  const quoteAll = (people: readonly EventMember[]) =>
    quote(...people.map(({ id, name }) => ({ id, name: nameOf(id) || name })));

  const actorId = extra?.fromid ?? from.user;
  const actor = { id: actorId, name: nameOf(actorId) || extra?.fromName || '' };
  const sender = nameOf(from.user);
  switch (event) {
    case 'GROUP_CHAT_DISMISS':
      return extra ? [...quote(actor), text('dismissedGroupChat')] : [text('groupChatDismissed')];
    case 'GROUP_CHAT_CREATE': {
      if (!extra) return [text('someoneCreatedChat', { owner: sender ?? '' })];
      const invited = extra.memberUsers?.length
        ? [text('andInvited'), ...quoteAll(extra.memberUsers), text('toJoin')]
        : [];
      return [...quote({ id: from.user, name: sender || extra.fromName || '' }), text('startedGroupChat'), ...invited];
    }
    case 'GROUP_MEMBER_ADD': {
      if (!people.length) return [text('someoneJoinedChat', { joiner: members })];
      const isOwnDoing = people.some(({ id }) => id === actorId);
      const inviter = isOwnDoing ? [] : [...quote(actor), text('invited')];
      return [...inviter, ...quoteAll(people), text('toJoinAndViewAll')];
    }
    case 'GROUP_MEMBER_JOIN': {
      if (!extra?.inviter) return [text('someoneJoinedChat', { joiner: members })];
      const id = extra.inviter;
      const name = nameOf(id);
      if (!name) return [];
      return [...quote(actor), text('joinedByScanning'), ...quote({ id, name }), text('joinedByScanningEnd')];
    }
    case 'GROUP_MEMBER_REMOVE': {
      if (!extra) return [text('someoneRemovedFromChat', { leaver: members })];
      const removed = people.length ? [...quoteAll(people), text('fromChat')] : [];
      return [...quote(actor), text('removed'), ...removed];
    }
    case 'GROUP_MEMBER_QUIT':
      return extra?.fromUser
        ? [...quote(actor), text('leftGroupChat')]
        : [text('someoneLeftChat', { leaver: members })];
    case 'GROUP_SLIENT_OFF':
    case 'GROUP_SLIENT_ON': {
      if (sender === undefined) return [];
      const change = event === 'GROUP_SLIENT_ON' ? 'enabledMuteAll' : 'disabledMuteAll';
      return [...quote({ id: from.user, name: sender ?? '' }), text(change)];
    }
    default:
      return [];
  }
}
