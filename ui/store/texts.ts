import { ownTexts } from '../texts';

export const { storedOwnText } = ownTexts({
  channelGone: { zh: '频道不存在，请重试', en: 'This chat is no longer there' },
  groupGone: { zh: '你已不在群聊“{name}”中', en: 'You are no longer in the group “{name}”' },
});
