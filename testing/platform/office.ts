/*
 * Fills an enterprise with invented conversations. Each channel is created by `make` and then
 * handed to `fill` with the people who write in it, and `settle` follows once the channels are
 * filled. `openOffice` sets read marks, pins and mutes only after that, by the position of a
 * channel in the enterprise's map, so the order of creation decides which conversations get them.
 */
import type { Conversations } from './conversations';
import type { Writer } from './history';
import { ASSISTANT } from './setup';
import type { Enterprise, Person } from './world';

const GROUP_NAMES = [
  '3.5 版本发布',
  '全员群',
  '设计评审',
  '周五羽毛球',
  '客户支持值班',
  'Overseas Launch',
  '数据平台重构',
  '午饭去哪儿',
  '招聘面试安排',
  '行政通知',
  '安全演练小组',
  '年会筹备',
  '新员工交流',
  'Design Crit',
  '接口联调',
  '读书会',
  '周报收集',
  '机房搬迁',
];
/**
 * Names start again after the eighteenth, with the index to tell them apart: 0 gives `3.5 版本发布`,
 * and 18 gives `3.5 版本发布 18`.
 */
const groupName = (index: number) =>
  GROUP_NAMES[index % GROUP_NAMES.length] + (index < GROUP_NAMES.length ? '' : ` ${index}`);

/** Everybody except these people and the assistant, who isn't in any group. */
export const colleaguesOf = ({ positions }: Enterprise, people: Person[]) =>
  [...positions.values()].flatMap(({ person }) => (people.includes(person) || person.code === ASSISTANT ? [] : person));

/** Adds groups of a person with a few colleagues each. `from` is the number of the first one's name. */
export function addGroups(
  enterprise: Enterprise,
  { make }: Conversations,
  { random, fill, settle }: Writer,
  person: Person,
  { count, messages = 3, days = 35, from = 0 }: { count: number; messages?: number; days?: number; from?: number },
) {
  const colleagues = colleaguesOf(enterprise, [person]);
  const groups = Array.from({ length: count }, (_, index) => {
    // The first colleague, `members[1]`, becomes the owner below, so the person is an ordinary
    // member.
    const members = [person, ...random.some(colleagues, 2 + random.whole(6))];
    const ids = members.map(({ id }) => id);
    return fill(make(enterprise, 'GROUP', members[1], ids, { name: groupName(from + index) }), members, messages, days);
  });
  settle();
  return groups.map(({ id }) => id);
}

/** Creates an enterprise's conversations: `count` for the first person, fewer for the others who can sign in. */
export function openOffice(
  enterprise: Enterprise,
  { make, viewOf }: Conversations,
  { random, fill, write, settle }: Writer,
  { people, count }: { people: Person[]; count: number },
) {
  const [hero, ...friends] = people;
  const colleagues = colleaguesOf(enterprise, people);
  const now = Date.now();
  // Large offices get shorter conversations to limit the total: 2000 channels with 12 messages
  // make 24,000, where 45 would make 90,000.
  const perChannel = count > 1000 ? 12 : 45;

  for (const person of people) fill(make(enterprise, 'FILE_TRANSFER', person, [person.id]), [person], 6);
  for (const friend of friends)
    fill(make(enterprise, 'DIRECT', hero, [hero.id, friend.id]), [hero, friend], perChannel);

  const groups = Math.ceil(count * 0.4);
  for (let index = 0; index < groups; index++) {
    const size = index === 1 ? 200 : 3 + random.whole(25);
    const guests = random.some(colleagues, size);
    // Friends join only the first six groups, so they have fewer conversations than the first
    // person.
    const members = [hero, ...(index < 6 ? friends : []), ...guests];
    const owner = random.chance(0.3) ? hero : members[1];
    const ids = members.map(({ id }) => id);
    const group = make(enterprise, 'GROUP', owner, ids, { name: groupName(index) });
    // The administrator is somebody other than the owner. The owner is at 0 or 1, so place 2 is
    // free, and place 0 is used only if the first person isn't the owner and the index is even.
    if (members.length > 4) group.administrators.add(members[owner === hero || index % 2 ? 2 : 0].id);
    fill(group, members.slice(0, 9), perChannel);
    const memberUsers = members.filter(one => one !== owner).map(({ id, name }) => ({ id, name }));
    const extra = { fromName: owner.name, fromid: owner.id, members: memberUsers.map(one => one.name), memberUsers };
    write(group, owner, group.createdAt, 'text/system', { text: 'GROUP_CHAT_CREATE', extra });
    if (index) continue;
    // The same key stands after the `@` in the text and in `mentions`, which links that part of
    // the text to the first person.
    const key = String(now - 1_515_513_600_000);
    const mention = { text: `@${key} 发布方案请你确认一下`, mentions: { [key]: hero.id } };
    write(group, members[1], now - 1_800_000, 'text/plain', mention);
  }
  // What remains of `count` after the groups, the friends and one file transfer. A count of 100
  // with two friends leaves 100 - 40 - 2 - 1 = 57. The channels of services and bots below come on
  // top.
  for (const mate of random.some(colleagues, count - groups - friends.length - 1))
    fill(make(enterprise, 'DIRECT', random.chance(0.5) ? hero : mate, [hero.id, mate.id]), [hero, mate], perChannel);

  for (const [index, service] of enterprise.services.entries()) {
    // The person at place 1 owns the group: the first person for the third service, a random
    // colleague for the others.
    const staff = [friends[friends.length - 1], ...(index === 2 ? [hero] : []), ...random.some(colleagues, 4)];
    const members = staff.map(({ id }) => id);
    const group = make(enterprise, 'GROUP', staff[1], members, { name: `${service.name}值班`, serviceId: service.id });
    service.group = fill(group, staff, index < 3 ? 10 : 1).id;
  }
  for (const { id, botId } of enterprise.services.slice(0, 2))
    for (const person of people) {
      const cast = make(enterprise, 'CAST', person, [person.id], { name: botId, serviceId: id });
      fill(cast, [{ id: botId, name: '' }], 8);
    }
  const [notices] = enterprise.bots;
  const everybody = people.map(({ id }) => id);
  fill(make(enterprise, 'SERVICE', hero, everybody, { name: notices.id }), [notices], 20);
  settle();

  // Most messages are read. A few conversations have unread messages, or are pinned or muted.
  for (const [index, channel] of [...enterprise.channels.values()].entries()) {
    // The mark is set before the newest message: index 0 leaves one message after it, and index 5
    // leaves six. If a channel has too few messages, `at` finds none and `readBefore` is used.
    if (index % 5 === 0 || channel.name === GROUP_NAMES[0])
      for (const person of people)
        viewOf(channel, person).readUpTo = channel.messages.at(-2 - (index % 7))?.place ?? channel.readBefore;
    if (index === 6 || index === 9) viewOf(channel, hero).stick = true;
    if (index === 8) viewOf(channel, hero).dnd = true;
  }
}
