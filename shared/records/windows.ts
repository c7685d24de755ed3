import type { LightApplicationRow } from './apps';
import type { ChannelListItem } from './channels';
import type { FavoriteContent } from './favorites';
import type { Message } from './messages';

export const windowTypes = [
  'main',
  'signIn',
  'image',
  'previewImage',
  'videoPlayer',
  'chatHistory',
  'complexMessageWindow',
  'favoriteChatMsgDetailWindow',
  'screenCapture',
  'checkupdate',
  'settings',
  'linkview',
  'appSettings',
  'webAppSmallWindow',
  'intelligentAssistant',
] as const;
export type WindowType = (typeof windowTypes)[number];

/** One window of each stays open or hidden and is filled again instead of being made anew. */
export const reuseWindowTypes = [
  'image',
  'previewImage',
  'chatHistory',
  'videoPlayer',
  'complexMessageWindow',
  'favoriteChatMsgDetailWindow',
] as const satisfies WindowType[];
export type ReuseWindowType = (typeof reuseWindowTypes)[number];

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
} as const satisfies Record<ReuseWindowType, { update: string; close: string }>;

export interface PictureEntry {
  url: string;
  name: string;
  width?: number;
  height?: number;
}
/** The size that suits the picture. */
interface PictureWindow {
  windowWidth: number;
  windowHeight: number;
}

/** What each type of window is opened with. */
export interface WindowInputs {
  main: { isSignedIn: boolean };
  signIn: object;
  /** A picture of a conversation among its others. */
  image: PictureWindow & {
    url: string;
    name: string;
    list: PictureEntry[];
    /** The one that was clicked, and the pictures to leaf through where they aren't its conversation's. */
    message?: Message & { imgMsgList?: Message[] };
  };
  previewImage: PictureWindow & { list: PictureEntry[]; defaultShowUrl: string; showDownIcon?: boolean };
  videoPlayer: Message<'media/video'>;
  chatHistory: ChannelListItem;
  complexMessageWindow: Message<'extended/complex-message'>;
  favoriteChatMsgDetailWindow: FavoriteContent;
  screenCapture: { source?: string; cid?: string };
  checkupdate: object;
  settings: object;
  linkview: { url: string };
  appSettings: object;
  webAppSmallWindow: Partial<LightApplicationRow> & {
    name: string;
    uri: string;
    fromCard?: boolean;
    /** Said when its page fails. */
    appProtectiveNetTips?: string;
  };
  intelligentAssistant: { url: string };
}

/** What a window is told of itself; the fields beside `machineId` are its `WindowInputs`. */
export interface WindowProps {
  type: WindowType;
  props: { machineId: string; isSignedIn?: boolean; [field: string]: unknown };
}

/** What last happened to a window; "focus" until something does. */
export type WindowState = 'focus' | 'maximize' | 'minimize' | 'unmaximize' | 'restore';

/** Options of a window as `windowConfig.yml` names them; an opener may replace some for one window. */
export interface WindowConfig {
  width?: number;
  height?: number;
  minWidth?: number;
  minHeight?: number;
  x?: number;
  y?: number;
  show?: boolean;
  frame?: boolean;
  resizable?: boolean;
  fullscreen?: boolean | string;
  backgroundColor?: string;
  [option: string]: unknown;
}

export interface OpenWindowRequest {
  type: WindowType;
  props?: Record<string, unknown>;
  conf?: WindowConfig | null;
  /** Fill the open window of this type, when there is one, instead of opening another. */
  only?: boolean;
}

/** A link that the main window opens as a light app. */
export interface WebAppOpenRequest {
  url: string;
  title?: string;
  name?: string;
  /** In a small window of its own. */
  mini_win?: boolean;
  fromCard?: boolean;
  isHaveAPPNavbar?: boolean;
}

/** A finding for the statistics server; the main window sends it on. */
export interface OnlineLogEntry {
  errorUrl: string;
  errorInfo: Record<string, unknown>;
}
