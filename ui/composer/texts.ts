import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  sendFromDrive: { zh: '发送网盘文件', en: 'Send a file from the drive' },
  screenshotOptions: { zh: '截图选项', en: 'Screenshot options' },
  commands: { zh: '推荐操作', en: 'Suggestions' },
  noConversation: { zh: '未获取到对应服务频道', en: 'This service channel has no conversation yet' },
  height: { zh: '输入框高度', en: 'Height of the text field' },
  otherReaders: {
    zh: '正在写的悄悄话是给别人的，请先发送或删除',
    en: 'The whisper that you are writing is for others. Send or delete it first',
  },
  back: { zh: '返回', en: 'Back' },
});
