/*
 * Builds the settings that a new enterprise starts with, and later adds what depends on the
 * address of the apps server. The second step changes the config and tabs objects of the first in
 * place, so it has to come after it and only once per enterprise: another call would add a second
 * portal tab. The native tabs come from one table, whose drive row is skipped for an enterprise
 * without a drive.
 */
import { siteAt } from './appCenter';
import type { Enterprise } from './world';

/** The assistant's account name. */
export const ASSISTANT = 'assistant';

/**
 * Each row holds a name, which also forms the tab's native address, and the English, simplified
 * and traditional titles. Order matters: the first row left after filtering is the selected tab
 * and the one with extra properties.
 */
const TABS = [
  ['communicate', 'Chat', '沟通', '溝通'],
  ['contact', 'Contacts', '通讯录', '通訊錄'],
  ['application', 'Apps', '应用', '應用'],
  ['drive', 'Drive', '网盘', '網盤'],
  ['favorites', 'Favorites', '收藏', '收藏'],
];
/** Adds the addresses of hosted pages to an enterprise's settings. They aren't known before the servers run. */
export function addHostedPages({ config, tabs }: Enterprise, apps: string) {
  Object.assign(config, { WebAssistantAddress: `${siteAt(apps)}/apps/assistant` });
  // The page's address is built with siteAt, while the pictures and the script use the given
  // address as it is.
  tabs.tabs?.push({
    uri: `${siteAt(apps)}/apps/portal`,
    name: 'portal',
    type: 'web',
    title: { 'en-US': 'Portal', 'zh-Hans': '门户', 'zh-Hant': '門戶' },
    ico: `${apps}/pictures/portal.png`,
    icoSelected: `${apps}/pictures/portal-selected.png`,
    script: `${apps}/portal/script`,
    selected: false,
    properties: {},
  });
}

/** The settings of a new enterprise: switches, tabs, and who may see whom. */
export const newSetup = (hasDrive: boolean): Pick<Enterprise, 'config' | 'clientConfig' | 'tabs' | 'visibility'> => ({
  clientConfig: { enable_contacts: 1, enable_file_send: 1, enable_image_send: 1 },
  config: {
    EnableContactControlConfig: 0,
    EnableServiceChannel: 1,
    MaximumInputFileSize: 500,
    EnableChatWatermark: 0,
    EnableContactWatermark: 0,
    EnableAppCenterWatermark: 0,
    EnableUserDeviceStatus: 1,
    EnableAiAgent: 1,
    SuperAssistantCode: ASSISTANT,
    CommandPanel: {
      all: {
        commands: [
          { name: '写日报', command: 'create_daily' },
          { name: '问知识库', command: 'knowleadge' },
          { name: '新建督办', command: 'create_supervise' },
        ],
      },
    },
    AppCenterListVersionNew: 1,
  },
  tabs: {
    name: 'pc-main-tab',
    state: 'PUBLISHED',
    version: '7',
    lastUpdate: '2026-12-01T08:00:00.000Z',
    tabs: TABS.filter(([name]) => hasDrive || name !== 'drive').map(
      ([name, english, simplified, traditional], index) => ({
        uri: `native://${name}`,
        name,
        type: 'native',
        title: { 'en-US': english, 'zh-Hans': simplified, 'zh-Hant': traditional },
        selected: index === 0,
        properties: index === 0 ? { canOpenContact: true, canCreateChannel: true } : {},
      }),
    ),
  },
  visibility: { mainRule: 1, objectType: 2, orgsList: [], changedAt: 0 },
});
