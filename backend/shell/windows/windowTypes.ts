import { type ReuseWindowType, reuseWindowTypes, type WindowType } from '../../../shared/records';

export const isReuseType = (type: WindowType): type is ReuseWindowType =>
  (reuseWindowTypes as readonly WindowType[]).includes(type);

/** Windows that belong to an enterprise: they are closed when the user goes to another one. */
export const enterpriseTypes = [
  'image',
  'previewImage',
  'videoPlayer',
  'chatHistory',
  'complexMessageWindow',
  'checkUpdate',
  'settings',
  'linkView',
  'appSettings',
  'webAppSmallWindow',
  'intelligentAssistant',
] as const satisfies WindowType[];
/** Windows that are told when language or theme change. */
export const secondaryTypes = [...enterpriseTypes, 'favoriteChatMsgDetailWindow'] as const satisfies WindowType[];
