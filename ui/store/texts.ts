import { ownTexts } from '../texts';

export const { storedOwnText } = ownTexts({
  channelGone: { zh: '频道不存在，请重试', en: 'This chat is no longer there' },
});
