import { desktop } from '../../desktop/page';
import type { ChannelListItem, Message } from '../../shared/records';
import { storedLocale, textLookups } from '../texts';
import { recalled } from './messages/pushes';
import { extractMessageSummary, loadNames } from './messages/summary';
import { ImageCache } from './pictures';
import serviceAccount from './serviceAccount.png?no-inline';
import { getMyLocalTenantConfig } from './session/configs';
import { getUid } from './session/identity';

function bodyOf(message: Message) {
  const text = textLookups[storedLocale()];
  const saysMore = ['text/plain', 'media/image', 'media/video'].includes(message.type);
  return saysMore ? extractMessageSummary(message, text) : `[${text('newMessage')}]`;
}

/** What the notice says and shows; without an `icon` the desktop shows the program's own. */
async function describe(message: Message, { type, name, title, title_en, profile, serviceId }: ChannelListItem) {
  const { user } = message.from;
  const sender = await loadNames(message); // a notice isn't drawn again when a name becomes known
  const text = bodyOf(message);
  if (type === 'GROUP') return { title: title || name, text: sender ? `${sender}: ${text}` : text };
  const ownIcon = profile?.img ?? (serviceId ? serviceAccount : undefined);
  const icon = type === 'DIRECT' ? await ImageCache.findAvatar(user).catch(() => undefined) : ownIcon;
  const englishName = storedLocale() === 'en-US' && title_en;
  return { title: englishName || profile?.name || title || name, text, icon };
}

/** Whether the user wants to hear of a message that somebody writes there. */
export const isNews = (message: Message, { dnd }: ChannelListItem) =>
  !dnd && message.type !== 'text/system' && message.from.user !== getUid();

/** All notices have the same tag, so that a new one takes the place of the one before. */
const TAG = 'text';
/** While a notice is shown no other follows within this time, so that ten lines in a row ring once. */
const ALONE_MS = 2000;
let aloneUntil = 0;

/** Draws attention to a message, as far as the user allows. True when they have clicked its notice, which shows the window. */
export async function sendNotification(message: Message, channel: ChannelListItem): Promise<boolean> {
  const { isFlashAlert, isPopUpAlert } = getMyLocalTenantConfig();
  if (isFlashAlert !== 'off') desktop.tell('flashTray');
  const isAway = await desktop.call('flashWindow');
  if (!isAway || isPopUpAlert === 'off' || performance.now() < aloneUntil) return false;

  const until = (aloneUntil = performance.now() + ALONE_MS);
  const notice = await describe(message, channel);
  const stopWatching = recalled.watch(message.id, () => desktop.tell('closeNotice', { tag: TAG }));
  const end = recalled.get(message.id) ? 'closed' : await desktop.call('showNotice', { ...notice, tag: TAG });
  stopWatching();
  if (aloneUntil === until) aloneUntil = 0;
  if (end !== 'clicked') return false;
  desktop.tell('closeNotice', { tag: TAG }); // some desktops go on showing a notice that was clicked
  desktop.tell('showWindow');
  return true;
}
