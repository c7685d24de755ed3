/*
 * Holds the screenshot tools' labels in Chinese and English, which `useOwnText` gives out.
 */
import { ownTexts } from '../../texts';

export const { useOwnText } = ownTexts({
  rect: { zh: '矩形工具', en: 'Rectangle' },
  text: { zh: '文字工具', en: 'Text' },
  save: { zh: '保存截图', en: 'Save screenshot' },
  reset: { zh: '重新选择', en: 'Choose again' },
  done: { zh: '完成', en: 'Done' },
});
