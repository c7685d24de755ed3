import { desktop } from '../../../desktop/page';
import type { Enterprise } from '../../../shared/records';
import { storedLocale } from '../../texts';
import { session, setSession } from './state';

export function getMyProfile() {
  if (!session.profile) throw new Error('请先登录');
  return session.profile;
}
/** As text, like every id that messages and the directory have. */
export const getUid = () => String(getMyProfile().id);

export const getCurrentEnterprise = () => session.currentEnterprise || (session.profile?.enterprise?.id ?? '');

/** An enterprise of the signed-in user; ids come as numbers and as texts. */
export function findEnterprise(id: Enterprise['id']) {
  const { enterprise, enterprises = [] } = session.profile ?? {};
  return [enterprise, ...enterprises].find(one => one && String(one.id) === String(id));
}
export const getCurrentTenant = () => findEnterprise(getCurrentEnterprise());

/** Ends the keys of what is remembered for one binding. */
export const getLocalStorageKeySuffix = () =>
  session.bindEnterpriseInfo?.code ? `_${session.bindEnterpriseInfo.code}` : '';

/** The passport that people sign in at. */
export const getBoundUrl = () => session.bindEnterpriseInfo?.u || desktop.facts.settings.passportUrl;

/** Takes over what the back end holds where that is newer, and answers whether it was. */
export async function takeHeldToken() {
  const {
    profile,
    access_token,
    refresh_token = '',
    creationDate = 0,
    expiresIn = 0,
  } = (await desktop.call('oauth')) ?? {};
  const isNewer = access_token !== session.access_token && creationDate >= (session.token?.creationDate ?? 0);
  if (!profile || !access_token || !isNewer) return false;
  setSession({ profile, token: { access_token, refresh_token, creationDate, expiresIn } });
  return true;
}

/**
 * The access token for a request; null once the session has ended and the token with it. A window that has not signed
 * in itself takes over what the back end holds.
 */
export async function getToken() {
  if (!session.token && session.end) return null;
  if (!session.token && !(await takeHeldToken())) throw new Error('无法获取用户信息，请重新登录');
  return session.access_token;
}

export const setMachineId = (id?: string) => setSession({ udid: id ?? '' });
export const getMachineId = () => session.udid;

/** "en" or "zh-hans", as the servers name the languages. */
export const getAppLanguage = () => (storedLocale() === 'en-US' ? 'en' : 'zh-hans');
