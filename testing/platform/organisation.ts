/*
 * Invents people and two enterprises that share them. `makeOrganisation` creates the people first,
 * gives namesakes different codes and turns one person into the assistant; only then does
 * `makeEnterprise` build departments and positions, because mail addresses are derived from the
 * final codes. Both enterprises hold the same person objects, so a change to a person shows in
 * both. Who lacks a detail or heads a department follows from the index, while names, offices and
 * dates come from `random`.
 */
import { pinyin } from 'pinyin-pro';
import type { Random } from './random';
import { ASSISTANT, newSetup } from './setup';
import type { Enterprise, Org, Person, World } from './world';

const SURNAMES = [
  ...'王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩冯邓曹彭曾肖田董袁潘蒋蔡余杜叶程苏魏吕丁任沈姚卢傅钟',
  '欧阳',
  '上官',
];
const GIVEN =
  '伟 芳 娜 敏 静 磊 洋 艳 勇 军 杰 娟 涛 超 霞 刚 斌 凯 琳 欣 晓明 志强 丽华 建平 海燕 国栋 子涵 梓萱 思远 文博 雅婷 嘉诚 瑞泽 清扬 雨桐 浩然 欣怡 俊杰 诗涵 宇航 佳琪 天宇 梦瑶 晨曦 景行 若曦 一鸣 安琪 博文 书瑶 立新 秀英 振华 婉清 启明 佩玲'.split(
    ' ',
  );
const FIRST_NAMES =
  'Emma Oliver Sophia Liam Grace Noah Chloe Ethan Alice Lucas Hannah Daniel Julia Henry Laura Oscar Nina Victor'.split(
    ' ',
  );
const LAST_NAMES =
  'Clarke Bennett Foster Hughes Morgan Palmer Reyes Sullivan Turner Vaughn Whitaker Young Becker Novak Rossi'.split(
    ' ',
  );
const OFFICES = '工程师 高级工程师 设计师 产品经理 项目经理 分析师 专员 主管 顾问 助理'.split(' ');

/**
 * The names of departments in Chinese and English, one line for each level. Deeper levels repeat them with a number.
 */
const DEPARTMENTS = [
  '研发中心/R&D Center 产品中心/Product Center 市场中心/Marketing Center 销售中心/Sales Center 运营中心/Operations Center 职能中心/Corporate Center',
  '规划部/Planning 交付部/Delivery 支持部/Support 质量部/Quality 创新部/Innovation',
  '华北组/North 华东组/East 华南组/South 西部组/West 海外组/Overseas',
  '一组/Team 1 二组/Team 2 三组/Team 3',
].map(names => names.split(/ (?=\S*[\u4e00-\u9fff])/).map(name => name.split('/')));

/** Service accounts: first those with a purpose, then more to search among. */
const SERVICES = [
  ['IT 服务台', '电脑、网络和账号的问题都可以问'],
  ['行政服务', '工位、会议室、访客和快递'],
  ['学习中心', '课程上新和报名提醒'],
  ...'人事 财务 法务 采购 安全 食堂 班车 体检 图书馆 健身房 工会 差旅 报销 印章 合同 资产 保洁 物业 停车 门禁 翻译 设计 品牌 数据 云资源 测试 质量'
    .split(' ')
    .map(name => [`${name}服务`, '']),
];
/**
 * The order ties bots to services: the service at index n has the bot at n + 1, after the one for
 * notices. The first service of enterprise 12 therefore has `BOT1201`.
 */
const BOTS = ['系统通知', ...SERVICES.map(([name]) => name), '考勤提醒', '问卷助手'];

const botId = (enterprise: string, index: number) => `BOT${enterprise}${String(index).padStart(2, '0')}`;

const readings = new Map<string, string>();
/** Each character is looked up once, because names use few different ones and each look-up takes microseconds. */
function readingOf(text: string, mode: 'normal' | 'surname' = 'normal') {
  let all = '';
  for (const character of text) {
    // The mode is part of the key because a character can be read differently as a surname, such
    // as 曾, which is zeng as a surname and otherwise often ceng.
    const key = mode + character;
    let reading = readings.get(key);
    // The option `v` writes ü as v, so 吕 becomes lv and codes and mail addresses keep to plain
    // letters.
    if (reading === undefined) readings.set(key, (reading = pinyin(character, { toneType: 'none', mode, v: true })));
    all += reading;
  }
  return all;
}
const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Whether a person lacks a detail. One in 25 does, for each detail another one. */
const lacks = (index: number, detail: number) => index % 25 === detail;

function makePerson(random: Random, index: number): Person {
  // The first four people always have Chinese names.
  const isForeign = index > 3 && random.chance(0.12);
  const surname = random.pick(isForeign ? LAST_NAMES : SURNAMES);
  const givenName = isForeign ? random.pick(FIRST_NAMES) : random.pick(GIVEN);
  // Both kinds of names end up in Latin letters here. 王晓明 gets the code `xiaoming.wang` and the
  // pinyin `wangxiaoming`, while Emma Clarke gets `emma.clarke` and `emmaclarke`.
  const [first, last] = isForeign ? [givenName, surname] : [readingOf(givenName), readingOf(surname, 'surname')];
  const id = String(1_000_001 + index);
  const code = `${first}.${last}`.toLowerCase();
  return {
    id,
    code,
    surname,
    givenName,
    name: isForeign ? `${givenName} ${surname}` : surname + givenName,
    nameGlobal: `${capital(first)} ${capital(last)}`,
    pinyin: isForeign ? `${first}${last}`.toLowerCase() : last + first,
    phone: lacks(index, 9) ? '' : String(14_000_000_000 + index * 7919 + 137),
    mail: '',
    picture: random.chance(0.7) ? id : '',
    enterprises: [],
  };
}

/** Creates teams of about a dozen people, and as many levels above them as are needed. */
function makeOrgs(enterprise: Enterprise, people: number, changedAt: number) {
  const { orgs, rootId } = enterprise;
  const add = (name: string, nameGlobal: string, parentId: string, level: number) => {
    // Ids count up from the root's own: in enterprise 12 the root is 12000000, and the next
    // department is 12000001.
    const id = String(Number(rootId) + orgs.size);
    const org = { id, name, nameGlobal, pinyin: readingOf(name), parentId, level, sortOrder: orgs.size, changedAt };
    orgs.set(id, org);
    return org;
  };
  let above: Org[] = [add(enterprise.name, capital(enterprise.code), 'root', 0)];
  const teams = Math.max(4, Math.ceil(people / 12));
  for (const [index, names] of DEPARTMENTS.entries()) {
    // Levels grow by a constant factor until the last one has as many departments as there are
    // teams: 1200 people need 100 teams, so the levels have 4, 10, 32 and 100.
    const count = Math.ceil(teams ** ((index + 1) / DEPARTMENTS.length));
    above = Array.from({ length: count }, (_, place) => {
      // Parents take turns, and the name changes once each parent has had one. Below 4 parents,
      // places 0 to 3 are all Planning and 4 to 7 Delivery. The five names are used up at place
      // 20, which becomes `Planning 2`, so siblings have different names.
      const [name, nameGlobal] = names[Math.floor(place / above.length) % names.length];
      const round = Math.floor(place / above.length / names.length);
      const suffix = round ? ` ${round + 1}` : '';
      return add(name + suffix, nameGlobal + suffix, above[place % above.length].id, index + 1);
    });
  }
  return above;
}

export function makeOrganisation(random: Random, people: number): World {
  let latest = 0;
  let ids = 0;
  let run = '';
  const world: World = {
    enterprises: [],
    people: new Map(),
    // Times strictly increase, even within one millisecond or if the clock is set back: two calls
    // at 1000 give 1000 and 1001.
    now: () => (latest = Math.max(Date.now(), latest + 1)),
    // Until `begin` is called, ids depend only on the kind and the count. Afterwards they also
    // carry the time of that call.
    newId: kind => `${kind}${++ids}${run}`,
    begin: () => void (run = `r${Date.now().toString(36)}`),
  };
  const codes = new Map<string, number>();
  for (let index = 0; index < people; index++) {
    const person = makePerson(random, index);
    const namesakes = codes.get(person.code) ?? 0;
    codes.set(person.code, namesakes + 1);
    // Counting goes by the code before this change, so three people called `wei.li` become
    // `wei.li`, `wei.li2` and `wei.li3`.
    if (namesakes) person.code += namesakes + 1;
    world.people.set(person.id, person);
  }
  const everybody = [...world.people.values()];
  const names = { surname: '智能', givenName: '助理', name: '智能助理', nameGlobal: 'Smart Assistant' };
  // Turns the fifth person into the assistant in place, so there must be at least five people.
  Object.assign(everybody[4], names, { code: ASSISTANT, pinyin: 'zhinengzhuli' });
  // The first people, who can sign in, belong to both enterprises.
  makeEnterprise(world, random, { id: '12', name: '青禾科技', code: 'qinghe' }, everybody);
  makeEnterprise(
    world,
    random,
    { id: '35', name: '云杉设计', code: 'yunshan' },
    everybody.slice(0, Math.max(10, people / 5)),
  );
  return world;
}

function makeEnterprise(
  world: World,
  random: Random,
  { id, name, code }: Pick<Enterprise, 'id' | 'name' | 'code'>,
  people: Person[],
) {
  const changedAt = world.now();
  // True only for the first enterprise, because this one is added to the list further down.
  const hasDrive = !world.enterprises.length;
  const enterprise: Enterprise = {
    id,
    name,
    code,
    mailDomain: `${code}.example`,
    hasDrive,
    orgs: new Map(),
    rootId: `${id}000000`,
    positions: new Map(),
    gone: { people: new Map(), orgs: new Map() },
    desks: new Map(),
    ...newSetup(hasDrive),
    channels: new Map(),
    messages: new Map(),
    bots: BOTS.map((name, index) => ({ id: botId(id, index), name, avatar: `bot${index}` })),
    services: SERVICES.map(([name, description], index) => ({
      id: `s${id}${String(index).padStart(2, '0')}`,
      name,
      description,
      botId: botId(id, index + 1),
      group: '',
    })),
  };
  world.enterprises.push(enterprise);
  const teams = makeOrgs(enterprise, people.length, changedAt);
  // Heads lead the enterprise itself or a department above the teams, which are at level 4.
  const heads = [...enterprise.orgs.values()].filter(({ level }) => level < 4);
  for (const [index, person] of people.entries()) {
    person.enterprises.push(enterprise);
    // The first enterprise sets the address, and the second one keeps it. Nobody at index 10, 35,
    // 60 and so on gets one.
    if (!lacks(index, 10)) person.mail ||= `${person.code}@${enterprise.mailDomain}`;
    const isHead = index % 12 === 7;
    // Twelve people in a row share a team, except the one at place 7 of each dozen, who is a head.
    enterprise.positions.set(person.id, {
      person,
      orgId: (isHead ? random.pick(heads) : teams[Math.floor(index / 12) % teams.length]).id,
      otherOrgIds: random.chance(0.06) ? random.some(teams, 1 + (index % 2)).map(({ id }) => id) : [],
      office: isHead ? '负责人' : lacks(index, 11) ? '' : random.pick(OFFICES),
      tel: lacks(index, 12) ? '' : `010-${6_000_0000 + index}`,
      sortOrder: index,
      joinTime: `${2012 + random.whole(13)}${String(1 + random.whole(12)).padStart(2, '0')}${String(1 + random.whole(28)).padStart(2, '0')}`,
      changedAt,
    });
  }
}
