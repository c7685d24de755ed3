import type { UpdateRefusal } from '../../shared/contract';
import { ownTexts } from '../texts';

/** The texts for the reasons why an update has failed. */
export const refusals: Readonly<Record<UpdateRefusal, { zh: string; en: string }>> = {
  checkout: {
    zh: '程序正从源代码运行：请用 git pull 更新，再重新启动。',
    en: 'The program runs from its source code: update it by git pull, then start it again.',
  },
  unsigned: {
    zh: '新版本没有贵公司的有效签名，未安装。请联系管理员。',
    en: 'The new version lacks your company’s signature and was not installed. Please tell your administrator.',
  },
  'other-machine': {
    zh: '新版本不适用于这台电脑。请联系管理员。',
    en: 'The new version is not for this kind of computer. Please tell your administrator.',
  },
  damaged: {
    zh: '下载的文件不完整或已损坏，未安装。',
    en: 'What was downloaded is damaged or incomplete, and was not installed.',
  },
  'did-not-start': {
    zh: '新版本在这台电脑上无法启动，已恢复原来的版本。请联系管理员。',
    en: 'The new version did not start on this computer, so the earlier one is back. Please tell your administrator.',
  },
  'not-writable': {
    zh: '没有写入程序文件夹的权限。请联系管理员更新。',
    en: 'You may not write to the program’s folder. Please ask your administrator for the update.',
  },
};

export const { useOwnText } = ownTexts({
  ...refusals,
  reservedKeys: {
    zh: 'Cmd+w为全局关闭主窗口快捷键，请设置其他快捷键',
    en: 'Cmd+W closes the main window, please choose another shortcut',
  },
  neededKeys: {
    zh: '这些按键用于输入和编辑文字，请选择含 Ctrl 或 Alt 的其他快捷键',
    en: 'These keys write or edit text, please choose others with Ctrl or Alt',
  },
  updateWindow: { zh: '应用更新', en: 'Software update' },
  restart: { zh: '重启安装', en: 'Restart and install' },
  downloaded: { zh: '已下载... {percentage}%', en: 'Downloaded... {percentage}%' },
  noContacts: { zh: '暂无联系方式', en: 'Your company has given no contacts' },
});
