import { ownTexts } from '../texts';

export const { storedOwnText } = ownTexts({
  // What the system's dialog calls the files that it shows.
  pictures: { zh: '图片文件', en: 'Pictures' },
  files: { zh: '[文件]', en: 'Files' },
});
