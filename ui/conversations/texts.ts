import { ownTexts } from '../texts';

/** Texts of the conversations that no table has. */
export const { useOwnText } = ownTexts({
  conversations: { zh: '聊天列表', en: 'Chats' },
  noConversations: { zh: '还没有聊天。', en: 'No chats yet.' },
  pinned: { zh: '已置顶', en: 'Pinned' },
  muted: { zh: '免打扰', en: 'Muted' },
});
