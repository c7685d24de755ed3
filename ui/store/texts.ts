/*
 * Holds texts for code outside components; `storedOwnText` reads the stored language anew at each
 * call.
 */
import { ownTexts } from '../texts';

export const { storedOwnText } = ownTexts({
  channelGone: { zh: '频道不存在，请重试', en: 'This chat is no longer there' },
  noSuchTab: { zh: '当前企业没有开通这项功能', en: 'This enterprise doesn’t offer this' },
  groupGone: { zh: '你已不在群聊“{name}”中', en: 'You are no longer in the group “{name}”' },
});
