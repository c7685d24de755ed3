import type { ChatMessage } from '../../../shared/records';
import { on, Refusal } from '../endpoints';
import type { House } from '../house';
import type { Channel, Enterprise, Message, Person } from '../world';

/** What clients ask over the chat link. */
export const messages = ({ clients, conversations }: House) => {
  const { find, findMessage, newest, describeMessage } = conversations;
  const all = (list: Message[], viewer?: Person) => list.map(message => describeMessage(message, viewer));
  const byChannel = (enterprise: Enterprise, person: Person, list: (channel: Channel) => Message[], viewer?: Person) =>
    Object.fromEntries(
      conversations.of(enterprise, person).flatMap(channel => {
        const found = list(channel);
        return found.length ? [[channel.id, all(found, viewer)]] : [];
      }),
    );
  const asked = { limit: 'number', withStateOfOwnMessages: 'boolean?' } as const;

  return [
    on('put /client/{id}/state', { who: 'device', json: { state: 'text' } }, ({ path, client }) => {
      if (path.id !== client.id) throw new Refusal(403, 'this is another client');
      clients.sendBacklog(client);
      return {};
    }),

    on('get /channel/message-with-unread-count', { who: 'device', query: asked }, ({ enterprise, person, query }) => {
      const unread = conversations.of(enterprise, person).map(one => [one.id, conversations.unreadOf(one, person)]);
      const viewer = query.withStateOfOwnMessages ? person : undefined;
      return {
        unread: Object.fromEntries(unread.filter(([, count]) => count)),
        messages: byChannel(enterprise, person, channel => newest(channel, person, query.limit), viewer),
      };
    }),
    on('get /channel/message', { who: 'device', query: asked }, ({ enterprise, person, query }) =>
      byChannel(enterprise, person, channel => newest(channel, person, query.limit)),
    ),
    on('get /message', { who: 'device', query: { ...asked, cursor: 'text' } }, ({ enterprise, person, query }) => {
      const answer: Record<string, ChatMessage[]> = {};
      for (const message of conversations.after(enterprise, person, query.cursor, query.limit))
        (answer[message.channel.id] ??= []).push(
          describeMessage(message, query.withStateOfOwnMessages ? person : undefined),
        );
      return answer;
    }),
    on(
      'get /channel/{id}/message',
      { who: 'device', query: { ...asked, before: 'text?' } },
      ({ enterprise, person, path, query }) => {
        const found = newest(find(enterprise, path.id, person), person, query.limit, query.before);
        return { [path.id]: all(found, query.withStateOfOwnMessages ? person : undefined) };
      },
    ),
    on('get /message/{id}', { who: 'device' }, ({ enterprise, person, path }) =>
      describeMessage(findMessage(enterprise, path.id, person)),
    ),
    on(
      'get /message/{id}/comment',
      { who: 'device', query: { channelId: 'text' }, json: { channelId: 'text' } },
      ({ enterprise, person, path, query }) =>
        all(
          newest(find(enterprise, query.channelId, person), person, Number.POSITIVE_INFINITY).filter(
            ({ type, content }) => type === 'comment/text-plain' && content.message === path.id,
          ),
        ),
    ),

    on(
      'post /channel/{id}/message',
      { who: 'device', query: { to: 'ids?' }, json: { type: 'text' } },
      ({ enterprise, person, path, query, body }) => {
        const readers = query.to?.map(String);
        if (readers && !readers.includes(person.id)) throw new Refusal(400, 'a whisper goes to its sender too');
        const channel = find(enterprise, path.id, person);
        conversations.mustTake(channel, person, body);
        const { message, echo } = conversations.write(channel, person, body, readers);
        if (conversations.settings.echo === 'before') echo();
        if (conversations.settings.echo === 'after') setImmediate(echo);
        return describeMessage(message);
      },
    ),
    on('delete /channel/{id}/message/state/unread', { who: 'device' }, ({ enterprise, person, path }) => {
      conversations.markRead(find(enterprise, path.id, person), person);
      return {};
    }),
    on(
      'post /command/server',
      { who: 'device', json: { action: 'text', params: 'object' } },
      ({ enterprise, person, body: { action, params } }) => {
        if (action !== 'server.chat.message.recall') throw new Refusal(400, `no command "${action}"`);
        const message = findMessage(enterprise, String(params.messageId), person);
        if (message.channel.id !== params.channelId) throw new Refusal(400, 'the message is in another conversation');
        conversations.mustRecall(message, person);
        conversations.recall(message, person);
        return {};
      },
    ),
  ];
};
