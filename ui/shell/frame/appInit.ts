import { desktop } from '../../../desktop/page';
import type { AppConfigReply } from '../../../shared/messages';
import type { WindowType } from '../../../shared/records';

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

/** What such a window needs before its first view, in this order. */
const services: ((session: AppConfigReply) => void | Promise<void>)[] = [];

/** Starts the services of a data window; before anybody has signed in there is nothing to start. */
export async function appInit(type: WindowType) {
  if (!dataWindows.includes(type)) return;
  const session = await desktop.call('config');
  if (!session?.profile) return;
  for (const start of services) await start(session);
}
