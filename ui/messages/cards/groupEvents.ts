import type { Message, MessageContents } from '../../../shared/records';
import type { NameOf } from '../../services/messages';
import type { TextLookup } from '../../texts';

/** A person in a line about a group. If the id is known, a click shows their card. */
export interface NamedUser {
  id?: string;
  name: string;
}
type Line = (string | NamedUser)[];

/** The people whom the back end adds to a group's event, as entries of the directory. */
interface EventFacts {
  fromName?: string;
  fromid?: string | number;
  members?: readonly { id: string | number; name: string | null }[];
  memberUsers?: EventFacts['members'];
  inviter?: string | number;
  fromUser?: { name: string | null };
}

/** The line about a group's event, in pieces so that names can be clicked. Empty for unknown events. */
export function eventLine({ content, from }: Message<'text/system'>, text: TextLookup, nameOf: NameOf): Line {
  const { text: event, members = '' } = content as MessageContents['text/system'];
  const extra = content.extra as EventFacts | undefined;
  const quote = (...people: NamedUser[]): Line => [
    text('quoteStart'),
    ...people.flatMap((person, at) => (at ? ['，', person] : [person])),
    text('quoteEnd'),
  ];
  const quoteAll = (people: EventFacts['members'] = []) =>
    quote(...people.map(({ id, name }) => ({ id: String(id), name: name ?? '' })));

  const actorId = String(extra?.fromid ?? from.user);
  const actor = { id: actorId, name: extra?.fromName || nameOf(actorId) || '' };
  const sender = nameOf(from.user);
  switch (event) {
    case 'GROUP_CHAT_DISMISS':
      return extra ? [...quote(actor), text('dismiss_chat')] : [text('groupChatDismissed')];
    case 'GROUP_CHAT_CREATE': {
      if (!extra) return [text('anyoneCreatedChat', { owner: sender ?? '' })];
      const invited = extra.memberUsers?.length
        ? [text('and_invited'), ...quoteAll(extra.memberUsers), text('to_join')]
        : [];
      return [...quote({ id: from.user, name: extra.fromName || sender || '' }), text('create_group_chat'), ...invited];
    }
    case 'GROUP_MEMBER_ADD': {
      if (!extra?.members?.length) return [text('anyoneJoinedChat', { joiner: members })];
      const isOwnDoing = extra.members.some(({ id }) => String(id) === actorId);
      const inviter = isOwnDoing ? [] : [...quote(actor), text('invited')];
      return [...inviter, ...quoteAll(extra.members), text('join_and_view_all')];
    }
    case 'GROUP_MEMBER_JOIN': {
      if (!extra?.inviter) return [text('anyoneJoinedChat', { joiner: members })];
      const id = String(extra.inviter);
      const name = nameOf(id);
      if (!name) return [];
      return [...quote(actor), text('join_by_scan'), ...quote({ id, name }), text('join_by_scan_end')];
    }
    case 'GROUP_MEMBER_REMOVE': {
      if (!extra) return [text('anyoneRemovedChat', { quiter: members })];
      const removed = extra.members?.length ? [...quoteAll(extra.members), text('out_of_chat')] : [];
      return [...quote(actor), text('remove_someone'), ...removed];
    }
    case 'GROUP_MEMBER_QUIT':
      return extra?.fromUser
        ? [...quote(actor), text('exit_group_chat')]
        : [text('anyoneQuitedChat', { quiter: members })];
    case 'GROUP_SLIENT_OFF':
    case 'GROUP_SLIENT_ON': {
      if (sender === undefined) return [];
      const change = event === 'GROUP_SLIENT_ON' ? 'enable_mute_all' : 'disable_mute_all';
      return [...quote({ id: from.user, name: sender ?? '' }), text(change)];
    }
    default:
      return [];
  }
}
