import { ownTexts } from '../../texts';

export const { useOwnText: useToolText } = ownTexts({
  sendFromDrive: { zh: '发送网盘文件', en: 'Send a file from the drive' },
  screenshotOptions: { zh: '截图选项', en: 'Screenshot options' },
});
