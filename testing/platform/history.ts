/*
 * Invents conversations and puts them into the world in two stages. Messages are first collected
 * in a list that all channels share, and settle then moves them into their channels. Until then a
 * channel doesn't show them, so settle has to follow the last write or fill.
 */
import { siteAt } from './appCenter';
import { CONTENTS, type Scene, TEXT_FORMS } from './contents';
import type { Author, Content } from './conversations';
import type { House } from './house';
import type { Random } from './random';
import type { Channel, Message } from './world';

const DAY_MS = 86_400_000;
const TYPES = Object.keys(CONTENTS);

/** Fills conversations with messages of several weeks. */
export function makeWriter({ world, files, address }: House, random: Random) {
  /** Messages that aren't in their conversations yet. */
  let written: Message[] = [];
  const now = Date.now();

  /** What a message by one of the writers can be made from. */
  function sceneOf(channel: Channel, from: Author, writers: Author[], at: number, earlier = channel.messages): Scene {
    return {
      random,
      site: siteAt(address('apps')),
      from,
      others: writers.filter(one => one !== from),
      earlier,
      at,
      nameOf: id => world.people.get(id)?.name ?? '',
      file: (name, wanted) => files.addSample(channel, name, at, wanted),
    };
  }

  /** A message that somebody might write, mostly a text. */
  function invent(scene: Scene, { type: channelType }: Channel): Content {
    // Other kinds of content may refer to earlier messages or other people, so without both only
    // plain text is possible.
    const canRefer = scene.earlier.length > 0 && scene.others.length > 0;
    const type = canRefer && random.chance(0.25) ? random.pick(TYPES) : 'text/plain';
    const isForm = canRefer && type === 'text/plain' && channelType === 'GROUP' && random.chance(0.12);
    return { type, ...(isForm ? random.pick(TEXT_FORMS) : CONTENTS[type])(scene) };
  }

  function write(channel: Channel, from: Author, at: number, type: string, content: Message['content']) {
    const message: Message = { id: world.newId('m'), place: 0, type, channel, from: from.id, at, content };
    // The author of a whispered message belongs to its readers, too.
    if (content.whispers) message.readers = new Set([...(content.whispers as string[]), from.id]);
    written.push(message);
    return message;
  }

  function fill(channel: Channel, writers: Author[], amount: number, days = 35) {
    const times = Array.from({ length: amount }, () => {
      const day = now - random.whole(days) * DAY_MS;
      // Cuts the time down to midnight UTC and adds one to ten hours: 01:00 to 10:00 UTC is 09:00
      // to 18:00 in China.
      const at = day - (day % DAY_MS) + 3_600_000 + random.whole(9 * 3_600_000); // office hours in China
      // Times in the future or within the last hour move back by a day, which puts them safely in
      // the past.
      return at < now - 3_600_000 ? at : at - DAY_MS;
    }).sort((a, b) => a - b);
    const earlier: Message[] = [];
    for (const at of times) {
      const from = random.pick(writers);
      const scene = sceneOf(channel, from, writers, at, earlier);
      const { type, ...content } = invent(scene, channel);
      const message = write(channel, from, at, type, content);
      // Whispered messages are kept from later ones, which might quote them to people who can't
      // read them.
      if (!message.readers) earlier.push(message);
    }
    channel.createdAt = (times[0] ?? now) - 60_000;
    return channel;
  }

  /** Moves all new messages into their conversations, sorted by date and read by everybody. */
  function settle() {
    let latest = 0;
    for (const message of written.sort((a, b) => a.at - b.at)) {
      const { channel } = message;
      // Places rise strictly across all channels, even for equal times: 5000, 5000 and 5001 become
      // 5000, 5001 and 5002.
      latest = message.place = Math.max(message.at, latest + 1);
      channel.messages.push(message);
      channel.readBefore = message.place;
      channel.updatedAt = message.at;
      channel.enterprise.messages.set(message.id, message);
    }
    // A second call must not add the same messages again.
    written = [];
  }

  return { random, sceneOf, invent, write, fill, settle };
}
export type Writer = ReturnType<typeof makeWriter>;
