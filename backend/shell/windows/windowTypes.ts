import type { AllMessages } from '../../../shared/messages';
import { type ReuseWindowType, reuseWindowTypes, type WindowType } from '../../../shared/records';

type EventName = keyof AllMessages['events'];

/** What a window that is kept for reuse is told when it gets other content and when it is closed. */
export const reuseEvents = {
  image: { update: 'picture-preview-update-data', close: 'picture-preview-windows-close' },
  previewImage: { update: 'preview-image-update-data', close: 'preview-image-windows-close' },
  chatHistory: { update: 'chat-history-update-data', close: 'chat-history-windows-close' },
  videoPlayer: { update: 'video-player-update-data', close: 'video-player-windows-close' },
  complexMessageWindow: {
    update: 'complex-forward-messages-update-data',
    close: 'complex-forward-messages-windows-close',
  },
  favoriteChatMsgDetailWindow: {
    update: 'complex-favorite-chat-msg-detail-window-update-data',
    close: 'favorite-chat-msg-detail-close',
  },
} as const satisfies Record<ReuseWindowType, { update: EventName; close: EventName }>;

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
