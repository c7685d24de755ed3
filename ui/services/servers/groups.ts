import { maybe, orNone, record, words } from '../../../shared/records';
import { del, get, path, post, put } from '../http/requests';
import { calls } from './api';

/** What the members of a group do to it. */
export const groups = calls({
  getGroupNotice: (channel: string) =>
    get('chat', path`/rest/channel/announcement?channel=${channel}`, {
      says: orNone(record({ detail: maybe(record({ announcement: maybe(words), last_update: maybe(words) })) }), {}),
    }),
  /** Nobody but its administrators may write from now on, or everybody again. */
  silenceGroup: (id: string, isSilent: boolean) =>
    (isSilent ? post : del)('chat', path`/rest/channel/group/${id}/chat/silent`),
  saveGroupNotice: (channel: string, announcement: string) =>
    put('chat', '/rest/channel/announcement', { json: { channel, announcement }, isRepeatable: true }),
  changeGroupName: (id: string, name: string) => put('chat', path`/rest/v1/channel/${id}/name?name=${name}`),
  addGroupMembers: (id: string, members: readonly string[]) =>
    post('chat', path`/rest/v1/channel/group/${id}/member`, { json: { members } }),
  deleteGroupMembers: (id: string, members: readonly string[]) =>
    del('chat', path`/rest/v1/channel/group/${id}/member`, { json: { members } }),
  transferGroup: (channelId: string, newOwnerId: string) =>
    post('chat', '/rest/channel/group/owner/transfer', { json: { channelId, newOwnerId } }),
  addAdministrator: (id: string, people: readonly string[]) =>
    put('chat', path`/rest/channel/group/${id}/admin`, { json: people }),
  deleteAdministrator: (id: string, people: readonly string[]) =>
    del('chat', path`/rest/channel/group/${id}/admin`, { json: people }),
  adminsInviteMembersOnly: (id: string, onlyAdminInviteNewMember = true) =>
    put('chat', path`/rest/channel/group/${id}/control`, { json: { onlyAdminInviteNewMember } }),
  quitGroupChannel: (id: string) => del('chat', path`/rest/v1/channel/group/${id}/participation`),
  /** For everybody. */
  deleteChannel: (id: string) => del('chat', path`/rest/v1/channel/${id}`),
});
