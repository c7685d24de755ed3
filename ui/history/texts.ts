import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  from: { zh: '来自：{name}', en: 'From: {name}' },
  otherEnterprise: {
    zh: '这条收藏属于“{name}”，切换到该企业后可以转发',
    en: 'This favorite belongs to {name}. Switch to it to forward the favorite.',
  },
  mergedRecords: { zh: '群聊消息记录', en: 'Messages of a group chat' },
  previous: { zh: '上一张', en: 'Previous' },
  next: { zh: '下一张', en: 'Next' },
  zoomIn: { zh: '放大', en: 'Zoom in' },
  zoomOut: { zh: '缩小', en: 'Zoom out' },
  originalSize: { zh: '原始大小', en: 'Original size' },
  pictureWindow: { zh: '聊天图片', en: 'Picture' },
  portraitWindow: { zh: '头像', en: 'Picture' },
  videoWindow: { zh: '聊天视频', en: 'Video' },
  pictureFiles: { zh: '图片文件', en: 'Pictures' },
  rotate: { zh: '旋转', en: 'Rotate' },
  undrawable: {
    zh: '这里无法显示此图片，它可能已损坏或太大',
    en: 'This picture can’t be shown here. It may be broken, or too large',
  },
  unplayable: { zh: '这里无法播放此视频', en: 'This video can’t be played here' },
  openOutside: { zh: '用其他程序打开', en: 'Open with another program' },
});
