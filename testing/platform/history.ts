import { CONTENTS, type Scene, TEXT_FORMS } from './contents';
import type { Author, Conversations } from './conversations';
import type { Random } from './random';
import type { Channel, Enterprise, Message, Person, World } from './world';

const DAY_MS = 86_400_000;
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
const TYPES = Object.keys(CONTENTS);

/** Weeks of conversations: `count` of them for the first person, fewer for the others who can sign in. */
export function makeHistory(
  world: World,
  enterprise: Enterprise,
  { make, viewOf }: Conversations,
  { random, people, count }: { random: Random; people: Person[]; count: number },
) {
  const [hero, ...friends] = people;
  const colleagues = [...enterprise.positions.values()].flatMap(({ person }) =>
    people.includes(person) ? [] : person,
  );
  const now = Date.now();
  const weeks = 5;
  const perChannel = count > 1000 ? 12 : 45;
  const written: Message[] = [];

  /** Messages get their ids here, their places once all conversations are written. */
  function write(channel: Channel, from: Author, at: number, type: string, content: Message['content']) {
    const message: Message = {
      id: world.newId('m'),
      place: 0,
      type,
      channel,
      from: from.id,
      at,
      content,
    };
    if (content.whispers) message.readers = new Set([...(content.whispers as string[]), from.id]);
    written.push(message);
    return message;
  }
  function fill(channel: Channel, writers: Author[], amount: number) {
    const times = Array.from({ length: amount }, () => {
      const day = now - random.whole(weeks * 7) * DAY_MS;
      const at = day - (day % DAY_MS) + 3_600_000 + random.whole(9 * 3_600_000); // office hours in China
      return at < now - 3_600_000 ? at : at - DAY_MS;
    }).sort((a, b) => a - b);
    const earlier: Message[] = [];
    for (const [index, at] of times.entries()) {
      const from = random.pick(writers);
      const scene: Scene = { random, from, others: writers.filter(one => one !== from), earlier, at };
      const canRefer = index > 0 && scene.others.length > 0;
      const type = canRefer && random.chance(0.25) ? random.pick(TYPES) : 'text/plain';
      const isForm = canRefer && type === 'text/plain' && channel.type === 'GROUP' && random.chance(0.12);
      const content = (isForm ? random.pick(TEXT_FORMS) : CONTENTS[type])(scene);
      const message = write(channel, from, at, type, content);
      if (!message.readers) earlier.push(message);
    }
    channel.createdAt = (times[0] ?? now) - 60_000;
    return channel;
  }

  const shared = { createdAt: now - weeks * 7 * DAY_MS };
  for (const person of people) fill(make(enterprise, 'FILE_TRANSFER', person, [person.id], shared), [person], 6);
  for (const friend of friends)
    fill(make(enterprise, 'DIRECT', hero, [hero.id, friend.id], shared), [hero, friend], perChannel);

  const groups = Math.ceil(count * 0.4);
  for (let index = 0; index < groups; index++) {
    const size = index === 1 ? 200 : 3 + random.whole(25);
    const guests = random.some(colleagues, size);
    const members = [hero, ...(index < 6 ? friends : []), ...guests];
    const name = GROUP_NAMES[index % GROUP_NAMES.length] + (index < GROUP_NAMES.length ? '' : ` ${index}`);
    const owner = random.chance(0.3) ? hero : members[1];
    const group = make(
      enterprise,
      'GROUP',
      owner,
      members.map(({ id }) => id),
      { name, ...shared },
    );
    if (members.length > 4) group.administrators.add(members[2].id);
    fill(group, members.slice(0, 9), perChannel);
    const memberUsers = members.filter(one => one !== owner).map(({ id, name }) => ({ id, name }));
    const extra = { fromName: owner.name, fromid: owner.id, members: memberUsers.map(one => one.name), memberUsers };
    write(group, owner, group.createdAt, 'text/system', { text: 'GROUP_CHAT_CREATE', extra });
    if (index) continue;
    const key = String(now - 1_515_513_600_000);
    const mention = { text: `@${key} 发布方案请你确认一下`, mentions: { [key]: hero.id } };
    write(group, members[1], now - 1_800_000, 'text/plain', mention);
  }
  for (const mate of random.some(colleagues, count - groups - friends.length - 1))
    fill(
      make(enterprise, 'DIRECT', random.chance(0.5) ? hero : mate, [hero.id, mate.id], shared),
      [hero, mate],
      perChannel,
    );

  for (const service of enterprise.services) {
    const staff = [friends[friends.length - 1], ...random.some(colleagues, 4)];
    const members = staff.map(({ id }) => id);
    const group = make(enterprise, 'GROUP', staff[1], members, { name: `${service.name}值班`, ...shared });
    service.group = fill(group, staff, 10).id;
  }
  for (const { id, botId } of enterprise.services.slice(0, 2))
    for (const person of people) {
      const cast = make(enterprise, 'CAST', person, [person.id], { name: botId, serviceId: id, ...shared });
      fill(cast, [{ id: botId, name: '' }], 8);
    }
  const notices = make(
    enterprise,
    'SERVICE',
    hero,
    people.map(({ id }) => id),
    { name: enterprise.bots[0].id, ...shared },
  );
  fill(notices, [enterprise.bots[0]], 20);

  written.sort((a, b) => a.at - b.at);
  for (const message of written) {
    const { channel } = message;
    message.place = world.nextPlace();
    channel.messages.push(message);
    channel.updatedAt = message.at;
    enterprise.messages.set(message.id, message);
  }
  // Most was read; a few conversations have unread messages, are pinned or muted.
  for (const [index, channel] of [...enterprise.channels.values()].entries()) {
    const last = channel.messages.at(-1)?.place ?? 0;
    channel.readBefore = last;
    if (index % 5 === 0 || channel.name === GROUP_NAMES[0])
      for (const person of people)
        viewOf(channel, person).readUpTo = channel.messages.at(-2 - (index % 7))?.place ?? last;
    if (index === 6 || index === 9) viewOf(channel, hero).stick = true;
    if (index === 8) viewOf(channel, hero).dnd = true;
  }
}
