/** The language of everything that the program says outside its pages. */
export const language = { isEnglish: false };

type Both<Text> = Readonly<{ zh: Text; en: Text }>;
const inLanguage = <Text>(both: Both<Text>) => (language.isEnglish ? both.en : both.zh);

const labels = {
  open: { zh: '打开', en: 'Open' },
  exit: { zh: '退出', en: 'Exit' },
};
export const labelOf = (key: keyof typeof labels) => inLanguage(labels[key]);

type Box = readonly [title: string, text: string];
const NO_CHINESE_FONT: Box = [
  'Tessaly',
  'This computer has no Chinese font, so Chinese texts are empty boxes. Please install one, such as fonts-wqy-microhei.',
];
const boxes = {
  notStarted: { zh: ['Tessaly启动失败', '{detail}'], en: ['Tessaly did not start', '{detail}'] },
  homeNotWritable: {
    zh: ['Tessaly启动失败', '无法写入文件夹 {detail}，请检查权限和磁盘空间。'],
    en: ['Tessaly did not start', 'Nothing can be written to {detail}: check its permissions and the free space.'],
  },
  runsElsewhere: {
    zh: ['Tessaly启动失败', '程序已在使用文件夹 {detail}，可能是在另一台电脑上运行，请先在那里退出。'],
    en: [
      'Tessaly did not start',
      'The program already runs on {detail}, probably on another computer: please quit it there first.',
    ],
  },
  noPage: {
    zh: [
      'Tessaly启动失败',
      'Chromium 没有显示任何页面。如果电脑很忙，请稍后再试；否则很可能是公司对 Chromium 的管理策略所致，请联系管理员。',
    ],
    en: [
      'Tessaly did not start',
      'Chromium shows no page. If this computer is very busy, please try again later. Otherwise the likely cause is a company policy for Chromium: please ask your administrator.',
    ],
  },
  otherNode: {
    zh: ['Tessaly启动失败', '程序只能用自带的 Node 运行：请启动安装文件夹中的 tessaly，或在源代码中使用 npm start。'],
    en: [
      'Tessaly did not start',
      'It runs only in its own Node: start “tessaly” in its folder, or type “npm start” in a checkout.',
    ],
  },
  noChineseFont: {
    // In English for everybody: Chinese would be empty boxes here, too.
    zh: NO_CHINESE_FONT,
    en: NO_CHINESE_FONT,
  },
  noScreenshots: { zh: ['此桌面无法截图', '{detail}'], en: ['This desktop takes no screenshots', '{detail}'] },
  folderGone: {
    zh: ['目录打开失败', '请检查目录是否存在: {detail}'],
    en: ['The folder can’t be opened', 'Check that it is still there: {detail}'],
  },
  folderUnknown: {
    zh: ['目录打开失败', '没有可以打开它的程序: {detail}'],
    en: ['The folder can’t be opened', 'No program here opens it: {detail}'],
  },
  fileGone: {
    zh: ['文件打开失败', '请检查文件是否存在: {detail}'],
    en: ['The file can’t be opened', 'Check that it is still there: {detail}'],
  },
  fileUnknown: {
    zh: ['文件打开失败', '没有可以打开它的程序: {detail}'],
    en: ['The file can’t be opened', 'No program here opens it: {detail}'],
  },
  linkUnknown: {
    zh: ['链接打开失败', '没有可以打开它的程序: {detail}'],
    en: ['The link can’t be opened', 'No program here opens it: {detail}'],
  },
  noOwnFolder: {
    zh: ['Tessaly启动失败', '创建目录失败，权限不足({detail})，请检查权限或手动创建该目录'],
    en: ['Your files have no place', 'You may not make {detail}: check the permissions, or make the folder yourself'],
  },
  folderNotMade: {
    zh: ['创建目录失败', '创建目录失败，权限不足({detail})，请检查权限或手动创建该目录'],
    en: ['The folder can’t be made', 'You may not make {detail}: check the permissions, or make the folder yourself'],
  },
  noDataFolder: {
    zh: ['启动失败', '创建目录失败，权限不足'],
    en: ['The local database can’t be opened', 'You may not make the folder that it lies in'],
  },
  noRoomToOpen: {
    zh: ['启动失败', '磁盘空间不足，本地数据库无法打开'],
    en: ['The local database can’t be opened', 'There is no room left on the disk'],
  },
  databaseNotOpen: {
    zh: ['启动失败', '本地数据库无法打开，请检查磁盘空间和文件夹权限'],
    en: ['The local database can’t be opened', 'Check the free space and the folder’s permissions'],
  },
  noRoomToStore: {
    zh: ['保存失败', '磁盘空间不足，聊天记录无法保存到本机'],
    en: ['Messages can’t be stored here', 'There is no room left on the disk'],
  },
  mayNotStore: {
    zh: ['保存失败', '没有写入权限，聊天记录无法保存到本机'],
    en: ['Messages can’t be stored here', 'You may not write to the local database'],
  },
  diskFails: {
    zh: ['保存失败', '磁盘读写出错，聊天记录无法保存到本机'],
    en: ['Messages can’t be stored here', 'The disk fails to read or write'],
  },
  databaseReplaced: {
    zh: [
      '本地数据库已重建',
      '原来的数据库已损坏或密钥不符，无法读取。聊天记录和通讯录会从服务器重新获取，原文件保留在：{detail}',
    ],
    en: [
      'There is a new local database',
      'The old one is damaged or has another key. Messages and contacts come from the server again; the old file is kept at {detail}',
    ],
  },
} satisfies Record<string, Both<Box>>;
export type BoxName = keyof typeof boxes;

/** Title and text of a message box; `detail` is the path or the error that it mentions. */
export function boxOf(name: BoxName, detail = ''): [title: string, text: string] {
  const [title, text] = inLanguage<Box>(boxes[name]);
  return [title, text.replace('{detail}', () => detail)];
}
