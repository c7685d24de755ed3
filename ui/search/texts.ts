/*
 * Provides the search's own Chinese and English texts, some with places to fill in.
 */
import { ownTexts } from '../texts';

export const { useOwnText } = ownTexts({
  sentAt: { zh: '发送于：{time}', en: 'Sent {time}' },
  earlier: { zh: '更早的消息', en: 'Earlier messages' },
  loading: { zh: '加载中…', en: 'Loading…' },
  visitCard: { zh: '{name}的名片', en: '{name}’s card' },
});
