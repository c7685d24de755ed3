import { ownTexts } from '../texts';

/** Texts that the shared tables don't have. */
export const { useOwnText, storedOwnText } = ownTexts({
  applicationCenter: { zh: '应用中心', en: 'Application Center' },
  back: { zh: '后退', en: 'Back' },
  forward: { zh: '前进', en: 'Forward' },
  previous: { zh: '上一张', en: 'Previous' },
  next: { zh: '下一张', en: 'Next' },
  allCategories: { zh: '全部分类', en: 'All categories' },
  close: { zh: '关闭', en: 'Close' },
  home: { zh: '首页', en: 'Home' },
  more: { zh: '更多', en: 'More' },
  goBack: { zh: '回退', en: 'Back' },
  openOutside: { zh: '用默认浏览器打开', en: 'Open in the default browser' },
  noPage: { zh: '此链接没有可显示的网页', en: 'This link has no page to show' },
  noAccess: { zh: '无法访问此网站', en: 'This site can’t be reached' },
  assistant: { zh: '智能助理', en: 'AI Agent' },
  closeTab: { zh: '关闭标签', en: 'Close tab' },
  webPage: { zh: '网页', en: 'Web page' },
  app: { zh: '应用', en: 'App' },
  leaveFullScreen: { zh: '退出全屏', en: 'Leave full screen' },
  loading: { zh: '正在打开', en: 'Opening' },
  uncategorised: { zh: '应用分类', en: 'Apps' },
  saved: { zh: '{name} 已下载', en: '{name} is downloaded' },
  coming: { zh: '{name} 正在下载', en: '{name} is being downloaded' },
  lost: { zh: '{name} 未下载', en: '{name} was not downloaded' },
  unnamed: { zh: '应用名称', en: 'App' },
});
