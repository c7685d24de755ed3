/*
 * Invents the contents of chat messages, by message type and for the special texts of groups. The
 * makers get a scene, which brings the random source, the people, the earlier messages and a way
 * to store files, and they return plain content without writing a message. Cards, files and quoted
 * messages have helpers of their own that the two tables at the end draw on. Choices come from the
 * scene's random source, so the order of the draws affects what follows.
 */
import type { Author } from './conversations';
import type { Random } from './random';
import { kindOf } from './samples';
import type { Message } from './world';

/**
 * SITE is a marker that `line` replaces with the address of the pages. It replaces one marker per
 * text.
 */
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
  '文档在 SITE/apps/wiki ，里面有详细步骤',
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
const FILES = [
  '项目计划.docx',
  '第四季度预算.xlsx',
  '产品介绍.pptx',
  '会议纪要.pdf',
  '日志.zip',
  'readme.txt',
  '接口录音.mp3',
];
/**
 * The names carry data: `picture` reads width and height from them, so a new name needs its size
 * in this form.
 */
const PICTURES = ['现场照片 960x640.png', '界面草图 640x960.png', '流程图 800x500.png', '二维码 300x300.png'];
/**
 * The word "upright" in a name makes `video` swap width and height.
 */
const VIDEOS = ['演示.mp4', '操作步骤 upright.mp4'];

/** What the content of an invented message is made from. */
export interface Scene {
  random: Random;
  /** The address of the pages that links lead to. */
  site: string;
  from: Author;
  /** The other people in the conversation. */
  others: Author[];
  /**
   * Comments and merged forwards draw from these. A comment needs at least one, as it takes the id
   * of the picked message.
   */
  earlier: Message[];
  /**
   * The time of the message in milliseconds; cards take their day from it, and mentions their key.
   */
  at: number;
  nameOf(id: string): string;
  /** Adds a file to the conversation; `wanted` is the size of a picture or text. */
  file(name: string, wanted?: number): { name: string; size: number; media: string };
}
const line = ({ random, site }: Pick<Scene, 'random' | 'site'>) => random.pick(LINES).replace('SITE', site);

/** The cards that the assistant writes: a report, a task to complete, a finished one, an approval. */
export function cardsOf({ site, from, others, at }: Scene) {
  // The day in UTC, which may differ from the local one around midnight.
  const date = new Date(at).toISOString().slice(0, 10);
  const place = { pcUrl: `${site}/apps/task`, url: `${site}/apps/task` };
  // Shared by the open and the finished task below, which differ in the fields added to it.
  const task = {
    type: 'supervise',
    taskName: '整理客户清单',
    taskContent: '按地区汇总，周五前发出',
    startDate: date,
    endDate: date,
  };
  // The open task has `taskEditable` and its data. The finished one has neither; instead it names
  // up to two responsible people and links to the details.
  return [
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
      submitter: { id: from.id, realName: from.name },
      startTime: date,
      taskdetail: { ...place, title: '查看详情' },
    },
  ];
}

type StoredAs = ReturnType<Scene['file']>;
export const picture = ({ name, size, media }: StoredAs) => {
  // The first element of a match is the whole match, so it is skipped, and the fallback has a 0 in
  // its place. A name with 960x640 gives 960 and 640; a name without a size gives 800 and 600.
  // Matches are strings, hence the conversion below.
  const [, width, height] = /(\d+)x(\d+)/.exec(name) ?? [0, 800, 600];
  return { name, raw: { width: Number(width), height: Number(height), size, media } };
};
export const regularFile = (file: StoredAs) => ({ ...file, category: kindOf(file.name).category });
/**
 * Takes the function that stores files, not a stored file, because the name is made from the
 * duration: 7 gives a file ending in 7s.wav. Only its media id gets into the content.
 */
export const voice = (file: Scene['file'], duration: number) => ({
  duration,
  media: file(`语音 ${duration}s.wav`).media,
});
export const video = (file: StoredAs) => {
  // An upright video is 360 wide and 640 high, others the reverse. The thumbnail refers to the
  // media of the video itself.
  const [width, height] = file.name.includes('upright') ? [360, 640] : [640, 360];
  return { ...regularFile(file), duration: 6, thumbnail: { media: file.media, width, height }, cover: '' };
};

/** A message in the form that it has in merged forwards and favorites. */
export function quoted({ id, type, from, at, channel, content }: Message, { earlier, nameOf }: Scene) {
  // In a comment, `content.message` is the id of the message commented on. If that isn't among the
  // earlier ones, or this is no comment, the quotation has no original.
  const original = earlier.find(one => one.id === content.message);
  // The content is spread first, so the fields after it win over its own of the same name.
  // Pictures, known by their `raw`, get it as thumbnail and preview too. The time is in whole
  // seconds: 1700000000600 milliseconds become 1700000001.
  return {
    ...content,
    ...(content.raw !== undefined && { status: 3, thumbnail: content.raw, preview: content.raw }),
    ...(original && {
      content: { message: original.id, text: content.text },
      originalOfCommentMsg: { content: original.content, type: original.type, from_user: original.from },
    }),
    parentCid: channel.id,
    type,
    sendUserId: from,
    sendUserName: nameOf(from),
    sendTime: Math.round(at / 1000),
    tmpId: id,
  };
}

/** Makes the content of each message type, as clients send it. */
export const CONTENTS: Record<string, (scene: Scene) => Record<string, unknown>> = {
  'text/plain': scene => ({ text: line(scene), mentions: {} }),
  'text/markdown': ({ site }) => ({
    text: `**发布清单**\n\n- [x] 数据库升级\n- [ ] 灰度 10%\n- 说明见[发布手册](${site}/apps/wiki)`,
    mentions: {},
  }),
  'comment/text-plain': scene => ({
    message: scene.random.pick(scene.earlier).id,
    text: line(scene),
    mentions: {},
  }),
  'media/image': ({ random, file }) => picture(file(random.pick(PICTURES), 200_000 + random.whole(400_000))),
  'file/regular-file': ({ random, file }) => regularFile(file(random.pick(FILES), 2000 + random.whole(3_000_000))),
  'media/voice': ({ random, file }) => voice(file, 1 + random.whole(40)),
  'media/video': ({ random, file }) => video(file(random.pick(VIDEOS))),
  'extended/links': ({ site }) => ({
    url: `${site}/apps/news`,
    title: '行业观察：协作软件的下一个十年',
    subtitle: '从即时沟通到知识沉淀',
  }),
  'extended/card': scene => ({ detail: JSON.stringify(scene.random.pick(cardsOf(scene))) }),
  'extended/complex-message': scene => ({
    title: '聊天记录',
    messageList: scene.random.some(scene.earlier, 4).map(message => quoted(message, scene)),
  }),
};

/** The special kinds of texts in a group: with mentions, deleted after reading, and for some people only. */
export const TEXT_FORMS: ((scene: Scene) => Record<string, unknown>)[] = [
  ({ random, site, others, at }) => {
    // Derived from the time of the message, not from the present, so an invented older message
    // gets a key that fits its date.
    const key = String(at - 1_515_513_600_000);
    // Text and `mentions` have to use the same key, by which the name is found. There must be
    // somebody else in the conversation to pick.
    return { text: `@${key} ${line({ random, site })}`, mentions: { [key]: random.pick(others).id } };
  },
  scene => ({ text: `@10 ${line(scene)}`, mentions: { 10: 'EVERYBODY' } }),
  scene => ({ text: line(scene), mentions: {}, messageType: 'text/burn' }),
  scene => ({ text: line(scene), mentions: {}, whispers: [scene.random.pick(scene.others).id] }),
];
