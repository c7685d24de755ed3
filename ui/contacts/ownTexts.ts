import { ownTexts } from '../texts';

export const useOwnText = ownTexts({
  nobodyToAdd: { zh: '没有可添加人员', en: 'There is nobody to add' },
  writeNotice: { zh: '请输入群公告内容', en: 'Write the announcement' },
});
