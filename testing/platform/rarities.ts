/*
 * Builds message contents that are seldom seen but that a client has to show: odd texts and cards,
 * files of extreme size or name, and replies and forwards. The three lists hold functions that get
 * a scene and return a content, so nothing is made until they are called. REPLIES depends on its
 * order, because its later entries quote messages that have to be in scene.earlier by then.
 */
import { CONTENTS, picture, quoted, regularFile, type Scene, video, voice } from './contents';
import type { Content } from './conversations';

/**
 * Split at the spaces when used, each name being put in brackets: 微笑 becomes [微笑].
 */
const EMOJIS =
  '微笑 撇嘴 色 得意 流泪 害羞 瞌睡 发怒 惊恐 调皮 呲牙 略尴尬 偷笑 了然于胸 奋斗 疑问 晕 再见 抠鼻 鼓掌 坏笑 鄙视 笑哭 嘿哈 捂脸 斜眼笑 机智 咖啡 吃饭 抱抱 玫瑰 玫瑰凋谢 爱心 蛋糕 月亮 太阳 庆祝 欢庆 礼物 面包 强 NO OK 666 爱你 拍手 拳头 握手 耶';

/**
 * Fields in more come last and replace the defaults, as when a message brings its own mentions.
 */
const text = (text: string, more: object = {}) => ({ type: 'text/plain', text, mentions: {}, ...more });
/**
 * An object is turned into JSON, while a string is kept as it is. This is how 'no JSON' becomes a
 * card whose detail can't be parsed.
 */
const card = (detail: unknown) => ({
  type: 'extended/card',
  detail: typeof detail === 'string' ? detail : JSON.stringify(detail),
});
const approval = (more: object) =>
  card({ type: 'approve_universal_card', categoryName: '采购', name: '采购申请', startTime: '2027-01-04', ...more });

export const announcement = (site: string) =>
  `本周五 18:00 发布 3.5 版本。\n1. 周四中午之后不再合并新功能\n2. 步骤见 ${site}/apps/wiki\n3. 有事请找组长`;

/** Rare messages that a client has to be able to show. */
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
/** Files of every kind, also with the largest sizes and longest names that are allowed. */
export const FILES: ((scene: Scene) => Content)[] = [
  ...[
    '空.txt|10M.log|10M 多一个字节.log|21M.log|120M.log',
    'page.html|script.js|照片.jpg|动图.gif|照片.webp|归档.7z|录音.mp3|录像.webm|程序.exe|设计.psd',
    '没有扩展名|版本 3.5.1 说明.final.pdf|report.PDF|Report.Pdf|100% 完成 #1+2.docx|../escape.txt|C:\\x.txt',
    `${'很长的名字'.repeat(50)}.txt`,
  ]
    .flatMap(names => names.split('|'))
    .map((name, index) => {
      // The index runs over the names of all the lines together, so just the first five have a
      // fixed size: 0, 10 MiB, one byte more (10485761), 21 MiB and 120 MiB. From the sixth on it
      // is undefined.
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
/**
 * Takes the oldest message of the type, or the very first message if there is none. The scene
 * needs at least one earlier message, since callers read the result's id.
 */
const find = ({ earlier }: Scene, type: string) => earlier.find(one => one.type === type) ?? earlier[0];
/**
 * These types are used three times in REPLIES: written first, so that there is one of each to
 * quote, then replied to, then forwarded with a reply.
 */
const QUOTABLE = ['text/plain', 'media/image', 'file/regular-file', 'media/video'];
/** Replies of all kinds, forwarded replies, and merged forwards. Each quotes an earlier message. */
export const REPLIES: ((scene: Scene) => Content)[] = [
  ...[...QUOTABLE, 'media/voice', 'extended/links'].map(type => (scene: Scene) => ({ type, ...CONTENTS[type](scene) })),
  ...QUOTABLE.map(type => (scene: Scene) => reply(find(scene, type).id)),
  () => reply('never-stored'),
  ...QUOTABLE.map(type => (scene: Scene) => {
    const { id, from, content } = find(scene, type);
    const said = '转给大家看看';
    // Ends up as JSON inside JSON: the quoted content is a string within the message string, so a
    // reader has to parse twice.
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
  // The last one replies to a recalled message.
  scene => {
    // Looks for the newest reply, which is there because the entries above wrote some. This is why
    // it has to stay last.
    const recalled = scene.earlier.findLast(({ type }) => type === 'comment/text-plain') ?? scene.earlier[0];
    // Marks the stored message itself and not a copy, so it counts as recalled from here on.
    recalled.isRecalled = true;
    return reply(recalled.id);
  },
];
