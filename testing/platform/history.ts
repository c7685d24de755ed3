import type { Author, Conversations } from './conversations';
import type { Random } from './random';
import type { Channel, Enterprise, Message, Person, World } from './world';

const DAY_MS = 86_400_000;
const LINES = [
  '早上好，今天的站会改到十点',
  '收到，我马上处理',
  '这个版本的测试报告已经发到群里了，大家有空看一下',
  '客户那边反馈登录有点慢，谁方便查一下？',
  '已经修好了，下午发布 [OK]',
  'Could you review the draft before lunch? I changed the second chapter.',
  '会议室订好了，三楼“云台”',
  '辛苦了 [强]',
  'The staging server is back, please try again.',
  '这周五之前能给我一版设计稿吗？',
  '没问题，周四给你',
  '文档在 https://wiki.example.com/release/3.5 ，里面有详细步骤',
  '我在路上，十分钟后到',
  '预算表我更新了一下，第三页的数字以这个为准',
  'Sounds good, let us go with the second option.',
  '中午一起吃饭？ [吃饭]',
  '这个需求先放一放，下个迭代再排',
  '我这边看不到附件，能再发一次吗',
  '合同已经盖章，原件快递给客户了',
  '昨天的问题找到原因了：缓存没有更新。\n处理办法：\n1. 清理旧数据\n2. 重新部署\n3. 观察一天',
  'OK',
  '谢谢！',
  '大家注意一下，明天上午九点到十一点系统维护',
  '请问报销流程找谁？',
  'Thanks for the quick fix!',
  '新同事今天入职，欢迎欢迎 [鼓掌]',
  '这个价格客户能接受，可以推进了',
  '我把接口文档补全了，前后端对一下字段',
  '下雨了，记得带伞',
  '周报模板换了，在共享盘里',
];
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
const FILES = [
  '项目计划.docx/Word',
  '第四季度预算.xlsx/Excel',
  '产品介绍.pptx/PPT',
  '会议纪要.pdf/PDF',
  '日志.zip/Archived',
  'readme.txt/txt',
];
const PICTURES = ['现场照片 960x640.png', '界面草图 640x960.png', '流程图 800x500.png', '二维码 300x300.png'];

interface Scene {
  random: Random;
  channel: Channel;
  from: Author;
  /** Everybody else who writes there. */
  others: Author[];
  earlier: Message[];
  at: number;
}
const folderOf = (at: number) => new Date(at).toISOString().slice(0, 7);
const secondsOf = (at: number) => Math.round(at / 1000);

/** The content of each message type as clients send it. */
const CONTENTS: Record<string, (scene: Scene) => Record<string, unknown>> = {
  'text/plain': ({ random }) => ({ text: random.pick(LINES), mentions: {} }),
  'text/markdown': () => ({
    text: '**发布清单**\n\n- [x] 数据库升级\n- [ ] 灰度 10%\n- 说明见[发布手册](https://wiki.example.com/release)',
    mentions: {},
  }),
  'comment/text-plain': ({ random, earlier }) => ({
    message: random.pick(earlier).id,
    text: random.pick(LINES),
    mentions: {},
  }),
  'media/image': ({ random, at }) => {
    const name = random.pick(PICTURES);
    const [width, height] = (/(\d+)x(\d+)/.exec(name) ?? []).slice(1).map(Number);
    const size = 200_000 + random.whole(400_000);
    return { name, raw: { width, height, size, media: `/${folderOf(at)}/${name}|${size}` } };
  },
  'file/regular-file': ({ random, at }) => {
    const [name, category] = random.pick(FILES).split('/');
    const size = 2_000 + random.whole(3_000_000);
    return { name, category, size, media: `/${folderOf(at)}/${name}|${size}` };
  },
  'media/voice': ({ random, at }) => {
    const duration = 1 + random.whole(40);
    return { duration, media: `/${folderOf(at)}/语音 ${duration}s.wav|${duration * 8000 + 44}` };
  },
  'media/video': ({ at }) => {
    const media = `/${folderOf(at)}/演示.mp4|4200000`;
    return {
      name: '演示.mp4',
      category: 'Videos',
      size: 4_200_000,
      media,
      duration: 12,
      thumbnail: { media, width: 1280, height: 720 },
      cover: '',
    };
  },
  'extended/links': () => ({
    url: 'https://news.example.com/article/2027',
    title: '行业观察：协作软件的下一个十年',
    subtitle: '从即时沟通到知识沉淀',
  }),
  'extended/card': ({ random, from, others, at }) => {
    const date = new Date(at).toISOString().slice(0, 10);
    const person = { id: from.id, realName: from.name };
    const place = { pcUrl: 'https://apps.example.com/task', url: 'https://apps.example.com/m/task' };
    const task = {
      type: 'supervise',
      taskName: '整理客户清单',
      taskContent: '按地区汇总，周五前发出',
      startDate: date,
      endDate: date,
    };
    return {
      detail: JSON.stringify(
        random.pick([
          {
            type: 'daily',
            userId: from.id,
            pointDate: date,
            mode: '办公室',
            locations: ['北京'],
            amPoint: '评审方案',
            pmPoint: '联调接口',
            nightPoint: '',
            button: place,
          },
          { ...task, taskEditable: 1, responsiblePerson: [], data: { task: 7 } },
          {
            ...task,
            responsiblePerson: others.slice(0, 2).map(({ id, name }) => ({ id, realName: name })),
            taskdetail: place,
          },
          {
            type: 'approve_universal_card',
            categoryName: '请假',
            name: `${from.name}的请假申请`,
            descriptionList: ['年假 1 天'],
            submitter: person,
            startTime: date,
            taskdetail: { ...place, title: '查看详情' },
          },
        ]),
      ),
    };
  },
  'extended/complex-message': ({ random, earlier, others, at }) => ({
    title: '聊天记录',
    messageList: Array.from({ length: 4 }, (_, index) => {
      const sender = random.pick(others);
      return {
        parentCid: earlier[0].channel.id,
        type: 'text/plain',
        text: random.pick(LINES),
        mentions: {},
        sendUserId: sender.id,
        sendUserName: sender.name,
        sendTime: secondsOf(at) - 600 + index * 60,
        tmpId: `${at}.${index}`,
      };
    }),
  }),
};
const TYPES = Object.keys(CONTENTS);
/** Texts are the rule, with the special forms that they can have. */
const TEXTS: ((scene: Scene) => Record<string, unknown>)[] = [
  ({ random, others, at }) => {
    const key = String(at - 1_515_513_600_000);
    return { text: `@${key} ${random.pick(LINES)}`, mentions: { [key]: random.pick(others).id } };
  },
  ({ random }) => ({ text: `@10 ${random.pick(LINES)}`, mentions: { 10: 'EVERYBODY' } }),
  ({ random }) => ({ text: random.pick(LINES), mentions: {}, messageType: 'text/burn' }),
  ({ random, others }) => ({ text: random.pick(LINES), mentions: {}, whispers: [random.pick(others).id] }),
];

/** Weeks of conversations: `count` of them for the first person, fewer for the others who can sign in. */
export function makeHistory(
  world: World,
  enterprise: Enterprise,
  { make, viewOf }: Conversations,
  { random, people, count }: { random: Random; people: Person[]; count: number },
) {
  const [hero, ...friends] = people;
  const colleagues = [...enterprise.positions.values()].map(({ person }) => person);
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
      const scene: Scene = { random, channel, from, others: writers.filter(one => one !== from), earlier, at };
      const isSpecial = index > 0 && scene.others.length > 0 && random.chance(0.25);
      const type = isSpecial ? random.pick(TYPES) : 'text/plain';
      const isForm =
        type === 'text/plain' && channel.type === 'GROUP' && scene.others.length > 0 && random.chance(0.12);
      const content = (isForm ? random.pick(TEXTS) : CONTENTS[type])(scene);
      earlier.push(write(channel, from, at, type, content));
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
    const members = [...new Set([hero, ...(index < 6 ? friends : []), ...guests])];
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
  for (const mate of random.some(
    colleagues.filter(person => !people.includes(person)),
    count - groups - friends.length - 1,
  ))
    fill(
      make(enterprise, 'DIRECT', random.chance(0.5) ? hero : mate, [hero.id, mate.id], shared),
      [hero, mate],
      perChannel,
    );

  for (const service of enterprise.services) {
    const staff = [people[people.length - 1], ...random.some(colleagues, 4)];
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
