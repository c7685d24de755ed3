/*
 * Keeps the conversations of the simulated world and pushes what happens in them to clients. A
 * message is stored in its channel and in its enterprise's index, delivered to the other readers
 * and passed to the listeners; the sender's copy waits until the caller runs `echo`. Reading is
 * tracked per person as one position, `readUpTo`, which is compared with each message's `place`,
 * so unread counts and read states are worked out on demand. The `must…` functions only check and
 * throw a `Refusal`: writing and recalling don't call them, so code that serves clients has to do
 * so first.
 */
import type { ChatMessage, MessageStates } from '../../shared/records';
import type { Clients } from './clients';
import { Refusal } from './endpoints';
import type { Channel, ChannelType, Enterprise, Message, Person, World } from './world';

const RECALL_MS = 120_000;
/**
 * The types clients may send. `mustTake` alone consults this list, so others, such as
 * `text/system`, can still be written from within.
 */
const MESSAGE_TYPES = [
  'text/plain',
  'text/markdown',
  'comment/text-plain',
  'media/image',
  'media/video',
  'media/voice',
  'file/regular-file',
  'extended/links',
  'extended/card',
  'extended/complex-message',
];

export type Content = { type: string } & Record<string, unknown>;

/** A person or a bot. */
export type Author = Pick<Person, 'id' | 'name'>;

/** Everything that can happen in conversations, and the pushes that tell their members. */
export function makeConversations(world: World, clients: Clients) {
  const settings = {
    memberLimit: 500,
    favoriteLimit: 200,
    sensitiveWords: ['机密代号'],
    /** Whether senders get their own message by push before the reply, after it, or not at all. */
    echo: 'after' as 'before' | 'after' | 'none',
  };

  // Called in the order they were added, during `write` and before it returns.
  const listeners: ((message: Message) => void)[] = [];
  // A message without `readers` is open to everybody; an author missing from `readers` can't see
  // it either.
  const isVisible = (message: Message, { id }: Author) =>
    !message.isRecalled && (!message.readers || message.readers.has(id));

  // A missing conversation and one the person doesn't belong to get the same 404, so the answer
  // doesn't reveal which it is.
  function find(enterprise: Enterprise, id: string, person: Author) {
    const channel = enterprise.channels.get(id);
    if (!channel?.members.has(person.id)) throw new Refusal(404, `no conversation ${id} of ${person.name}`);
    return channel;
  }
  // Recalled messages and those meant for other readers are refused just like unknown ids.
  function findMessage(enterprise: Enterprise, id: string, person: Author) {
    const message = enterprise.messages.get(id);
    if (!message?.channel.members.has(person.id) || !isVisible(message, person))
      throw new Refusal(404, `no message ${id} for ${person.name}`);
    return message;
  }

  // A message counts as delivered as soon as it is sent. Take place 50 and two recipients: one has
  // read up to 60, the other has no view yet and `readBefore` is 0. Both are in `sent`, and only
  // the first is in `read`.
  function statesOf({ channel, readers, from, place }: Message): MessageStates {
    const sent = [...(readers ?? channel.members)].filter(id => id !== from);
    const read = sent.filter(id => (channel.views.get(id)?.readUpTo ?? channel.readBefore) >= place);
    return { sent, delivered: sent, read };
  }
  // Read states are added only when the viewer is the author. Pushes pass no viewer and therefore
  // carry none.
  const describeMessage = (message: Message, viewer?: Author): ChatMessage => ({
    message: '1.0',
    id: message.id,
    type: message.type,
    channel: message.channel.id,
    creationDate: new Date(message.at).toISOString(),
    from: { user: message.from, enterprise: message.channel.enterprise.id },
    content: message.content,
    ...(viewer?.id === message.from && { states: statesOf(message) }),
  });

  // Creates the view on first use, starting from the channel's `readBefore`. That is the same
  // value `statesOf` falls back on, so creating a view doesn't change what counts as read.
  const viewOf = (channel: Channel, { id }: Author) => {
    let view = channel.views.get(id);
    if (!view) channel.views.set(id, (view = { stick: false, dnd: false, hide: false, readUpTo: channel.readBefore }));
    return view;
  };
  function describe(channel: Channel, person: Author) {
    const { stick, dnd, hide } = viewOf(channel, person);
    return {
      id: channel.id,
      enterprise: channel.enterprise.id,
      type: channel.type,
      name: channel.name,
      members: [...channel.members],
      owner: channel.owner,
      administrators: [...channel.administrators],
      serviceId: channel.serviceId,
      stick,
      dnd,
      hide,
      silent: channel.isSilent,
      input: Number(channel.takesInput),
      control: { onlyAdminInviteNewMember: channel.onlyAdminsInvite },
      creationDate: new Date(channel.createdAt).toISOString(),
      lastUpdate: new Date(channel.updatedAt).toISOString(),
    };
  }

  /** The messages of a conversation that a person may read, newest first. */
  function* newestFirst(channel: Channel, person: Author, before = channel.messages.length) {
    // Walks by index and yields lazily, so callers can stop early without going through a long
    // history. The message at `before` itself is left out.
    for (let index = before - 1; index >= 0; index--) {
      const message = channel.messages[index];
      if (isVisible(message, person)) yield message;
    }
  }
  // Collects backwards from the end or from the message `before`, then turns the page round to
  // oldest first. With five visible messages, a limit of 2 and the fourth as `before`, it finds
  // the third and second and returns second, third.
  function newest(channel: Channel, person: Author, limit: number, before?: string) {
    // Searches all stored messages, hidden ones too, so a page can still continue from a message
    // that has since been recalled. Undefined makes `newestFirst` start at the end.
    const end = before ? channel.messages.findIndex(({ id }) => id === before) : undefined;
    if (end === -1) throw new Refusal(404, `no message ${before} in ${channel.id}`);
    const found: Message[] = [];
    for (const message of newestFirst(channel, person, end)) if (found.push(message) >= limit) break;
    return found.reverse();
  }
  // Stops at the first message already read, which relies on places rising along the list. With
  // `readUpTo` 20 and places 10, 20, 30 and 40, where 30 is the person's own, the count is 1.
  // System messages aren't counted.
  function unreadOf(channel: Channel, person: Author) {
    const { readUpTo } = viewOf(channel, person);
    let count = 0;
    for (const { place, from, type } of newestFirst(channel, person)) {
      if (place <= readUpTo) break;
      if (from !== person.id && type !== 'text/system') count++;
    }
    return count;
  }

  // `place` orders messages and decides what is read, while `at` is the date shown. A message
  // written with an old date therefore still comes last and still counts as new.
  function add(channel: Channel, from: Author, { type, ...content }: Content, readers?: string[], date?: number) {
    const { messages, enterprise, members } = channel;
    const place = world.now();
    const at = date ?? place;
    const message: Message = { id: world.newId('m'), place, type, channel, from: from.id, at, content };
    // Readers who aren't members are dropped, so `readers` can't take a message outside the
    // channel.
    if (readers) message.readers = new Set(readers.filter(id => members.has(id)));
    messages.push(message);
    enterprise.messages.set(message.id, message);
    channel.updatedAt = at;
    return message;
  }
  const deliver = (message: Message, people: string[]) =>
    clients.push(message.channel.enterprise, new Set(people), 'post', '/channel/message', describeMessage(message));
  const tellStates = ({ id, channel, from }: Message, states: MessageStates) =>
    clients.push(channel.enterprise, new Set([from]), 'post', '/channel/message/state', {
      message: id,
      channel: channel.id,
      states,
    });

  /** Sends all members, and `others`, a command about what somebody has done to a group. */
  function command(channel: Channel, by: Author, name: string, params: object, others: string[] = []) {
    // In a recall, the test given to `clients.command` holds for everybody but the person who
    // recalls; for other commands it holds for nobody.
    const isRecall = name === 'message.recall';
    const body = {
      context: { action: `client.chat.${name}`, params },
      from: { id: by.id, name: by.name },
      channel: channel.id,
    };
    // `others` reaches people who aren't members, and the Set keeps anyone named twice from being
    // addressed twice.
    const people = new Set([...channel.members, ...others]);
    clients.command(channel.enterprise, people, body, id => isRecall && id !== by.id);
  }

  function make(
    enterprise: Enterprise,
    type: ChannelType,
    owner: Author,
    members: string[],
    more: Partial<Channel> = {},
  ) {
    const at = world.now();
    // `SERVICE` channels take no input, `CAST` channels only with a service id, and all other
    // types do. `more` is spread last, so it can override each of these defaults.
    const channel: Channel = {
      id: world.newId('c'),
      enterprise,
      type,
      name: '',
      owner: owner.id,
      members: new Set(members),
      administrators: new Set(),
      takesInput: type !== 'SERVICE' && (type !== 'CAST' || !!more.serviceId),
      isSilent: false,
      onlyAdminsInvite: false,
      createdAt: at,
      updatedAt: at,
      messages: [],
      files: new Map(),
      readBefore: 0,
      views: new Map(),
      ...more,
    };
    enterprise.channels.set(channel.id, channel);
    return channel;
  }

  const leads = ({ owner, administrators }: Channel, { id }: Author) => owner === id || administrators.has(id);
  function mustLead(channel: Channel, person: Author) {
    if (!leads(channel, person)) throw new Refusal(403, `${person.name} doesn't lead the group`);
  }
  // Having a position in the enterprise is what makes an id known; the first one without it is
  // named in the refusal.
  function mustKnow({ positions }: Enterprise, ids: string[]) {
    const stranger = ids.find(id => !positions.has(id));
    if (stranger) throw new Refusal(400, `nobody here has the id ${stranger}`);
  }

  /** Refuses messages that clients may not send here. */
  function mustTake(channel: Channel, from: Author, { type, text }: Content) {
    if (!MESSAGE_TYPES.includes(type)) throw new Refusal(400, `no messages of the type "${type}"`);
    if (!channel.takesInput) throw new Refusal(400, `"${channel.name}" takes no messages from its readers`);
    // Muting spares the owner and the administrators.
    if (channel.isSilent && !leads(channel, from))
      throw new Refusal(400, 'the group is muted', { errorCode: 'ChannelSilentError' });
    // Only `text` is searched, and content without it passes this check.
    if (settings.sensitiveWords.some(word => String(text ?? '').includes(word)))
      throw new Refusal(400, 'the message has a forbidden word', { errorCode: 'SensitiveWordsMatchedError' });
  }

  return {
    settings,
    /** Calls `hear` with every new message. */
    listen: (hear: (message: Message) => void) => void listeners.push(hear),
    deliver,
    command,
    mustLead,
    mustKnow,
    mustTake,
    find,
    findMessage,
    describe,
    describeMessage,
    viewOf,
    newest,
    unreadOf,
    make,

    of: (enterprise: Enterprise, person: Author) =>
      [...enterprise.channels.values()].filter(({ members }) => members.has(person.id)),

    /** The oldest messages after another one that a person may read. */
    after(enterprise: Enterprise, person: Author, cursor: string, limit: number) {
      // The starting message may lie in any conversation of the enterprise, since places are
      // compared across channels.
      const start = enterprise.messages.get(cursor);
      if (!start) throw new Refusal(404, `no message ${cursor}`);
      const found: Message[] = [];
      for (const channel of enterprise.channels.values()) {
        if (!channel.members.has(person.id)) continue;
        for (const message of newestFirst(channel, person)) {
          if (message.place <= start.place) break;
          found.push(message);
        }
      }
      // Sorting has to come before the cut: from places 140 and 120 in one channel and 130 in
      // another, a limit of 2 must keep 120 and 130.
      return found.sort((a, b) => a.place - b.place).slice(0, limit);
    },

    /**
     * Somebody writes, whether or not a client could. Returns the stored message, and a function that sends it to the
     * sender's own clients.
     */
    write(channel: Channel, from: Author, sent: Content, readers?: string[], date?: number) {
      // Storing comes first, so listeners and clients hear of a message that can already be found.
      const message = add(channel, from, sent, readers, date);
      const { sent: others = [] } = statesOf(message);
      deliver(message, others);
      for (const hear of listeners) hear(message);
      // The message goes before its states, so the sender's clients know the id that the states
      // refer to. `settings.echo` isn't consulted here; the caller decides when to run this, or
      // whether to.
      const echo = () => {
        deliver(message, [from.id]);
        tellStates(message, { delivered: others });
      };
      return { message, echo };
    },

    // Only the author may recall, up to and including 120 seconds after the shown date. Messages
    // marked `text/burn` are exempt from both conditions.
    mustRecall({ content, from, at }: Message, by: Author) {
      if (content.messageType !== 'text/burn' && (from !== by.id || Date.now() - at > RECALL_MS))
        throw new Refusal(400, 'this message can no longer be recalled', { errorCode: 40302 });
    },
    // The message stays stored with a flag, which `isVisible` uses to hide it from lists, lookups
    // and unread counts. All members get the command, even if the message had fewer readers.
    recall(message: Message, by: Author) {
      message.isRecalled = true;
      command(message.channel, by, 'message.recall', {
        messageId: message.id,
        messageCreationDate: new Date(message.at).toISOString(),
      });
    },

    /** Tells the reader's clients to remove the badge, and the authors that their messages were read. */
    markRead(channel: Channel, reader: Author) {
      // The unread messages are gathered before `readUpTo` moves; afterwards the loop would stop
      // at once and no author would be told.
      const view = viewOf(channel, reader);
      const unread: Message[] = [];
      for (const message of newestFirst(channel, reader)) {
        if (message.place <= view.readUpTo) break;
        unread.push(message);
      }
      // Moves to the last stored message, even one this reader can't see. An empty channel gives
      // 0.
      view.readUpTo = channel.messages.at(-1)?.place ?? 0;
      const path = '/channel/message/state/unread';
      clients.push(channel.enterprise, new Set([reader.id]), 'post', path, { [channel.id]: 0 });
      // Authors hear in the order of writing, and the reader's own messages are skipped.
      for (const message of unread.reverse())
        if (message.from !== reader.id) tellStates(message, { read: [reader.id] });
    },

    // Reuses an existing direct conversation between the two, so asking again doesn't create a
    // second one. The mate is checked first, so no conversation is made with an unknown id.
    openDirect(enterprise: Enterprise, person: Author, mate: string) {
      mustKnow(enterprise, [mate]);
      for (const channel of enterprise.channels.values())
        if (channel.type === 'DIRECT' && channel.members.has(person.id) && channel.members.has(mate)) return channel;
      return make(enterprise, 'DIRECT', person, [person.id, mate]);
    },
  };
}
export type Conversations = ReturnType<typeof makeConversations>;
