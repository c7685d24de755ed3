/*
 * Plays the people who can't sign in, so that a person alone on the platform gets reactions. A
 * listener sees the written messages and answers only those by known people; since colleagues
 * aren't known, their own messages start no endless exchange. Reactions are scheduled through
 * `later`, which looks at the switch when the time has come. A separate chain of timers makes
 * colleagues write first.
 */
import type { House } from './house';
import type { Random } from './random';
import type { Channel, Message, Person } from './world';

const ANSWERS = [
  '好的，收到 [OK]',
  '我看一下，稍后回你',
  '可以，就这么定',
  'Sure, give me ten minutes.',
  '这个问题我也遇到过，重启一下试试',
  '哈哈 [笑哭]',
  '明天上午方便吗？',
];

/**
 * Simulates colleagues, who read what is written to them, answer, mention the writer, and sometimes recall a message.
 */
export function makeColleagues(
  { world, clients, conversations }: Pick<House, 'world' | 'clients' | 'conversations'>,
  /** The people who can sign in. All others are colleagues. */
  known: Person[],
  random: Random,
) {
  let isOn = false;
  const timers = new Set<NodeJS.Timeout>();
  // Whether the colleagues are on is checked when the timer fires, so turning them off silences
  // what is already scheduled. The set holds the pending timers for `close`, and unref lets the
  // process end without waiting for them.
  const later = (ms: number, run: () => void) => {
    const timer = setTimeout(() => {
      timers.delete(timer);
      if (isOn) run();
    }, ms);
    timers.add(timer.unref());
  };

  // Picks somebody who is a member, may read the message and isn't known. Gives undefined if there
  // is nobody.
  function colleagueIn({ members }: Channel, readers = members) {
    const ids = [...members].filter(id => readers.has(id) && !known.some(one => one.id === id));
    return ids.length ? world.people.get(random.pick(ids)) : undefined;
  }

  function speak(channel: Channel, colleague: Person, to: Person) {
    // Seconds may have passed since the colleague was chosen; they may have left the group, or it
    // may have been silenced.
    if (!channel.members.has(colleague.id) || channel.isSilent) return;
    const text = random.pick(ANSWERS);
    // The same key stands after the @ in the text and in `mentions`, where it leads to the
    // person's id.
    const key = String(Date.now() - 1_515_513_600_000);
    const isMention = channel.type === 'GROUP' && random.chance(0.5);
    const content = isMention ? { text: `@${key} ${text}`, mentions: { [key]: to.id } } : { text, mentions: {} };
    const { message } = conversations.write(channel, colleague, { type: 'text/plain', ...content });
    if (random.chance(0.15)) later(4000, () => conversations.recall(message, colleague));
  }

  /** A service account forwards a question to its staff, and answers it. */
  function serve({ channel, content }: Message, asker: Person) {
    // In a service's conversation the channel's name is the id of the bot, which therefore signs
    // both messages.
    const { enterprise, name, serviceId } = channel;
    const account = { id: name, name: '' };
    // Without a group for the staff nothing is forwarded, but the asker still gets the answer.
    const group = enterprise.channels.get(enterprise.services.find(({ id }) => id === serviceId)?.group ?? '');
    const say = (place: Channel, text: string) =>
      conversations.write(place, account, { type: 'text/plain', text, mentions: {} });
    if (group) say(group, `${asker.name}：${content.text ?? '[文件]'}`);
    later(2000, () => say(channel, '已收到，值班同事会尽快处理。'));
  }

  conversations.listen(message => {
    const { channel, from, readers } = message;
    const writer = known.find(({ id }) => id === from);
    if (isOn && writer && channel.type === 'CAST') return serve(message, writer);
    const colleague = isOn && writer && colleagueIn(channel, readers);
    if (!colleague) return;
    later(1200, () => conversations.markRead(channel, colleague));
    // Most of the others read it within a minute; one in eight never does.
    for (const id of readers ?? channel.members) {
      // The remainder makes it the same people each time: 1000008 is divisible by 8 and never
      // reads, 1000009 does. The chosen colleague is left out, having been marked above.
      const reader = world.people.get(id);
      if (reader && reader !== colleague && !known.includes(reader) && Number(id) % 8)
        later(2000 + random.whole(58_000), () => conversations.markRead(channel, reader));
    }
    // The answer comes after 2.5 seconds at the earliest, when the colleague has already read the
    // message at 1.2 seconds.
    later(2500 + random.whole(2500), () => speak(channel, colleague, writer));
  });

  /** A colleague writes first to somebody whose client is connected. */
  function startTalk() {
    const client = clients.all().find(({ socket }) => socket);
    const channel = client && random.pick(conversations.of(client.enterprise, client.person));
    const colleague = channel && colleagueIn(channel);
    if (colleague) speak(channel, colleague, client.person);
    // Schedules itself again even if no client was connected. The chain ends when a turn comes due
    // while the colleagues are off.
    later(20_000 + random.whole(40_000), startTalk);
  }

  return {
    turn(on: boolean) {
      // Only the change from off to on starts the chain; a repeated call would otherwise add a
      // second one.
      if (on && !isOn) later(10_000, startTalk);
      isOn = on;
    },
    close() {
      for (const timer of timers) clearTimeout(timer);
    },
  };
}
export type Colleagues = ReturnType<typeof makeColleagues>;
