import type { Bus, Signal } from './bus';

export type PowerEvent = 'suspend' | 'resume' | 'lock' | 'unlock';

const onOrOff =
  (on: PowerEvent, off: PowerEvent) =>
  ([isOn]: unknown[]) =>
    isOn ? on : off;

/** Each desktop has a name of its own for the same. */
const SCREEN_SAVERS = ['freedesktop', 'gnome', 'mate', 'cinnamon', 'xfce'];
const SESSION_SIGNALS: [Signal, (body: unknown[]) => PowerEvent][] = SCREEN_SAVERS.map(desktop => [
  { interface: `org.${desktop}.ScreenSaver`, member: 'ActiveChanged' },
  onOrOff('lock', 'unlock'),
]);
const SYSTEM_SIGNALS: [Signal, (body: unknown[]) => PowerEvent][] = [
  [{ interface: 'org.freedesktop.login1.Manager', member: 'PrepareForSleep' }, onOrOff('suspend', 'resume')],
  [{ interface: 'org.freedesktop.login1.Session', member: 'Lock' }, () => 'lock'],
  [{ interface: 'org.freedesktop.login1.Session', member: 'Unlock' }, () => 'unlock'],
];

/** Tells when the machine sleeps and the screen is locked. Desktops say the same in several ways: once is enough. */
export function watchPower(session: Bus, system: Bus, tell: (event: PowerEvent) => void) {
  let isLocked = false;
  const hear = (event: PowerEvent) => {
    if (event === 'lock' || event === 'unlock') {
      if (isLocked === (event === 'lock')) return;
      isLocked = event === 'lock';
    }
    tell(event);
  };
  for (const [signal, eventOf] of SESSION_SIGNALS) session.onSignal(signal, body => hear(eventOf(body)));
  for (const [signal, eventOf] of SYSTEM_SIGNALS) system.onSignal(signal, body => hear(eventOf(body)));
}
