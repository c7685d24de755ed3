import type { DesktopServices } from '../types';
import type { Bus } from './bus';

const NOTIFICATIONS = {
  destination: 'org.freedesktop.Notifications',
  path: '/org/freedesktop/Notifications',
  interface: 'org.freedesktop.Notifications',
};
/** The desktop decides how long a notice stays. */
const DEFAULT_TIME = -1;

const escapeMarkup = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Notices in the desktop's own way. */
export function makeNotifier(bus: Bus, name: string): DesktopServices['notify'] {
  const clicks = new Map<number, () => void>();
  const idByTag = new Map<string, number>();
  bus.onSignal({ interface: NOTIFICATIONS.interface, member: 'ActionInvoked' }, ([id]) => clicks.get(id as number)?.());
  bus.onSignal({ interface: NOTIFICATIONS.interface, member: 'NotificationClosed' }, ([id]) =>
    clicks.delete(id as number),
  );

  return async ({ title, text, tag }, clicked) => {
    const replaced = (tag && idByTag.get(tag)) || 0;
    const actions = ['default', ''];
    const body = [name, replaced, '', title, escapeMarkup(text), actions, {}, DEFAULT_TIME];
    try {
      const id = await bus.call<number>(NOTIFICATIONS, 'Notify', 'susssasa{sv}i', ...body);
      clicks.set(id, clicked);
      if (tag) idByTag.set(tag, id);
      return true;
    } catch {
      return false;
    }
  };
}
