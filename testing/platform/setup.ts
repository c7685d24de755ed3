import type { Enterprise } from './world';

const TABS = [
  ['communicate', 'Chat', '沟通', '溝通'],
  ['contact', 'Contacts', '通讯录', '通訊錄'],
  ['application', 'Apps', '应用', '應用'],
  ['drive', 'Drive', '云盘', '雲盤'],
  ['favorites', 'Favorites', '收藏', '收藏'],
];
/** Name, note, and the address of what isn't a page. */
const APPS = {
  办公: ['审批|请假、报销、用章', '日报|写日报、看日报', '会议室|预订会议室', '考勤|打卡记录'],
  人事: ['招聘|职位和面试', '培训|课程与考试'],
  工具: ['翻译|中英互译', '云盘|团队文件|tilo://volume'],
};

/** The app center; pages and pictures lie on the server of the hosted apps. */
export function appCenterOf({ id: enterpriseId }: Enterprise, apps: string) {
  let count = 0;
  const categories = Object.entries(APPS).map(([categoryName, lines], index) => ({
    categoryID: String(index + 1),
    categoryName,
    appList: lines.map(line => {
      const [app_name, note, address] = line.split('|');
      const id = `app${enterpriseId}${++count}`;
      const uri = address ?? `${apps}/apps/${id}`;
      return {
        id,
        app_name,
        note,
        ico: `${apps}/pictures/${id}.png`,
        uri,
        uri_pc: uri,
        is_sso: Number(count === 2),
        mini_win: Number(count === 7),
        use_header: 1,
        sort_order: count,
      };
    }),
  }));
  const legend = `${apps}/pictures/banner.png`;
  return { categories, ads: [{ ads_name: '新年活动', uri: `${apps}/apps/party`, ads_type: 'ads_web', legend }] };
}

/** A tab that shows a hosted page, with pictures of its own. */
export const portalTab = (apps: string) => ({
  uri: `${apps}/apps/portal`,
  name: 'portal',
  type: 'web',
  title: { 'en-US': 'Portal', 'zh-Hans': '门户', 'zh-Hant': '門戶' },
  ico: `${apps}/pictures/portal.png`,
  icoSelected: `${apps}/pictures/portal-selected.png`,
  selected: false,
  properties: {},
});

/** Switches, tabs, and who sees whom, as every enterprise starts. */
export const newSetup = (): Pick<Enterprise, 'config' | 'clientConfig' | 'tabs' | 'visibility'> => ({
  clientConfig: { enable_contacts: 1, enable_file_send: 1, enable_image_send: 1 },
  config: {
    EnableContactControlConfig: 0,
    EnableServiceChannel: 1,
    MaximumInputFileSize: 500,
    EnableChatWatermark: 0,
    EnableContactWatermark: 0,
    EnableAppCenterWatermark: 0,
    EnableUserDeviceStatus: 1,
    EnableAiAgent: 0,
    AppCenterListVersionNew: 1,
  },
  tabs: {
    name: 'pc-main-tab',
    state: 'PUBLISHED',
    version: '7',
    lastUpdate: '2026-12-01T08:00:00.000Z',
    tabs: TABS.map(([name, english, simplified, traditional], index) => ({
      uri: `native://${name}`,
      name,
      type: 'native',
      title: { 'en-US': english, 'zh-Hans': simplified, 'zh-Hant': traditional },
      selected: index === 0,
      properties: index === 0 ? { canOpenContact: true, canCreateChannel: true } : {},
    })),
  },
  visibility: { mainRule: 1, objectType: 2, orgsList: [], changedAt: 0 },
});
