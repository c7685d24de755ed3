import { ownTexts } from '../texts';

/** Texts of the conversations that no table has. */
export const useConversationText = ownTexts({
  conversations: { zh: '聊天列表', en: 'Chats' },
  noConversations: {
    zh: '还没有聊天。点击右上角的加号，和同事聊聊吧。',
    en: 'No chats yet. Start one with the plus sign above.',
  },
  muted: { zh: '免打扰', en: 'Muted' },
});
