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

/** What a window is told of itself; the fields beside `machineId` depend on its type. */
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

/** A window asks the main window to fetch a message's file. */
export interface WindowFileDownloadRequest {
  message: Message & { windowType?: WindowType };
  fileCategory: string;
}

/** How such a download ended; `windowType` names the window that asked, "chatHistory" when absent. */
export interface WindowFileDownloadResult {
  msgId: string;
  localPath: string;
  windowType?: WindowType;
}
export type WindowFileDownloadFailure = Pick<WindowFileDownloadResult, 'msgId' | 'windowType'>;
export type WindowFileDownloadRefusal = WindowFileDownloadFailure & { notice: string };

/** A new message wants attention. Both records travel as JSON text. */
export interface FlashWindowRequest {
  msgJsonStr: string;
  channelStr: string;
  /** "off": no desktop notification. */
  isPopUpAlert?: string;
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
