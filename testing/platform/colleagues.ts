import type { Conversations } from './conversations';
import type { Random } from './random';
import type { Channel, Message, Person, World } from './world';

const ANSWERS = [
  '好的，收到 [OK]',
  '我看一下，稍后回你',
  '可以，就这么定',
  'Sure, give me ten minutes.',
  '这个问题我也遇到过，重启一下试试',
  '哈哈 [笑哭]',
  '明天上午方便吗？',
];

/** A few people who read what is written to them, answer, mention who wrote, and now and then take a message back. */
export function makeColleagues(world: World, conversations: Conversations, known: Person[], random: Random) {
  const state = { isOn: false };
  const timers = new Set<NodeJS.Timeout>();
  const later = (ms: number, run: () => void) => {
    const timer = setTimeout(() => {
      timers.delete(timer);
      if (state.isOn) run();
    }, ms);
    timers.add(timer.unref());
  };

  function answer(channel: Channel, colleague: Person, to: Person) {
    if (!channel.members.has(colleague.id) || channel.isSilent) return;
    const text = random.pick(ANSWERS);
    const key = String(Date.now() - 1_515_513_600_000);
    const isMention = channel.type === 'GROUP' && random.chance(0.5);
    const content = isMention ? { text: `@${key} ${text}`, mentions: { [key]: to.id } } : { text, mentions: {} };
    const { message } = conversations.write(channel, colleague, { type: 'text/plain', ...content });
    if (random.chance(0.15)) later(4000, () => conversations.recall(message, colleague));
  }

  conversations.listen(({ channel, from, readers }: Message) => {
    const writer = known.find(({ id }) => id === from);
    if (!state.isOn || !writer) return;
    const others = [...channel.members].filter(
      id => !known.some(one => one.id === id) && (!readers || readers.has(id)),
    );
    const colleague = others.length && world.people.get(random.pick(others));
    if (!colleague) return;
    later(1200, () => conversations.markRead(channel, colleague));
    later(2500 + random.whole(2500), () => answer(channel, colleague, writer));
  });

  return {
    turn(isOn: boolean) {
      state.isOn = isOn;
    },
    close() {
      for (const timer of timers) clearTimeout(timer);
    },
  };
}
export type Colleagues = ReturnType<typeof makeColleagues>;
