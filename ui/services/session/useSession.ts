import { useSyncExternalStore } from 'react';
import type { Enterprise, Route, UserProfile } from '../../../shared/records';
import type { MessageKey } from '../../texts';
import { getMyLocalTenantConfig, type TenantConfig } from './configs';
import { getCurrentTenant } from './identity';
import { getRoute } from './route';
import { onSessionChange, session, tellSessionChange } from './state';

/** The session as screens see it; without a user it has neither profile nor enterprise. */
export interface SessionView {
  profile?: UserProfile;
  /** The one that the user is in. */
  enterprise?: Enterprise;
  /** Its servers. */
  route: Route;
  /** What it allows, and what the user has chosen for it. */
  config: TenantConfig;
  /** Why it has ended, where somebody else has ended it. */
  endReason?: MessageKey;
}

const look = (): SessionView => ({
  profile: session.profile,
  enterprise: getCurrentTenant(),
  route: getRoute(),
  config: session.profile ? getMyLocalTenantConfig() : {},
  endReason: session.end?.reason,
});

let view: SessionView | undefined;
onSessionChange(() => {
  view = undefined;
});
// Another window has changed the user's settings.
addEventListener('storage', ({ key }) => key?.startsWith('config_') && tellSessionChange());

/** A piece of the session; the screen is drawn again when that piece is another one. `select` makes no new records. */
export const useSession = <Piece>(select: (session: SessionView) => Piece) =>
  useSyncExternalStore(onSessionChange, () => select((view ??= look())));
