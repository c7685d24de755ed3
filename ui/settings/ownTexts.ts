import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  reservedKeys: {
    zh: 'Cmd+w为全局关闭主窗口快捷键，请设置其他快捷键',
    en: 'Cmd+W closes the main window, please choose another shortcut',
  },
  updateWindow: { zh: '应用更新', en: 'Software update' },
  restart: { zh: '重启安装', en: 'Restart and install' },
  downloaded: { zh: '已下载... {percentage}%', en: 'Downloaded... {percentage}%' },
  noContacts: { zh: '暂无联系方式', en: 'Your company has given no contacts' },
});
