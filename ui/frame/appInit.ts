import { desktop } from '../../desktop/page';
import type { AppConfigReply } from '../../shared/contract/session';
import type { WindowType } from '../../shared/records';
import { AuthorizationManager } from '../services/session';
import { UsageStatistics } from '../services/usageStatistics';

/** Windows that work with the platform's data. */
const dataWindows: WindowType[] = [
  'main',
  'image',
  'previewImage',
  'chatHistory',
  'appSettings',
  'complexMessageWindow',
  'checkUpdate',
  'favoriteChatMsgDetailWindow',
];

let isListening = false;

/**
 * Starts the session in a window that needs it; before anybody has signed in there is nothing to start. Other windows
 * don't wait for it, since it comes late while the enterprise is being changed.
 */
export async function appInit(type: WindowType, asked: Promise<AppConfigReply | undefined>) {
  if (!dataWindows.includes(type)) return;
  const config = await asked;
  if (!config?.profile) return;
  AuthorizationManager.init(config.profile, config.currentEnterprise);

  // This runs again in the same page after a sign-in.
  if (isListening) return;
  isListening = true;
  desktop.on('mainWindowHidden', () => void UsageStatistics.sendLocalPv());
}
