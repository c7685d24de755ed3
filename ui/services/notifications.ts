import { desktop } from '../../desktop/page';
import type { ChannelListItem, Message } from '../../shared/records';
import { storedLocale, textLookups } from '../texts';
import { extractMessageSummary } from './messages/summary';
import { ContactsService } from './people';
import { ImageCache } from './pictures';
import { getMyLocalTenantConfig } from './session/configs';
import { getUid } from './session/identity';

function bodyOf(message: Message) {
  if (message.type === 'media/image') return '[图片]';
  const saysMore = message.type === 'text/plain' || message.type === 'media/video';
  return saysMore ? extractMessageSummary(message, textLookups[storedLocale()]) : '[新消息]';
}

/** Who wrote where; without a picture the notice shows the program's own. */
async function describe(message: Message, { type, name, title, profile }: ChannelListItem) {
  const { user, userName } = message.from;
  const text = bodyOf(message);
  if (type === 'GROUP') {
    const sender = userName || (await ContactsService.findByIdAsync(user, false))?.name;
    return { title: title ?? name, text: sender ? `${sender}: ${text}` : text };
  }
  const icon = type === 'DIRECT' ? await ImageCache.findAvatar(user).catch(() => undefined) : profile?.img;
  return { title: profile?.name ?? title ?? name, text, icon };
}

/** So long a notice stands alone: who writes ten lines in a row rings once. */
const ALONE_MS = 2000;
let aloneUntil = 0;

/** Draws attention to a message where the user wants that. True when they have clicked its notice, which shows the window. */
export async function sendNotification(message: Message, channel: ChannelListItem): Promise<boolean> {
  if (channel.dnd || message.type === 'text/system' || message.from.user === String(getUid())) return false;
  const { isFlashAlert, isPopUpAlert } = getMyLocalTenantConfig();
  if (isFlashAlert !== 'off') desktop.tell('flashTray');
  const isAway = await desktop.call('flashWindow');
  if (!isAway || isPopUpAlert === 'off' || Date.now() < aloneUntil) return false;

  const until = (aloneUntil = Date.now() + ALONE_MS);
  const notice = await describe(message, channel);
  const end = await desktop.call('show-notice', { ...notice, tag: 'text' }); // takes the earlier one's place
  if (aloneUntil === until) aloneUntil = 0;
  if (end === 'clicked') desktop.tell('showWindow');
  return end === 'clicked';
}
