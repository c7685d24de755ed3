import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  close: { zh: '关闭', en: 'Close' },
  loadFailed: { zh: '加载失败', en: 'Load failed' },
  viewFailed: { zh: '这部分内容无法显示', en: 'This part can’t be shown' },
  unread: { zh: '{count} 条未读', en: '{count} unread' },
  loading: { zh: '加载中', en: 'Loading' },
  desktop: { zh: '电脑', en: 'Computer' },
  mobile: { zh: '手机', en: 'Phone' },
  online: { zh: '在线', en: ' online' },
  offline: { zh: '离线', en: ' offline' },
  and: { zh: '，', en: ', ' },
});
