import { ownTexts } from '../texts';

/** Texts of the conversations that no table has. */
export const { useOwnText } = ownTexts({
  conversations: { zh: '聊天列表', en: 'Chats' },
  noConversations: { zh: '还没有聊天。', en: 'No chats yet.' },
  diskFull: {
    zh: '磁盘空间不足，腾出空间后会自动继续',
    en: 'The disk is full. Your chats appear once there is room',
  },
  pinned: { zh: '已置顶', en: 'Pinned' },
  muted: { zh: '免打扰', en: 'Muted' },
});
