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
  'checkUpdate',
  'settings',
  'linkView',
  'appSettings',
  'webAppSmallWindow',
  'intelligentAssistant',
] as const;
export type WindowType = (typeof windowTypes)[number];

/** Of each of these types there is one window, which is hidden instead of closed and filled again. */
export const reuseWindowTypes = [
  'image',
  'previewImage',
  'chatHistory',
  'videoPlayer',
  'complexMessageWindow',
  'favoriteChatMsgDetailWindow',
] as const satisfies WindowType[];
export type ReuseWindowType = (typeof reuseWindowTypes)[number];

export interface PictureEntry {
  url: string;
  name: string;
  width?: number;
  height?: number;
}
/** A window size that fits the picture. */
interface PictureWindow {
  windowWidth: number;
  windowHeight: number;
}

/** The data that each type of window is opened with. */
export interface WindowInputs {
  main: { isSignedIn: boolean };
  signIn: object;
  /** A picture from a conversation, with the others around it. */
  image: PictureWindow & {
    url: string;
    name: string;
    list: PictureEntry[];
    /** The message with the picture, and the other pictures if they aren't those of its conversation. */
    message?: Message & { imgMsgList?: Message[] };
  };
  previewImage: PictureWindow & { list: PictureEntry[]; defaultShowUrl: string; showDownIcon?: boolean };
  videoPlayer: Message<'media/video'>;
  chatHistory: ChannelListItem;
  complexMessageWindow: Message<'extended/complex-message'>;
  favoriteChatMsgDetailWindow: FavoriteContent;
  screenCapture: { source?: string; cid?: string };
  checkUpdate: object;
  settings: object;
  linkView: { url: string };
  appSettings: object;
  webAppSmallWindow: Partial<LightApplicationRow> & {
    name: string;
    uri: string;
    fromCard?: boolean;
    /** Shown if the page can't be loaded. */
    appProtectiveNetTips?: string;
  };
  intelligentAssistant: { url: string };
}

/** The data that a window's page gets. The fields besides `machineId` are those of `WindowInputs`. */
export interface WindowProps {
  type: WindowType;
  props: { machineId: string; isSignedIn?: boolean; [field: string]: unknown };
}

/** The last event of a window; "focus" before the first one. */
export type WindowState = 'focus' | 'maximize' | 'minimize' | 'unmaximize' | 'restore';

/** Options of a window, named as in `windowConfig.yml`. Whoever opens a window may replace some of them. */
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
  /** Reuse the open window of this type, if there is one. */
  only?: boolean;
}

/** A link that the main window opens as a light app. */
export interface WebAppOpenRequest {
  url: string;
  title?: string;
  name?: string;
  /** Whether it opens in a small window of its own. */
  mini_win?: boolean;
  fromCard?: boolean;
  isHaveAPPNavbar?: boolean;
}

/** Something to report to the statistics server, which the main window sends. */
export interface OnlineLogEntry {
  errorUrl: string;
  errorInfo: Record<string, unknown>;
}
