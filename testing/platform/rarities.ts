import { CONTENTS, cardsOf, picture, quoted, regularFile, type Scene, video, voice } from './contents';
import type { Content, Conversations } from './conversations';
import type { Writer } from './history';
import { colleaguesOf } from './office';
import { ASSISTANT } from './setup';
import { type Channel, deskOf, type Enterprise, type Message, type Person } from './world';

const EMOJIS =
  '微笑 撇嘴 色 得意 流泪 害羞 瞌睡 发怒 惊恐 调皮 呲牙 略尴尬 偷笑 了然于胸 奋斗 疑问 晕 再见 抠鼻 鼓掌 坏笑 鄙视 笑哭 嘿哈 捂脸 斜眼笑 机智 咖啡 吃饭 抱抱 玫瑰 玫瑰凋谢 爱心 蛋糕 月亮 太阳 庆祝 欢庆 礼物 面包 强 NO OK 666 爱你 拍手 拳头 握手 耶';

const text = (text: string, more: object = {}) => ({ type: 'text/plain', text, mentions: {}, ...more });
const card = (detail: unknown) => ({
  type: 'extended/card',
  detail: typeof detail === 'string' ? detail : JSON.stringify(detail),
});
const approval = (more: object) =>
  card({ type: 'approve_universal_card', categoryName: '采购', name: '采购申请', startTime: '2027-01-04', ...more });

const announcement = (site: string) =>
  `本周五 18:00 发布 3.5 版本。\n1. 周四中午之后不再合并新功能\n2. 步骤见 ${site}/apps/wiki\n3. 有事请找组长`;

/** Messages that come seldom, and that a client has to show all the same. */
export const RARITIES: ((scene: Scene) => Content)[] = [
  () => text(Array.from({ length: 2000 }, (_, line) => `${line + 1}. 这一行来自一份很长的日志 ok`).join('\n')),
  ({ site }) => text(announcement(site), { messageType: 'text/announce' }),
  () => text(EMOJIS.replace(/\S+/g, '[$&]')),
  () => text('@777 已经离职，这件事转给别人吧', { mentions: { 777: '999999' } }),
  () =>
    text(
      '<b>粗体</b> <img src=x onerror=alert(1)> &amp; javascript:alert(1) file:///etc/passwd ftp://files.example.com',
    ),
  () => ({
    type: 'text/markdown',
    text: '<script>alert(1)</script> [点我](javascript:alert(1)) ![](file:///etc/passwd) **好**',
    mentions: {},
  }),
  () => card({ type: 'checkin', name: '打卡' }),
  () => card({ type: 'lottery', prize: '咖啡券' }),
  () => card('no JSON'),
  ({ site, from }) =>
    approval({
      descriptionList: ['显示器 2 台', '键盘 2 个', '预算 6000 元', '供应商：云台', '本月底前到货'],
      submitter: { id: from.id, realName: from.name },
      taskdetail: { pcUrl: `${site}/apps/task`, url: `${site}/apps/task`, title: '查看详情' },
    }),
  ({ from }) => approval({ descriptionList: ['没有链接'], submitter: { id: from.id, realName: from.name } }),
  ({ site }) =>
    approval({ descriptionList: ['只有手机页面'], taskdetail: { url: `${site}/apps/task`, title: '查看' } }),
  () => ({ type: 'extended/poll', question: '周五去哪儿？', options: ['爬山', '羽毛球'] }),
];

const MIB = 2 ** 20;
/** Files of every kind, with sizes and names at the edges of what is allowed. */
const FILES: ((scene: Scene) => Content)[] = [
  ...[
    '空.txt|10M.log|10M 多一个字节.log|21M.log|120M.log',
    'page.html|script.js|照片.jpg|动图.gif|照片.webp|归档.7z|录音.mp3|录像.webm|程序.exe|设计.psd',
    '没有扩展名|版本 3.5.1 说明.final.pdf|report.PDF|Report.Pdf|100% 完成 #1+2.docx|../escape.txt|C:\\x.txt',
    `${'很长的名字'.repeat(50)}.txt`,
  ]
    .flatMap(names => names.split('|'))
    .map((name, index) => {
      const wanted = [0, 10 * MIB, 10 * MIB + 1, 21 * MIB, 120 * MIB][index];
      return ({ file }: Scene) => ({ type: 'file/regular-file', ...regularFile(file(name, wanted)) });
    }),
  ...['小图 100x100.png', '大图 4000x3000.png', '长截图 300x6000.png', '照片.jpg', '动图.gif'].map(
    name =>
      ({ file }: Scene) => ({
        type: 'media/image',
        ...picture(file(name, 300_000)),
      }),
  ),
  ({ file }) => ({
    type: 'media/image',
    name: '没有尺寸.png',
    raw: { media: file('没有尺寸 600x400.png', 90_000).media },
  }),
  ({ file }) => ({
    type: 'media/image',
    ...picture({ ...file('已删除 600x400.png', 90_000), media: '/2019-01/已删除 600x400.png|1' }),
  }),
  ...[1, 2, 10, 30, 60, 120].map(seconds => ({ file }: Scene) => ({ type: 'media/voice', ...voice(file, seconds) })),
  ({ file }) => ({ type: 'media/video', ...video(file('演示.mp4')), thumbnail: undefined }),
];

const reply = (message: string) => ({ type: 'comment/text-plain', message, text: '看过了，没问题', mentions: {} });
const find = ({ earlier }: Scene, type: string) => earlier.find(one => one.type === type) ?? earlier[0];
const QUOTABLE = ['text/plain', 'media/image', 'file/regular-file', 'media/video'];
/** Replies of all kinds, replies that were forwarded, and merged forwards: each quotes what stands before it. */
const REPLIES: ((scene: Scene) => Content)[] = [
  ...[...QUOTABLE, 'media/voice', 'extended/links'].map(type => (scene: Scene) => ({ type, ...CONTENTS[type](scene) })),
  ...QUOTABLE.map(type => (scene: Scene) => reply(find(scene, type).id)),
  () => reply('never-stored'),
  ...QUOTABLE.map(type => (scene: Scene) => {
    const { id, from, content } = find(scene, type);
    const said = '转给大家看看';
    const payload = { message: id, parentMsgSender: from, msgType: type, text: said, isTransmitMsg: true, tmpId: id };
    const parentCid = scene.earlier[0].channel.id;
    return text(said, {
      message: JSON.stringify({ ...payload, parentCid, parentLinkContent: JSON.stringify(content) }),
    });
  }),
  ...[1, 2].map(() => (scene: Scene) => ({
    type: 'extended/complex-message',
    title: '全部消息',
    messageList: scene.earlier.map(message => quoted(message, scene)),
  })),
  // The last one answers a message that was taken back.
  scene => {
    const recalled = scene.earlier.findLast(({ type }) => type === 'comment/text-plain') ?? scene.earlier[0];
    recalled.isRecalled = true;
    return reply(recalled.id);
  },
];

/** Conversations of the first person in states that come seldom. */
export function addRarities(
  enterprise: Enterprise,
  { make, viewOf }: Conversations,
  { random, fill, write, settle, sceneOf }: Writer,
  people: Person[],
) {
  const [hero, friend] = people;
  const colleagues = colleaguesOf(enterprise, people);
  const groupOf = (name: string, messages: number, more: Partial<Channel> = {}) => {
    const members = [hero, friend, ...random.some(colleagues, 4)];
    const ids = members.map(({ id }) => id);
    return fill(make(enterprise, 'GROUP', friend, ids, { name, ...more }), members.slice(1), messages);
  };
  const now = Date.now();

  for (const [name, makers, days] of [
    ['消息样例', RARITIES, 3],
    ['文件样例', FILES, 0.1],
    ['回复样例', REPLIES, 2],
  ] as const) {
    const group = groupOf(name, 2);
    const earlier: Message[] = [];
    for (const [index, make] of makers.entries()) {
      const at = now - days * 86_400_000 + index * 60_000;
      const scene = sceneOf(group, friend, [hero, friend], at, earlier);
      const { type, ...content } = make(scene);
      earlier.push(write(group, friend, at, type, content));
      group.announcement ??= { text: announcement(scene.site), at };
    }
  }
  const assistant =
    [...enterprise.positions.values()].find(({ person }) => person.code === ASSISTANT)?.person ?? friend;
  const help = make(enterprise, 'DIRECT', hero, [hero.id, assistant.id]);
  const scene = sceneOf(help, assistant, [hero, assistant], now);
  for (const [index, card] of cardsOf(scene).entries())
    write(help, assistant, now - 7_000_000 + index * 60_000, 'extended/card', { detail: JSON.stringify(card) });
  // Pictures of three years: two in most months, but also five, six and many.
  const album = groupOf('团队相册', 0);
  for (let month = 0; month < 36; month++)
    for (let index = 0; index < ({ 3: 5, 4: 6, 7: 300 }[month] ?? 2); index++) {
      const at = now - (month * 30 + 1) * 86_400_000 - index * 60_000;
      const { file } = sceneOf(album, friend, [], at);
      write(album, friend, at, 'media/image', picture(file(`活动 ${month}-${index} 640x480.png`, 60_000)));
    }
  const busy = groupOf('告警转发', 160);
  const hidden = groupOf('旧项目', 10);
  const mention = groupOf('需求讨论', 20);
  write(mention, friend, now - 3_000_000, 'text/plain', { text: '@77 请看一下这个需求', mentions: { 77: hero.id } });
  for (let minute = 1; minute <= 15; minute++)
    write(mention, friend, now - 3_000_000 + minute * 60_000, 'text/plain', {
      text: `第 ${minute} 点补充`,
      mentions: {},
    });
  // Words to search for: one that stands in three conversations and in every kind of message, and one that came once.
  for (const [index, group] of [busy, hidden, mention].entries()) {
    const at = now - (20 + index) * 86_400_000;
    const { file } = sceneOf(group, friend, [], at);
    write(group, friend, at, 'text/plain', { text: '@77 候鸟计划下周启动 [OK] kickoff', mentions: { 77: hero.id } });
    write(group, friend, at + 1, 'file/regular-file', regularFile(file('候鸟计划 预算.xlsx')));
    const link = { url: 'https://example.com/', title: 'Migration plan', subtitle: '候鸟计划的说明' };
    write(group, friend, at + 2, 'extended/links', link);
    write(group, friend, at + 3, 'text/plain', { text: '候鸟计划只告诉你', mentions: {}, whispers: [hero.id] });
    if (index) continue;
    write(group, friend, at + 4, 'text/plain', { text: '谁见过独角鲸？', mentions: {} });
    write(group, friend, at + 5, 'text/plain', { text: '候鸟计划取消了', mentions: {} }).isRecalled = true;
  }
  groupOf('跨部门协作与客户成功联合推进会'.repeat(14).slice(0, 200), 5);
  groupOf('只读公告群', 5, { isSilent: true });
  groupOf('只有管理员能邀请', 5, { onlyAdminsInvite: true });
  const everybody = [...enterprise.positions.keys()];
  // Full to its limit, partly by people who have left; and as large as the enterprise allows.
  const left = Array.from({ length: 500 }, (_, index) => String(2_000_001 + index));
  groupOf('满员的群', 5).members = new Set([hero.id, ...everybody, ...left].slice(0, 500));
  groupOf('全体员工', 5).members = new Set(everybody.slice(0, 10_000));
  const talks = [...enterprise.channels.values()].filter(({ type }) => type === 'DIRECT');
  const strangers = colleagues.filter(({ id }) => !talks.some(({ members }) => members.has(id)));
  // One that the user began and one that somebody else did, both without a message.
  for (const [index, { id }] of strangers.slice(0, 2).entries())
    make(enterprise, 'DIRECT', index ? hero : { id, name: '' }, [hero.id, id]);
  // Accounts that only tell, and one that also takes answers.
  for (const [index, bot] of enterprise.bots.slice(-2).entries()) {
    const notices = make(enterprise, 'CAST', hero, [hero.id], { name: bot.id, takesInput: index === 1 });
    write(fill(notices, [bot], 6), bot, now - 90_000_000, 'text/plain', {
      text: '候鸟计划提醒：明天截止',
      mentions: {},
    });
  }
  settle();

  const service = [...enterprise.channels.values()].find(({ type, serviceId }) => type === 'CAST' && serviceId) ?? busy;
  for (const [channel, unread] of [
    [busy, 120],
    [hidden, 2],
    [mention, 16],
    [service, 3],
  ] as const)
    viewOf(channel, hero).readUpTo = channel.messages.at(-1 - unread)?.place ?? 0;
  viewOf(hidden, hero).hide = true;
  // Apps by their ids, the last one in no category.
  deskOf(enterprise, hero).commonApps = ['1', '6', '10', '99'].map(place => ({ appID: `app${enterprise.id}${place}` }));
  Object.assign(deskOf(enterprise, hero).badges, {
    [`app${enterprise.id}1`]: 5,
    [`app${enterprise.id}4`]: 120,
    old: 2,
  });
}
