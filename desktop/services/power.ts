import type { Bus, Signal } from './bus';

export type PowerEvent = 'suspend' | 'resume' | 'lock' | 'unlock';

/** Each desktop has a name of its own for the same. */
const SCREEN_SAVERS = ['freedesktop', 'gnome', 'mate', 'cinnamon', 'xfce'];

const LOGIN = 'org.freedesktop.login1';
const manager = { destination: LOGIN, path: '/org/freedesktop/login1', interface: `${LOGIN}.Manager` };
const SESSION_SIGNALS: [Signal['member'], PowerEvent][] = [
  ['Lock', 'lock'],
  ['Unlock', 'unlock'],
];

/**
 * The session that this program's user sees. Desktops also start programs outside of it, as services of the user, whose
 * graphical session it is then.
 */
async function findOwnSession(system: Bus) {
  const { XDG_SESSION_ID: id } = process.env;
  if (id) return system.call<string>(manager, 'GetSession', 's', id);
  const path = await system.call<string>(manager, 'GetUser', 'u', process.getuid?.());
  const properties = { destination: LOGIN, path, interface: 'org.freedesktop.DBus.Properties' };
  type Named = [id: string, path: string];
  const [, session] = await system.call<Named>(properties, 'Get', 'ss', `${LOGIN}.User`, 'Display');
  return session;
}

/**
 * Tells when the machine sleeps and the screen is locked. Desktops say the same in several ways, so a lock and its end
 * may be told more than once.
 */
export function watchPower(session: Bus, system: Bus, tell: (event: PowerEvent) => void) {
  for (const desktop of SCREEN_SAVERS)
    session.onSignal({ interface: `org.${desktop}.ScreenSaver`, member: 'ActiveChanged' }, ([isOn]) =>
      tell(isOn ? 'lock' : 'unlock'),
    );
  system.onSignal({ interface: manager.interface, member: 'PrepareForSleep' }, ([isNear]) =>
    tell(isNear ? 'suspend' : 'resume'),
  );
  for (const [member, event] of SESSION_SIGNALS)
    system.onSignal({ interface: `${LOGIN}.Session`, member }, (_, path) => {
      // The system tells everybody of every session: other people's, and those without a screen.
      findOwnSession(system).then(
        own => path === own && tell(event),
        () => {},
      );
    });
}
