import { ownTexts } from '../texts';

/** What the message tables have no words for. */
export const useAppsText = ownTexts({
  applicationCenter: { zh: '应用中心', en: 'Application Center' },
  back: { zh: '后退', en: 'Back' },
  forward: { zh: '前进', en: 'Forward' },
  refresh: { zh: '刷新', en: 'Refresh' },
  closeTab: { zh: '关闭标签', en: 'Close tab' },
  loading: { zh: '正在打开', en: 'Opening' },
  page: { zh: '网页', en: 'Web page' },
  uncategorised: { zh: '应用分类', en: 'Apps' },
  unnamed: { zh: '应用名称', en: 'App' },
});
