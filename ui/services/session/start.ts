import { desktop } from '../../../desktop/page';
import type { UserProfile } from '../../../shared/records';
import { logger } from '../logger';
import { deviceCheck } from './devices';
import { getCurrentTenant, getToken } from './identity';
import { signOut } from './signOut';
import { session } from './state';

let isListening = false;

/** Makes the session usable in a window of a signed-in user. */
export function init(profile: UserProfile) {
  session.profile = profile;
  session.currentEnterprise ||= localStorage.getItem('currentEnterprise') ?? '';
  localStorage.setItem('currentEnterpriseName', getCurrentTenant()?.name ?? '');
  getToken().catch(error => logger.warn('no token yet', error));

  // The page of a sign-in goes on as the signed-in one, so this runs again in it.
  if (isListening) return;
  isListening = true;
  desktop.on('main-win-back', () => void deviceCheck());
  desktop.on('clean-all-cache-callback', () => void signOut());
  desktop.on('update-token-for-reuse-window', tokens => {
    if (session.token) session.token = { ...session.token, ...tokens };
  });
}
