/*
 * Changes the members, roles and settings of groups. Operations make their checks before they
 * touch the channel, so a refused call leaves the group as it was. After the change a command
 * carries the news into the conversation. The rights to lead and to know people are checked by the
 * conversations, while ownership is checked here.
 */
import type { Author, Conversations } from './conversations';
import { Refusal } from './endpoints';
import type { Channel, Enterprise } from './world';

/** Everything that people do to groups. All members are told, and those who were removed. */
export function makeGroups(
  { settings, make, describe, viewOf, command, mustLead, mustKnow }: Conversations,
  now: () => number,
) {
  /** New members can read all earlier messages, which count as read. */
  function admit(channel: Channel, id: string) {
    channel.members.add(id);
    // The mark is the place of the last message, or 0 in an empty group. Admitting somebody who is
    // a member already also moves their mark to the end.
    viewOf(channel, { id, name: '' }).readUpTo = channel.messages.at(-1)?.place ?? 0;
  }

  // Stricter than mustLead: being an administrator isn't enough.
  function mustOwn(channel: Channel, person: Author) {
    if (channel.owner !== person.id) throw new Refusal(403, `${person.name} doesn't own the group`);
  }
  return {
    create(enterprise: Enterprise, owner: Author, members: string[], name: string) {
      mustKnow(enterprise, members);
      // This also refuses an empty list. As the owner is in the list, the limit below counts them
      // too.
      if (members[0] !== owner.id) throw new Refusal(400, 'the first member must be the caller');
      if (members.length > settings.memberLimit) throw new Refusal(400, `more than ${settings.memberLimit} members`);
      const channel = make(enterprise, 'GROUP', owner, members, { name });
      command(channel, owner, 'channel.group.create', { channel: describe(channel, owner) });
      return channel;
    },
    addMembers(channel: Channel, by: Author, members: string[]) {
      // Leading the group is required only while the setting is on.
      if (channel.onlyAdminsInvite) mustLead(channel, by);
      mustKnow(channel.enterprise, members);
      // Counts before anybody is added: if the limit were 500, a group of 498 could take two more,
      // but a call with three would add nobody.
      if (channel.members.size + members.length > settings.memberLimit)
        throw new Refusal(400, `more than ${settings.memberLimit} members`);
      for (const id of members) admit(channel, id);
      command(channel, by, 'channel.group.member.add', { members });
    },
    /** Somebody joins by the QR code that `inviter` has shared. */
    join(channel: Channel, person: Author, inviter: Author) {
      admit(channel, person.id);
      command(channel, person, 'channel.group.member.join', { inviter: inviter.id });
    },
    removeMembers(channel: Channel, by: Author, members: string[]) {
      mustLead(channel, by);
      // Checked before the loop, so a list that contains the owner removes nobody.
      if (members.includes(channel.owner)) throw new Refusal(400, "the owner can't be removed");
      for (const id of members) {
        channel.members.delete(id);
        // Administrators must stay a subset of the members, so both sets change together.
        channel.administrators.delete(id);
      }
      // The removed are no longer among the members, so they are named separately to get the
      // command too.
      command(channel, by, 'channel.group.member.remove', { members }, members);
    },
    quit(channel: Channel, person: Author) {
      // The owner has to stay a member, so that the group is never left without one.
      if (channel.owner === person.id) throw new Refusal(400, "the owner can't leave: transfer or dismiss the group");
      channel.members.delete(person.id);
      channel.administrators.delete(person.id);
      command(channel, person, 'channel.group.member.quit', {}, [person.id]);
    },
    dismiss(channel: Channel, by: Author) {
      mustOwn(channel, by);
      // Sent first, while the enterprise still has the channel.
      command(channel, by, 'channel.group.dismiss', {});
      channel.enterprise.channels.delete(channel.id);
    },
    transfer(channel: Channel, by: Author, newOwner: string) {
      mustOwn(channel, by);
      if (!channel.members.has(newOwner)) throw new Refusal(400, 'the new owner is no member');
      channel.owner = newOwner;
      // The owner isn't listed among the administrators. The former owner stays as a plain member.
      channel.administrators.delete(newOwner);
      command(channel, by, 'channel.group.owner.transfer', { newOwner });
    },
    setAdministrators(channel: Channel, by: Author, ids: string[], isAdded: boolean) {
      mustOwn(channel, by);
      if (ids.some(id => !channel.members.has(id))) throw new Refusal(400, 'administrators must be members');
      // Sets ignore repeated ids, so adding an administrator twice or removing somebody who is
      // none changes nothing.
      for (const id of ids) channel.administrators[isAdded ? 'add' : 'delete'](id);
      // The name and the field go together: adding sends "channel.group.administrator.add" with
      // "addedAdministrators".
      command(channel, by, `channel.group.administrator.${isAdded ? 'add' : 'remove'}`, {
        channelId: channel.id,
        [isAdded ? 'addedAdministrators' : 'removedAdministrators']: ids,
      });
    },
    rename(channel: Channel, by: Author, name: string) {
      channel.name = name;
      command(channel, by, 'channel.group.name.update', { name });
    },
    announce(channel: Channel, by: Author, text: string) {
      mustLead(channel, by);
      channel.announcement = { text, at: now() };
    },
    setInviting(channel: Channel, by: Author, onlyAdmins: boolean) {
      mustLead(channel, by);
      channel.onlyAdminsInvite = onlyAdmins;
      command(channel, by, `channel.only-admin-invite.${onlyAdmins ? 'enable' : 'disable'}`, { channelId: channel.id });
    },
    setSilent(channel: Channel, by: Author, isSilent: boolean) {
      mustLead(channel, by);
      channel.isSilent = isSilent;
      command(channel, by, `channel.group.silent.${isSilent ? 'open' : 'close'}`, {
        channelId: channel.id,
        operator: by.id,
      });
    },
  };
}
export type Groups = ReturnType<typeof makeGroups>;
