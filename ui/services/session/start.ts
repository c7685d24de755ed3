import { desktop } from '../../../desktop/page';
import type { WebAppUser } from '../../../shared/contract';
import type { UserProfile } from '../../../shared/records';
import { logger } from '../logger';
import { deviceCheck } from './devices';
import { getAppLanguage, getCurrentEnterprise, getCurrentTenant, getMyProfile, getToken } from './identity';
import { getValidToken } from './renewal';
import { getRoute } from './route';
import { signOutNow } from './signOut';
import { endSession, session, setSession } from './state';

function webAppUser(): WebAppUser {
  const profile = getMyProfile();
  const { id, first_name = '', last_name = '', phone, mail } = profile;
  const nameGlobal = [profile.i18n_first_name, profile.i18n_middle_name, profile.i18n_last_name].join('');
  return {
    ...profile,
    state: 1,
    name: first_name + last_name,
    nameGlobal,
    pinyin: nameGlobal,
    mobile: phone,
    email: mail,
    tenantId: getCurrentEnterprise(),
    head: `${getRoute().tilo?.base_url}/img/userhead/${id}`,
  };
}

let isListening = false;

/** Makes the session usable in a window of a signed-in user, who is in this enterprise. */
export function init(profile: UserProfile, currentEnterprise = session.currentEnterprise) {
  setSession({ profile, currentEnterprise });
  const enterprise = getCurrentTenant();
  if (enterprise) {
    // A browser that was killed may not have kept where the user went last.
    localStorage.setItem('currentEnterprise', String(enterprise.id));
    localStorage.setItem('currentEnterpriseName', enterprise.name);
  }
  // A user without a token: it was refused, and this page has been loaded anew since.
  getToken().catch(error => {
    logger.warn('no token', error);
    endSession('loginInformationInvalid');
  });

  // The page of a sign-in goes on as the signed-in one, so this runs again in it.
  if (isListening) return;
  isListening = true;
  desktop.on('mainWindowBack', () => void deviceCheck());
  desktop.on('cacheCleaned', () => void signOutNow());
  desktop.on('getToken', () => {
    const answer = (token: string | null) => desktop.tell('getTokenAnswer', token);
    getValidToken().then(answer, () => answer(null));
  });
  desktop.on('getUserInfo', () => desktop.tell('getUserInfoAnswer', webAppUser()));
  desktop.on('getAppLanguage', () => {
    const data = getAppLanguage() === 'en' ? 'en' : 'zh-Hans';
    desktop.tell('getAppLanguageAnswer', { state: 1, data });
  });
  desktop.on('tokenChanged', tokens => {
    if (session.token) setSession({ token: { ...session.token, ...tokens, creationDate: Date.now() } });
  });
}
