import { desktop } from '../../desktop/page';
import type { WindowType } from '../../shared/records';
import { AouthorizationManager } from '../services/session';
import { UsageStatistics } from '../services/usageStatistics';

/** Windows that work with the platform's data. */
const dataWindows: WindowType[] = [
  'main',
  'image',
  'previewImage',
  'chatHistory',
  'appSettings',
  'complexMessageWindow',
  'checkupdate',
  'favoriteChatMsgDetailWindow',
];

let isListening = false;

/** Starts the session in a window that needs it; before anybody has signed in there is nothing to start. */
export async function appInit(type: WindowType) {
  if (!dataWindows.includes(type)) return;
  const config = await desktop.call('config');
  if (!config?.profile) return;
  AouthorizationManager.init(config.profile, config.currentEnterprise);

  // This runs again in the same page after a sign-in.
  if (isListening) return;
  isListening = true;
  desktop.on('main-win-hide', () => void UsageStatistics.sendLocalPv());
}
