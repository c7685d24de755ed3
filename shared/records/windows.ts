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
