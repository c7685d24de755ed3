import { ownTexts } from '../texts';

export const { storedOwnText } = ownTexts({
  // The names of the kinds of files in the system's dialog.
  pictures: { zh: '图片文件', en: 'Pictures' },
  files: { zh: '[文件]', en: 'Files' },
});
