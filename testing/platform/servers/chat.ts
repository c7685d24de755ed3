/*
 * Answers the REST calls of a chat client: conversations and groups, announcements, shared files,
 * messages, presence, service accounts and favorites. Most handlers follow one path: find the
 * conversation for the asking person, let the groups or conversations object do the change, and
 * describe the result from that person's side. A subscription to a service account has no record
 * of its own; it is the existence of a conversation that carries the service's id. Favorites and
 * unread counts hang on the person's desk in the enterprise.
 */
import { on, Refusal, Reply } from '../endpoints';
import type { House } from '../house';
import { badgesOf, deskOf, type Enterprise, type Person, type Service } from '../world';

/** The chat server's REST calls. */
export const chat = (house: House) => {
  const { clients, conversations, groups, world, address } = house;
  // These functions are called without their object, so they must not rely on "this".
  const { find, describe, viewOf } = conversations;
  // Ids may come as numbers or texts, but the group functions get texts: [12, '34'] becomes ['12',
  // '34'].
  const texts = (ids: (string | number)[]) => ids.map(String);

  // Finds the person's own conversation with a service account. Undefined means that the person
  // isn't subscribed, and the handlers below rely on that.
  const castOf = (enterprise: Enterprise, person: Person, service: Service) =>
    conversations.of(enterprise, person).find(({ serviceId }) => serviceId === service.id);
  // Describes a service account as this person sees it. The fiber is the id of their conversation
  // with it, and the subscription flag is derived from it, so the two can't disagree. Call it
  // after a change, not before, to report the new state.
  const describeService = (enterprise: Enterprise, person: Person, service: Service) => {
    const fiber = castOf(enterprise, person, service)?.id;
    const { id, name, description, group } = service;
    return { id, name, description, group, fiber, currentUserSubscribed: fiber !== undefined };
  };
  // Compares as text, so that 7 and "7" find the same account. It throws a 404 instead of
  // returning undefined, which lets callers use the result unchecked.
  const findService = ({ services }: Enterprise, serviceId: string | number) => {
    const service = services.find(({ id }) => id === String(serviceId));
    if (!service) throw new Refusal(404, `no service account ${serviceId}`);
    return service;
  };

  return [
    on('DELETE /rest/v1/oauth', { who: 'leaver' }, () => undefined),

    on('POST /rest/v1/channel/direct', { who: 'member', json: { mate: 'id' } }, ({ enterprise, person, body }) =>
      describe(conversations.openDirect(enterprise, person, String(body.mate)), person),
    ),
    on(
      'POST /rest/v1/channel/group',
      { who: 'member', json: { members: 'ids', name: 'text' } },
      ({ enterprise, person, body }) =>
        describe(groups.create(enterprise, person, texts(body.members), body.name), person),
    ),
    on('GET /rest/v1/channel/all', { who: 'member' }, ({ enterprise, person }) =>
      conversations.of(enterprise, person).map(channel => describe(channel, person)),
    ),
    on('GET /rest/v1/channel/{id}', { who: 'member' }, ({ enterprise, person, path }) =>
      describe(find(enterprise, path.id, person), person),
    ),
    on('DELETE /rest/v1/channel/{id}', { who: 'member' }, ({ enterprise, person, path }) =>
      groups.dismiss(find(enterprise, path.id, person), person),
    ),
    on(
      'PUT /rest/v1/channel/{id}/name',
      { who: 'member', query: { name: 'text' } },
      ({ enterprise, person, path, query }) => groups.rename(find(enterprise, path.id, person), person, query.name),
    ),
    // A member's own settings of a conversation: nobody else hears of them.
    ...(['focus/stick', 'dnd/dnd', 'visuality/hide'] as const).map(setting => {
      // Each setting holds the last part of the address and the name of the field:
      // 'visuality/hide' gives PUT .../hide's value at .../visuality.
      const [place, field] = setting.split('/') as [string, 'stick' | 'dnd' | 'hide'];
      return on(
        `PUT /rest/v1/channel/{id}/${place}`,
        { who: 'member', json: { [field]: 'boolean' } },
        ({ enterprise, person, path, body }) => {
          // Only the view of this person is changed, not the conversation that all members share.
          viewOf(find(enterprise, path.id, person), person)[field] = body[field] as boolean;
        },
      );
    }),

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
        // One handler serves both methods: POST turns the silence on and DELETE turns it off.
        groups.setSilent(find(enterprise, path.id, person), person, method === 'POST');
        return {};
      }),
    ),

    on(
      'GET /rest/channel/announcement',
      { who: 'member', hasLanguage: true, query: { channel: 'text' } },
      ({ enterprise, person, query }) => {
        // A conversation without an announcement answers with an empty text and an empty time
        // instead of an error. A time that exists is sent as text, not as a number.
        const { text = '', at } = find(enterprise, query.channel, person).announcement ?? {};
        return { detail: { channel: query.channel, announcement: text, last_update: at ? String(at) : '' } };
      },
    ),
    on(
      'PUT /rest/channel/announcement',
      { who: 'member', hasLanguage: true, json: { channel: 'id', announcement: 'text' } },
      ({ enterprise, person, body }) => {
        const channel = find(enterprise, String(body.channel), person);
        // Reading an announcement takes no more than finding the conversation, but writing has
        // this further check. It must come before the assignment, or a refused person would
        // already have changed the text.
        conversations.mustLead(channel, person);
        // The object is replaced as a whole, so text and time always belong together. An empty
        // text is stored too, with its time.
        channel.announcement = { text: body.announcement, at: world.now() };
        return {};
      },
    ),

    on(
      'GET /rest/v1/channel/{id}/file/url',
      { who: 'member', query: { path: 'text' } },
      ({ enterprise, person, path, query }) => {
        const channel = find(enterprise, path.id, person);
        // The path is encoded as a single segment: "a/b.png" becomes "a%2Fb.png", so its slashes
        // don't add levels to the address.
        const url = `${address('storage', enterprise)}/chat/${channel.id}/${encodeURIComponent(query.path)}`;
        // The body is the bare address as plain text, not JSON.
        return new Reply(200, url, { 'Content-Type': 'text/plain' });
      },
    ),
    ...['image', 'regular-file', 'video'].map(kind =>
      on(
        `POST /rest/v1/channel/{id}/${kind}/share`,
        { who: 'member', query: { path: 'text', to: 'text' } },
        ({ enterprise, person, path, query }) => {
          // The results aren't needed: both lookups run so that they can refuse a source or a
          // target conversation that this person can't use. The path is then handed back
          // unchanged, without copying a file.
          find(enterprise, path.id, person);
          find(enterprise, query.to, person);
          return { path: query.path };
        },
      ),
    ),
    on(
      'PUT /rest/packet/message/batch/dispatch',
      { who: 'member', json: { messageList: 'list', enterprise: 'id', channel: 'id', fromUserId: 'id', to: 'list' } },
      ({ enterprise, person, body }) => {
        const target = find(enterprise, String(body.channel), person);
        // Messages are written and echoed one after the other in the order of the list, and
        // entries without a type are skipped. If a write throws, the messages before it stay.
        for (const { messageBody } of body.messageList as { messageBody?: { type?: string } }[])
          if (messageBody?.type) conversations.write(target, person, { ...messageBody, type: messageBody.type }).echo();
      },
    ),
    on(
      'POST /rest/v1/client/command',
      { who: 'member', json: { action: 'text', from: 'id', to: 'ids', parameters: 'object', enterprise: 'id' } },
      ({ body }) => {
        // The action is checked and nothing else: an accepted command changes no card and returns
        // nothing.
        if (body.action !== 'client.chat.message.card.action') throw new Refusal(400, `no action "${body.action}"`);
      },
    ),

    on('GET /rest/v1/unread-count', { who: 'member', hasLanguage: true }, ({ enterprise, person }) =>
      badgesOf(deskOf(enterprise, person)),
    ),
    on('GET /rest/profile', { who: 'member', hasLanguage: true }, () => ({
      profiles: [{ name: 'groupChannelMemberLimit', value: conversations.settings.memberLimit }],
    })),
    on(
      'GET /rest/client/device/online-status',
      { who: 'member', hasLanguage: true, query: { users: 'any' } },
      ({ enterprise, query }) =>
        [query.users].flat().map(id => {
          const person = world.people.get(String(id));
          // Depends on the id alone, so a person's phone state stays the same between calls: 7 is
          // on, 9 is off.
          const isOnPhone = Number(id) % 3 > 0;
          // Either a connected client or an id divisible by 4 puts a known person at the desk, so
          // 8 is present even when no client runs. Unknown ids are reported as absent.
          const isAtDesk = !!person && (clients.isOnline(person, enterprise) || Number(id) % 4 === 0);
          return {
            userId: id,
            deviceStatus: [
              { deviceType: 'MOBILE', onLineStatus: Number(isOnPhone) },
              { deviceType: 'PC', onLineStatus: Number(isAtDesk) },
            ],
          };
        }),
    ),

    on('GET /rest/service/user', { who: 'member', hasLanguage: true }, ({ enterprise, person }) =>
      enterprise.services
        .map(service => describeService(enterprise, person, service))
        .filter(({ currentUserSubscribed }) => currentUserSubscribed),
    ),
    on(
      'GET /rest/service',
      { who: 'member', hasLanguage: true, query: { checkUserSubscribe: 'text' } },
      ({ enterprise, person }) => enterprise.services.map(service => describeService(enterprise, person, service)),
    ),
    on(
      'GET /rest/service/name/{name}',
      { who: 'member', hasLanguage: true, query: { checkUserSubscribe: 'text' } },
      ({ enterprise, person, path }) =>
        enterprise.services
          .filter(({ name }) => name.toLowerCase().includes(path.name.toLowerCase()))
          .map(service => describeService(enterprise, person, service)),
    ),
    on(
      'PUT /rest/service/subscription',
      { who: 'member', hasLanguage: true, json: { serviceId: 'id' } },
      ({ enterprise, person, body }) => {
        const service = findService(enterprise, body.serviceId);
        // Subscribing twice must not make a second conversation, as castOf would find only one of
        // them. The new one has the person as its sole member, and its serviceId is what castOf
        // looks for later.
        if (!castOf(enterprise, person, service))
          conversations.make(enterprise, 'CAST', person, [person.id], { name: service.botId, serviceId: service.id });
        // Described only now, so that the answer contains the new conversation's id.
        return describeService(enterprise, person, service);
      },
    ),
    on(
      'DELETE /rest/service/subscription',
      { who: 'member', hasLanguage: true, json: { serviceId: 'id' } },
      ({ enterprise, person, body }) => {
        const service = findService(enterprise, body.serviceId);
        const cast = castOf(enterprise, person, service);
        // Unsubscribing removes the conversation itself. Nobody else loses it, since it was made
        // for one member, and without a subscription there is nothing to do.
        if (cast) enterprise.channels.delete(cast.id);
        return describeService(enterprise, person, service);
      },
    ),

    on(
      'GET /rest/favorite',
      { who: 'member', hasLanguage: true },
      ({ enterprise, person }) => deskOf(enterprise, person).favorites,
    ),
    on(
      'POST /rest/favorite',
      { who: 'member', hasLanguage: true, json: { type: 'text', source: 'text', content: 'text' } },
      ({ enterprise, person, body: { type, source, content } }) => {
        // This is the list on the desk, changed in place below; a copy would lose the new
        // favorite.
        const favorites = deskOf(enterprise, person).favorites;
        if (type !== 'CHANNEL_MESSAGE') throw new Refusal(400, `no favorites of the type "${type}"`);
        // The limit is the largest allowed length: with a limit of 3, the third favorite is taken
        // and the fourth refused. The code in the refusal lets a client tell this case from other
        // errors with status 400.
        if (favorites.length >= conversations.settings.favoriteLimit)
          throw new Refusal(400, 'too many favorites', { code: 'FavoriteMaxLimitExceeded' });
        // New favorites go to the front, and the GET call returns the list as it stands, so the
        // newest comes first.
        favorites.unshift({ id: world.newId('f'), type, source, content, time: Date.now() });
        return { result: 'SUCCESS' };
      },
    ),
    on('DELETE /rest/favorite/{id}', { who: 'member', hasLanguage: true }, ({ enterprise, person, path }) => {
      const favorites = deskOf(enterprise, person).favorites;
      const place = favorites.findIndex(({ id }) => id === path.id);
      // Must come before the splice: with the place -1 it would remove the last favorite instead.
      if (place < 0) throw new Refusal(404, `no favorite ${path.id}`);
      favorites.splice(place, 1);
      return { result: 'SUCCESS' };
    }),
  ];
};
