/*
 * Builds the app center that a client shows, and changes the unread counts of apps. The app table
 * is made anew on each call; appCenterOf numbers its entries, picks the wanted language and turns
 * page names into addresses, then adds the advertisements. Defaults come before an entry's own
 * options, so the table decides wherever both set a field. setBadge works apart from this: it
 * changes a person's desk first and then pushes the counts made from that desk.
 */
import type { House } from './house';
import { badgesOf, deskOf, type Enterprise, type Person } from './world';

/**
 * Gives the pages a host name of their own, as other companies' sites have one. Browsers resolve it to this machine.
 */
export const siteAt = (apps: string, name = 'apps') => apps.replace('127.0.0.1', `${name}.localhost`);

/**
 * Only `page` is consumed here, to make the address; the other fields reach the client under the
 * names they have in the table.
 */
interface Form {
  /** The page's name, or its whole address. */
  page: string;
  [field: string]: unknown;
}
type App = [chinese: string, english: string, note: string, form: Form];

/**
 * Gives a UTC day as YYYY-MM-DD; negative numbers lie in the past. Because the table is a
 * function, the days of the night reports move with the clock: from two days ago to thirty days
 * ahead.
 */
const today = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10);
/** The apps by category: their names, purpose, and the options that the client has to follow. */
const CATEGORIES = (): Record<string, App[]> => ({
  '办公/Office': [
    ['任务', 'Tasks', '分派和跟进', { page: 'task', is_sso: 1 }],
    ['笔记', 'Notes', '记下想法', { page: 'notes' }],
    ['日报', 'Daily report', '通过票据登录', { page: 'passport', is_sso: 1 }],
    ['发布手册', 'Release guide', '没有工具栏', { page: 'wiki', use_header: 0 }],
    ['会议室', 'Rooms', '在小窗口里打开', { page: 'notes', mini_win: 1 }],
  ],
  '工具/Tools': [
    ['桥接', 'Bridge', '问客户端要一切', { page: 'bridge' }],
    ['后退和前进', 'Hooks', '自己处理按钮', { page: 'hooks' }],
    ['新窗口', 'Windows', '打开各种窗口', { page: 'windows' }],
    ['媒体', 'Media', '图片、视频和声音', { page: 'media' }],
    ['网盘', 'Drive', '团队文件', { page: 'tilo://volume' }],
  ],
  '人事/People': [
    ['单点登录', 'Passport', '从通行证得知你是谁', { page: 'passport' }],
    ['考勤', 'Attendance', '只有手机版', { page: 'task', is_sso: 1, uri_pc: undefined }],
    [
      '晚间报表',
      'Night reports',
      '现在受保护',
      {
        ...{ page: 'task', is_sso: 1, app_use_state: 1, app_use_state_const: 1 },
        ...{ app_use_day_start: today(-2), app_use_day_end: today(30) },
        ...{ app_use_tip_en: 'Only for urgent cases at this time.', app_use_tip_hans: '现在只用于紧急情况。' },
      },
    ],
  ],
  '外部/External': [
    ['外站', 'Foreign site', '带着不该得到令牌的外站', { page: 'foreign' }],
    ['外部链接', 'Links', '从网页打开会话', { page: 'links' }],
    ['行业观察', 'News', '图标坏了', { page: 'news', ico: 'http://127.0.0.1:9/none.png' }],
  ],
  '故障/Trouble': [
    ['禁止嵌入', 'No frames', '不让别人嵌入', { page: 'no-frames' }],
    ['服务器错误', 'Server error', '总是 500', { page: 'error' }],
    ['没有回答', 'Silence', '永远在等', { page: 'silence' }],
    ['断开', 'Broken', '连接总是断开', { page: 'broken' }],
  ],
});

/** The app center in one language. One app is in two categories. */
export function appCenterOf({ id: enterpriseId }: Enterprise, apps: string, isEnglish = false) {
  const site = siteAt(apps);
  // Counts on across the categories, so ids don't repeat between them. In enterprise 12 the first
  // app is app121 and the first of the second category app126; an app inserted in the table
  // renumbers those after it.
  let count = 0;
  const categories = Object.entries(CATEGORIES()).map(([names, list], index) => ({
    categoryID: String(index + 1),
    categoryName: names.split('/')[Number(isEnglish)],
    appList: list.map(([chinese, english, note, { page, ...more }]) => {
      const id = `app${enterpriseId}${++count}`;
      const uri = page.includes(':') ? page : `${site}/apps/${page}?app=${id}`;
      const shown = { id, app_name: isEnglish ? english : chinese, note, ico: `${apps}/pictures/${id}.png` };
      const rules = { is_sso: 0, mini_win: 0, use_header: 1, sort_order: count };
      // The order matters: `more` comes last to override the defaults. The explicit undefined of
      // Attendance thus removes the desktop address from a JSON answer, and the icon of News
      // replaces the generated one.
      return { ...shown, uri, uri_pc: uri, ...rules, ...more };
    }),
  }));
  // Adds the same object again, after the numbering, so Tasks keeps its id and sort order in both
  // categories.
  categories[1].appList.push(categories[0].appList[0]);
  const ads = [
    ['新年活动', `${site}/apps/news`],
    ['新版笔记', `${site}/apps/notes`],
    ['团队网盘', 'tilo://volume'],
  ].map(([ads_name, uri]) => ({ ads_name, uri, ads_type: 'ads_web', legend: `${apps}/pictures/${ads_name}.png` }));
  return { categories, ads };
}

/** Sets the unread count of a person's app, and tells their clients. */
export function setBadge({ clients }: House, enterprise: Enterprise, person: Person, app: string, count: number) {
  const desk = deskOf(enterprise, person);
  desk.badges[app] = count;
  clients.push(enterprise, new Set([person.id]), 'put', '/unread-count', { content: badgesOf(desk) });
}
