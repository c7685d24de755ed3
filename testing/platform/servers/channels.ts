/*
 * Answers the chat calls of a signed-in member: opening and listing conversations, personal
 * settings, sending messages, card actions, unread counts and presence. The handlers keep no state
 * of their own; they look up a conversation for the asking person and pass it on to the shared
 * conversations object. Sent messages are checked as a batch before writing, while a card action
 * replaces the old card with a new one.
 */
import { siteAt } from '../appCenter';
import type { Content } from '../conversations';
import { on, Refusal } from '../endpoints';
import type { House } from '../house';
import { badgesOf, deskOf } from '../world';

/**
 * Conversations in the form of the chat server, and what each member has for themselves: settings, unread counts,
 * presence.
 */
export const channels = ({ clients, conversations, world, address }: House) => {
  const { find, describe, viewOf } = conversations;
  return [
    on('DELETE /rest/v1/oauth', { who: 'leaver' }, () => undefined),

    on('POST /rest/v1/channel/direct', { who: 'member', json: { mate: 'id' } }, ({ enterprise, person, body }) =>
      describe(conversations.openDirect(enterprise, person, String(body.mate)), person),
    ),
    on('GET /rest/v1/channel/all', { who: 'member' }, ({ enterprise, person }) =>
      conversations.of(enterprise, person).map(channel => describe(channel, person)),
    ),
    on('GET /rest/v1/channel/{id}', { who: 'member' }, ({ enterprise, person, path }) =>
      describe(find(enterprise, path.id, person), person),
    ),
    // Settings that only concern the member.
    ...(['focus/stick', 'dnd/dnd', 'visuality/hide'] as const).map(setting => {
      // 'focus/stick' becomes the address ending in /focus and the field "stick", which is both
      // the key of the JSON body and the key in the member's view.
      const [place, field] = setting.split('/') as [string, 'stick' | 'dnd' | 'hide'];
      return on(
        `PUT /rest/v1/channel/{id}/${place}`,
        { who: 'member', json: { [field]: 'boolean' } },
        ({ enterprise, person, path, body }) => {
          viewOf(find(enterprise, path.id, person), person)[field] = body[field] as boolean;
        },
      );
    }),
    on(
      'PUT /rest/packet/message/batch/dispatch',
      { who: 'member', json: { messageList: 'list', enterprise: 'id', channel: 'id', fromUserId: 'id', to: 'list' } },
      ({ enterprise, person, body }) => {
        const target = find(enterprise, String(body.channel), person);
        // Entries without a body or a type are dropped without an error, and the others go on.
        const sent = (body.messageList as { messageBody?: Partial<Content> }[]).flatMap(({ messageBody }) =>
          messageBody?.type ? { ...messageBody, type: messageBody.type } : [],
        );
        // If mustTake throws for the third message, the first two have not been written yet,
        // because writing has a loop of its own.
        for (const content of sent) conversations.mustTake(target, person, content); // all or nothing
        for (const content of sent) conversations.write(target, person, content).echo();
      },
    ),
    on(
      'POST /rest/v1/client/command',
      { who: 'member', json: { action: 'text', from: 'id', to: 'ids', parameters: 'object', enterprise: 'id' } },
      ({ enterprise, person, body: { action, parameters } }) => {
        if (action !== 'client.chat.message.card.action') throw new Refusal(400, `no action "${action}"`);
        const { messageId, taskName, taskContent, responsiblePerson, startDate, endDate } = parameters;
        const card = conversations.findMessage(enterprise, String(messageId), person);
        // The new card comes from the sender of the old one; a sender who isn't among the people
        // gets an empty name.
        const assistant = { id: card.from, name: world.people.get(card.from)?.name ?? '' };
        // Dates arrive as milliseconds and leave as UTC days: 1700000000000 becomes "2023-11-14".
        // An unusable date throws here, before the old card is recalled.
        const [from, to] = [startDate, endDate].map(date => new Date(Number(date)).toISOString().slice(0, 10));
        const page = `${siteAt(address('apps'))}/apps/task`;
        const task = { type: 'supervise', taskName, taskContent, responsiblePerson, startDate: from, endDate: to };
        const detail = JSON.stringify({ ...task, taskdetail: { pcUrl: page, url: page } });
        conversations.recall(card, assistant);
        conversations.write(card.channel, assistant, { type: 'extended/card', detail }).echo();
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
          // With id 7 the phone is off whenever minute + 7 is divisible by 3, so it is on for two
          // minutes out of three.
          const isOnPhone = (Number(id) + Math.floor(Date.now() / 60_000)) % 3 > 0; // changes from minute to minute
          // Known people whose id is divisible by 4 count as present without a connected client;
          // an unknown id never does.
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
  ];
};
