import { ownTexts } from '../texts';

export const { useOwnText, storedOwnText } = ownTexts({
  minimize: { zh: '最小化', en: 'Minimize' },
  maximize: { zh: '最大化', en: 'Maximize' },
  unmaximize: { zh: '还原', en: 'Restore' },
  close: { zh: '关闭', en: 'Close' },
  reload: { zh: '重新加载', en: 'Reload' },
  tools: { zh: '打开调试工具', en: 'Open developer tools' },
  cut: { zh: '剪切', en: 'Cut' },
  paste: { zh: '粘贴', en: 'Paste' },
  deviceUnusable: { zh: '设备不可用', en: 'This device can’t be used there' },
  noTransfers: { zh: '下载和上传的文件会显示在这里', en: 'Files that you download and upload show here' },
});
