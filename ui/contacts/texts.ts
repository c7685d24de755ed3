/*
 * Holds texts of the contact pages in Chinese and English, each under a key by which `useOwnText`
 * offers it in the window's language.
 */
import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  nobodyToAdd: { zh: '没有可添加人员', en: 'There is nobody to add' },
  writeNotice: { zh: '请输入群公告内容', en: 'Write the announcement' },
  leader: { zh: '群主', en: 'Leader' },
  administrator: { zh: '管理员', en: 'Admin' },
  previous: { zh: '上一位', en: 'Previous' },
  next: { zh: '下一位', en: 'Next' },
  noTopContacts: {
    zh: '您最常查看的同事会显示在这里。',
    en: 'The colleagues whose cards you open most will be here.',
  },
  noGroups: { zh: '还没有群组。', en: 'No groups yet.' },
});
