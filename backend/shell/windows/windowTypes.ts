import { type ReuseWindowType, reuseWindowTypes, type WindowType } from '../../../shared/records';

export const isReuseType = (type: WindowType): type is ReuseWindowType =>
  (reuseWindowTypes as readonly WindowType[]).includes(type);

/** Of a login: a change of enterprise closes them. */
export const enterpriseTypes = [
  'image',
  'previewImage',
  'videoPlayer',
  'chatHistory',
  'complexMessageWindow',
  'checkupdate',
  'settings',
  'linkview',
  'appSettings',
  'webAppSmallWindow',
  'intelligentAssistant',
] as const satisfies WindowType[];
/** Told of a new language or theme. */
export const secondaryTypes = [...enterpriseTypes, 'favoriteChatMsgDetailWindow'] as const satisfies WindowType[];
