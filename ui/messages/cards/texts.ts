import { ownTexts } from '../../texts';

/** Texts of the messages' bodies that no table has. */
export const { useOwnText } = ownTexts({
  announcement: { zh: '群公告', en: 'Group announcement' },
  unknownType: { zh: '未知类型消息', en: 'Unknown type of message' },
  newMessage: { zh: '新消息', en: 'New message' },
  messageFailed: { zh: '这条消息无法显示', en: 'This message can’t be shown' },
  oversized: { zh: '这条消息太大，无法显示', en: 'This message is too large to be shown' },
  startedAt: { zh: '发起时间:{time}', en: 'Started: {time}' },
  taskNotSaved: { zh: '督办保存失败', en: 'The task could not be saved' },
});
