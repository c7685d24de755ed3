/*
 * Fills an enterprise with conversations that show rare cases to the first person: samples of
 * messages, an album, searchable words, extreme groups, empty chats and notices. Small helpers
 * make a group or write a message, and the steps at the end of the function call them in turn. All
 * times count back from one moment taken at the start. Read positions are set last, because they
 * are found by counting back from a conversation's final message.
 */
import { cardsOf, picture, regularFile } from './contents';
import type { Conversations } from './conversations';
import type { Writer } from './history';
import { colleaguesOf } from './office';
import { announcement, FILES, RARITIES, REPLIES } from './rarities';
import { ASSISTANT } from './setup';
import { type Channel, deskOf, type Enterprise, type Message, type Person } from './world';

const DAY_MS = 86_400_000;
const MINUTE_MS = 60_000;

/** Adds conversations of the first person that show rare cases. */
export function addShowcase(
  enterprise: Enterprise,
  { make, viewOf }: Conversations,
  { random, fill, write, settle, sceneOf }: Writer,
  people: Person[],
) {
  // At least two people are needed: the first is the one who looks, and the second writes or owns
  // much of what is shown.
  const [hero, friend] = people;
  const colleagues = colleaguesOf(enterprise, people);
  const now = Date.now();
  // The extra fields are spread last, so a caller's mentions replace the empty ones.
  const say = (channel: Channel, at: number, text: string, more: object = {}) =>
    write(channel, friend, at, 'text/plain', { text, mentions: {}, ...more });
  const groupOf = (name: string, messages = 5, more: Partial<Channel> = {}) => {
    const members = [hero, friend, ...random.some(colleagues, 4)];
    const ids = members.map(({ id }) => id);
    // The first person is a member of the group but is left out of the people handed to fill.
    return fill(make(enterprise, 'GROUP', friend, ids, { name, ...more }), members.slice(1), messages);
  };

  function addSamples(name: string, makers: typeof RARITIES, days: number) {
    const group = groupOf(name, 2);
    const earlier: Message[] = [];
    for (const [index, make] of makers.entries()) {
      // Samples are a minute apart. With 0.1 days the first one is 144 minutes old, so more than
      // 145 samples would reach into the future.
      const at = now - days * DAY_MS + index * MINUTE_MS;
      const scene = sceneOf(group, friend, [hero, friend], at, earlier);
      const { type, ...content } = make(scene);
      // The same array is in every scene, so a later maker can refer to the messages written
      // before it, as replies need.
      earlier.push(write(group, friend, at, type, content));
      group.announcement ??= { text: announcement(scene.site), at };
    }
  }
  function addAssistant() {
    const known = [...enterprise.positions.values()].map(({ person }) => person);
    const assistant = known.find(({ code }) => code === ASSISTANT) ?? friend;
    const chat = make(enterprise, 'DIRECT', hero, [hero.id, assistant.id]);
    for (const [index, card] of cardsOf(sceneOf(chat, assistant, [hero, assistant], now)).entries())
      write(chat, assistant, now - (120 - index) * MINUTE_MS, 'extended/card', { detail: JSON.stringify(card) });
  }
  /** Pictures of three years: two in most months, and five, six or many in some. */
  function addAlbum() {
    const album = groupOf('团队相册', 0);
    for (let month = 0; month < 36; month++)
      for (let index = 0; index < ({ 3: 5, 4: 6, 7: 300 }[month] ?? 2); index++) {
        // A month counts as 30 days. Month 7 starts 211 days ago, and its 300 pictures, a minute
        // apart, reach back five hours from there, so months don't overlap.
        const at = now - (month * 30 + 1) * DAY_MS - index * MINUTE_MS;
        const file = sceneOf(album, friend, [], at).file(`活动 ${month}-${index} 640x480.png`, 60_000);
        write(album, friend, at, 'media/image', picture(file));
      }
  }
  /**
   * Words to search for: one that occurs in several conversations and in every kind of message, and one that occurs
   * once.
   */
  function addWords(channels: Channel[]) {
    for (const [index, channel] of channels.entries()) {
      const at = now - (20 + index) * DAY_MS;
      const file = sceneOf(channel, friend, [], at).file('候鸟计划 预算.xlsx');
      const link = { url: 'https://example.com/', title: 'Migration plan', subtitle: '候鸟计划的说明' };
      say(channel, at, '@77 候鸟计划下周启动 [OK] kickoff', { mentions: { 77: hero.id } });
      write(channel, friend, at + 1, 'file/regular-file', regularFile(file));
      write(channel, friend, at + 2, 'extended/links', link);
      say(channel, at + 3, '候鸟计划只告诉你', { whispers: [hero.id] });
      // The message is written normally first and then marked through the object that write
      // returns.
      say(channel, at + 4, '候鸟计划取消了').isRecalled = true;
    }
    say(channels[0], now - 19 * DAY_MS, '谁见过独角鲸？');
  }

  addSamples('消息样例', RARITIES, 3);
  addSamples('文件样例', FILES, 0.1);
  addSamples('回复样例', REPLIES, 2);
  addAssistant();
  addAlbum();

  const busy = groupOf('告警转发', 160);
  const hidden = groupOf('旧项目', 10);
  const mention = groupOf('需求讨论', 20);
  addWords([busy, hidden, mention]);
  // This request and the fifteen additions after it make the 16 messages that are left unread in
  // this group below.
  say(mention, now - 50 * MINUTE_MS, '@77 请看一下这个需求', { mentions: { 77: hero.id } });
  for (let minute = 1; minute <= 15; minute++) say(mention, now - (50 - minute) * MINUTE_MS, `第 ${minute} 点补充`);

  // The name has 15 characters; 14 repeats make 210, which are cut to 200.
  groupOf('跨部门协作与客户成功联合推进会'.repeat(14).slice(0, 200));
  groupOf('只读公告群', 5, { isSilent: true });
  groupOf('只有管理员能邀请', 5, { onlyAdminsInvite: true });
  const everybody = [...enterprise.positions.keys()];
  // A group with the highest number of members, some of whom have left, and one that is as large as the enterprise
  // allows.
  const left = Array.from({ length: 500 }, (_, index) => String(2_000_001 + index));
  // Current people come first, so an enterprise of 300 gets 200 departed ids, and one with 500 or
  // more gets none.
  groupOf('满员的群').members = new Set([...everybody, ...left].slice(0, 500));
  groupOf('全体员工').members = new Set(everybody.slice(0, 10_000));

  // Two conversations without a message: one that the user has opened, and one that somebody else has.
  const talks = [...enterprise.channels.values()].filter(({ type }) => type === 'DIRECT');
  // Leaves out colleagues who are already in a direct conversation, so that the two chats made
  // here are new and stay empty.
  const strangers = colleagues.filter(({ id }) => !talks.some(({ members }) => members.has(id)));
  for (const [index, stranger] of strangers.slice(0, 2).entries())
    make(enterprise, 'DIRECT', index ? hero : stranger, [hero.id, stranger.id]);
  // Accounts that only send notices, and one that also accepts answers.
  for (const [index, bot] of enterprise.bots.slice(-2).entries()) {
    // Only the second of the two bots accepts input; an enterprise with a single bot gets none
    // that does.
    const notices = make(enterprise, 'CAST', hero, [hero.id], { name: bot.id, takesInput: index === 1 });
    write(fill(notices, [bot], 6), bot, now - DAY_MS, 'text/plain', { text: '候鸟计划提醒：明天截止', mentions: {} });
  }
  // Comes after the last message is written and before the places of messages are read below.
  settle();

  // Without a service conversation busy stands in, and its later entry of 3 replaces the 120. With
  // 2 unread messages, at(-3) is the last one read; a conversation that is too short gives 0, so
  // nothing counts as read.
  const service = [...enterprise.channels.values()].find(({ type, serviceId }) => type === 'CAST' && serviceId) ?? busy;
  for (const [channel, unread] of [
    [busy, 120],
    [hidden, 2],
    [mention, 16],
    [service, 3],
  ] as const)
    viewOf(channel, hero).readUpTo = channel.messages.at(-1 - unread)?.place ?? 0;
  viewOf(hidden, hero).hide = true;

  // The person's chosen apps. The last ones are in no category.
  const app = (place: number) => `app${enterprise.id}${place}`;
  const desk = deskOf(enterprise, hero);
  // For an enterprise with id 7, place 10 becomes "app710". These are the apps that the
  // DeskSelectedFunctions setting returns until the person saves another list.
  desk.commonApps = [1, 6, 10, 99].map(place => ({ appID: app(place) }));
  desk.badges = { [app(1)]: 5, [app(4)]: 120, [app(98)]: 2 };
}
