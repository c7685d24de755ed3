/*
 * Carries out chat actions on behalf of named people: each function turns names and ids into
 * objects through `names`, then calls the conversation or group functions of the house, which
 * store the result and push it to clients. Messages go through `conversations.write`, which
 * applies none of the checks made on what clients send; only the old-form messages bypass it and
 * reach sockets without being stored. Functions that write a handful of messages also call `echo`,
 * so the sender's own clients see them. The two floods skip that and instead drain the clients at
 * intervals, so the time they return includes delivery.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Colleagues } from '../colleagues';
import { CONTENTS, TEXT_FORMS } from '../contents';
import type { ConversationControl, GroupChanges } from '../control';
import type { Author, Content } from '../conversations';
import type { Writer } from '../history';
import type { House } from '../house';
import { addGroups } from '../office';
import { RARITIES } from '../rarities';
import type { Channel } from '../world';
import type { Names } from './names';

const DAY_MS = 86_400_000;
/**
 * Plain strings become text messages with no mentions; a ready content object passes through
 * unchanged, so callers can send any type.
 */
const asContent = (message: string | Content) =>
  typeof message === 'string' ? { type: 'text/plain', text: message, mentions: {} } : message;

export function conversationControl(
  { world, clients, conversations, groups }: House,
  names: Names,
  colleagues: Colleagues,
  writer: Writer,
): ConversationControl {
  const { author, person } = names;
  const idsOf = (people: string[]) => people.map(one => person(one).id);
  /** Another member of a conversation who can write to this person, or the bot if there is no other member. */
  const writerTo = ({ id }: Author, { members, name }: Channel): Author => {
    // A Set keeps insertion order, so the same channel gives the same writer as long as its
    // members stay the same. When this person is alone, the channel's name serves as the sender's
    // id.
    const other = [...members].find(one => one !== id);
    return other ? person(other) : { id: name, name: '' };
  };

  return {
    conversations: async (who, enterprise) =>
      conversations
        .of(names.enterprise(enterprise), person(who))
        .map(channel => conversations.describe(channel, person(who))),
    // Takes the newest `limit` messages, oldest first. No person is involved, so recalled messages
    // and those limited to certain readers are listed too, and none carries read states.
    messages: async (channel, limit = 50) =>
      names
        .channel(channel)
        .messages.slice(-limit)
        .map(message => conversations.describeMessage(message)),
    // The echo is sent whatever `settings.echo` says, because this function calls it itself.
    write: async (who, channel, message, readers) => {
      const written = conversations.write(names.channel(channel), author(who), asContent(message), readers);
      written.echo();
      return conversations.describeMessage(written.message);
    },
    // One scene is built up front and shared by all the makers, so every message refers to the
    // same channel, sender and moment. Entries of `CONTENTS` take their key as type and
    // `TEXT_FORMS` default to plain text, but a `type` returned by the maker wins because it is
    // spread last.
    writeEach: async (who, id) => {
      const channel = names.channel(id);
      const writers = [...channel.members].map(author);
      const scene = writer.sceneOf(channel, author(who), writers, Date.now());
      const contents = [
        ...Object.entries(CONTENTS).map(([type, make]) => ({ type, ...make(scene) })),
        ...TEXT_FORMS.map(make => ({ type: 'text/plain', ...make(scene) })),
        ...RARITIES.map(make => make(scene)),
      ];
      for (const content of contents) conversations.write(channel, author(who), content).echo();
    },
    // Sends hand-built packets straight to the members' sockets. Nothing is added to the channel,
    // so these ids can't be looked up, recalled or marked as read afterwards.
    writeEachInOldForm: async (who, id) => {
      const { enterprise, members } = names.channel(id);
      const from = author(who);
      // The comment refers to the channel's last message. In an empty channel `mid` is undefined,
      // and `JSON.stringify` then leaves the key out.
      const bodies = {
        txt_rich: { text: '旧格式的文字 [OK]' },
        res_image: { name: '旧照片.png' },
        res_file: { type: 'PDF', name: '旧文件.pdf', size: 20_480, media: '/2019-05/旧文件.pdf|20480' },
        res_link: { url: 'http://127.0.0.1/', title: '旧链接', subtitle: '' },
        txt_comment: { mid: names.channel(id).messages.at(-1)?.id, source: '旧格式的回复' },
      };
      for (const [type, body] of Object.entries(bodies)) {
        const mid = world.newId('old');
        const message = { mid, type, to: id, from: { uid: from.id, title: from.name }, timestamp: Date.now(), body };
        // A 2 followed by a JSON array of event name and argument is how Socket.IO encodes an
        // event, here one called `chat`.
        clients.tell(enterprise, members, 'message', `2${JSON.stringify(['chat', message])}`);
      }
    },
    recall: async (who, message) => conversations.recall(names.message(message), author(who)),
    read: async (who, channel) => conversations.markRead(names.channel(channel), person(who)),
    // Delivers a stored message a second time under the same id, to its readers or else to all
    // members, the author included. Listeners don't hear it again and unread counts stay as they
    // are.
    pushAgain: async id => {
      const message = names.message(id);
      conversations.deliver(message, [...(message.readers ?? message.channel.members)]);
    },

    // Numbers the messages from "1 / count" on. Draining after every 500 keeps the backlog of
    // pushes bounded, and the last drain covers the remainder: with 1200 messages it runs after
    // 500, 1000 and 1200.
    flood: async (who, id, count) => {
      const started = performance.now();
      const channel = names.channel(id);
      for (let index = 1; index <= count; index++) {
        conversations.write(channel, author(who), asContent(`${index} / ${count}`));
        if (index % 500 === 0) await clients.drain(channel.enterprise, channel.members);
      }
      await clients.drain(channel.enterprise, channel.members);
      return performance.now() - started;
    },
    floodPerson: async (who, count, { conversations: width = 30, days = 0, contents, perSecond } = {}) => {
      const reader = person(who);
      const enterprise = names.enterprise();
      // Only groups and direct chats take part, and at most `width` of them; the messages then go
      // round these channels in turn.
      const own = conversations.of(enterprise, reader).filter(({ type }) => type === 'GROUP' || type === 'DIRECT');
      const channels = own.slice(0, width);
      const started = performance.now();
      for (let index = 0; index < count; index++) {
        const channel = channels[index % channels.length];
        const from = writerTo(reader, channel);
        // Spreads the dates evenly from `days` ago towards now. With 2 days and 4 messages they
        // lie 2, 1.5, 1 and 0.5 days back. Only the shown date changes; the order in the channel
        // still follows the moment of writing.
        const date = days ? Date.now() - days * DAY_MS * (1 - index / count) : undefined;
        // A list of contents is repeated as often as needed. With no list, or an empty one, the
        // text is a running number.
        const content =
          contents === 'varied'
            ? writer.invent(writer.sceneOf(channel, from, [from, reader], date ?? Date.now()), channel)
            : asContent(contents?.[index % contents.length] ?? `${index + 1} / ${count}`);
        // The sender is added to the people whispered to, since `isVisible` would otherwise hide
        // the message from its own author.
        const readers = content.whispers ? [from.id, ...(content.whispers as string[])] : undefined;
        conversations.write(channel, from, content, readers, date);
        // Each wait aims at a moment counted from the start, so slow writes don't add up: at 20
        // per second the third message is followed by a wait until 150 ms. A run that has fallen
        // behind waits 0 ms until it catches up.
        if (perSecond) await wait(Math.max(0, started + ((index + 1) * 1000) / perSecond - performance.now()));
        else if (index % 500 === 499) await clients.drain(enterprise, new Set([reader.id]));
      }
      await clients.drain(enterprise, new Set([reader.id]));
      return performance.now() - started;
    },
    addConversations: async (who, count, options) =>
      addGroups(names.enterprise(), conversations, writer, person(who), { count, ...options }),
    turnColleagues: async isOn => colleagues.turn(isOn),

    // The creator's id is put in front of the members', so callers list only the other people.
    createGroup: async (who, members, name) => {
      const owner = person(who);
      return groups.create(names.enterprise(), owner, [owner.id, ...idsOf(members)], name).id;
    },
    changeGroup: async (who, id, changes) => {
      const channel = names.channel(id);
      const by = person(who);
      // The mapped type drops the optional marks, so a new key in `GroupChanges` doesn't compile
      // until it has a step here. Every step acts as the same person, even after `owner` has
      // handed the group on.
      const steps: { [Name in keyof GroupChanges]-?: (value: NonNullable<GroupChanges[Name]>) => void } = {
        name: name => groups.rename(channel, by, name),
        add: people => groups.addMembers(channel, by, idsOf(people)),
        remove: people => groups.removeMembers(channel, by, idsOf(people)),
        joinBy: inviter => groups.join(channel, by, person(inviter)),
        leave: () => groups.quit(channel, by),
        owner: next => groups.transfer(channel, by, person(next).id),
        addAdministrators: people => groups.setAdministrators(channel, by, idsOf(people), true),
        removeAdministrators: people => groups.setAdministrators(channel, by, idsOf(people), false),
        silent: isOn => groups.setSilent(channel, by, isOn),
        onlyAdministratorsInvite: isOn => groups.setInviting(channel, by, isOn),
        // An empty text still reaches `groups.announce`, but puts no message into the
        // conversation.
        announcement: text => {
          groups.announce(channel, by, text);
          if (text) conversations.write(channel, by, { ...asContent(text), messageType: 'text/announce' }).echo();
        },
        dismiss: () => groups.dismiss(channel, by),
      };
      // Changes run in the order of the keys given. An unknown key throws when its turn comes, so
      // the changes before it stay in effect.
      for (const [name, value] of Object.entries(changes)) {
        // Looks at own keys only, so that inherited names such as `toString` are refused as well.
        if (!Object.hasOwn(steps, name)) throw new Error(`no change "${name}", only ${Object.keys(steps).join(', ')}`);
        steps[name as keyof GroupChanges](value as never);
      }
    },
  };
}
