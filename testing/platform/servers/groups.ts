import { on } from '../endpoints';
import type { House } from '../house';

/** What the members of a group do to it. */
export const groups = (house: House) => {
  const { conversations, groups } = house;
  const { find, describe } = conversations;
  const texts = (ids: (string | number)[]) => ids.map(String);
  return [
    on(
      'POST /rest/v1/channel/group',
      { who: 'member', json: { members: 'ids', name: 'text' } },
      ({ enterprise, person, body }) =>
        describe(groups.create(enterprise, person, texts(body.members), body.name), person),
    ),
    on('DELETE /rest/v1/channel/{id}', { who: 'member' }, ({ enterprise, person, path }) =>
      groups.dismiss(find(enterprise, path.id, person), person),
    ),
    on(
      'PUT /rest/v1/channel/{id}/name',
      { who: 'member', query: { name: 'text' } },
      ({ enterprise, person, path, query }) => groups.rename(find(enterprise, path.id, person), person, query.name),
    ),

    on(
      'POST /rest/v1/channel/group/{id}/member',
      { who: 'member', json: { members: 'ids' } },
      ({ enterprise, person, path, body }) =>
        groups.addMembers(find(enterprise, path.id, person), person, texts(body.members)),
    ),
    on(
      'DELETE /rest/v1/channel/group/{id}/member',
      { who: 'member', json: { members: 'ids' } },
      ({ enterprise, person, path, body }) =>
        groups.removeMembers(find(enterprise, path.id, person), person, texts(body.members)),
    ),
    on('DELETE /rest/v1/channel/group/{id}/participation', { who: 'member' }, ({ enterprise, person, path }) =>
      groups.quit(find(enterprise, path.id, person), person),
    ),
    on(
      'POST /rest/channel/group/owner/transfer',
      { who: 'member', json: { channelId: 'id', newOwnerId: 'id' } },
      ({ enterprise, person, body }) =>
        groups.transfer(find(enterprise, String(body.channelId), person), person, String(body.newOwnerId)),
    ),
    on('PUT /rest/channel/group/{id}/admin', { who: 'member', json: 'ids' }, ({ enterprise, person, path, body }) =>
      groups.setAdministrators(find(enterprise, path.id, person), person, texts(body), true),
    ),
    on('DELETE /rest/channel/group/{id}/admin', { who: 'member', json: 'ids' }, ({ enterprise, person, path, body }) =>
      groups.setAdministrators(find(enterprise, path.id, person), person, texts(body), false),
    ),
    on(
      'PUT /rest/channel/group/{id}/control',
      { who: 'member', json: { onlyAdminInviteNewMember: 'boolean' } },
      ({ enterprise, person, path, body }) =>
        groups.setInviting(find(enterprise, path.id, person), person, body.onlyAdminInviteNewMember),
    ),
    ...(['POST', 'DELETE'] as const).map(method =>
      on(`${method} /rest/channel/group/{id}/chat/silent`, { who: 'member' }, ({ enterprise, person, path }) => {
        groups.setSilent(find(enterprise, path.id, person), person, method === 'POST');
        return {};
      }),
    ),

    on(
      'GET /rest/channel/announcement',
      { who: 'member', hasLanguage: true, query: { channel: 'text' } },
      ({ enterprise, person, query }) => {
        const { text = '', at } = find(enterprise, query.channel, person).announcement ?? {};
        return { detail: { channel: query.channel, announcement: text, last_update: at ? String(at) : '' } };
      },
    ),
    on(
      'PUT /rest/channel/announcement',
      { who: 'member', hasLanguage: true, json: { channel: 'id', announcement: 'text' } },
      ({ enterprise, person, body }) => {
        groups.announce(find(enterprise, String(body.channel), person), person, body.announcement);
        return {};
      },
    ),
  ];
};
