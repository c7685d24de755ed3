import { ownTexts } from '../../texts';

export const { useOwnText } = ownTexts({
  empty: { zh: '下载和上传的文件会显示在这里', en: 'Files that you download and upload show here' },
});
