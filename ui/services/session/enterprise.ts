import { desktop } from '../../../desktop/page';
import type { Enterprise, SignInPayload, UserProfile } from '../../../shared/records';
import { arrive, depart, handOver, isHere } from '../here';
import { Toast } from '../toast';
import { UsageStatistics } from '../usageStatistics';
import { fillDownloadFolders, getMyLocalConfig, setMyLocalConfig, setMyLocalTenantConfig } from './configs';
import { getMyProfile } from './identity';
import { getRoute, getUpgradePassport20BaseUrl } from './route';
import { session, setSession } from './state';

/** A refusal; its code says which. */
export class EnterpriseError extends Error {
  override name = 'EnterpriseError';
  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

/** Names this installation to the chat server, the same at every sign-in. */
function getDeviceId(user: string | number) {
  const parts = [10_000 + Math.floor(Math.random() * 90_000), user, Date.now()];
  const did = localStorage.getItem('did') || parts.map(part => part.toString(36)).join('-');
  localStorage.setItem('did', did);
  return did;
}

function enter(enterprise: Enterprise) {
  setSession({ currentEnterprise: enterprise.id });
  localStorage.setItem('currentEnterprise', String(enterprise.id));
  localStorage.setItem('currentEnterpriseName', enterprise.name);
  const passport = getUpgradePassport20BaseUrl(enterprise);
  if (passport) setMyLocalTenantConfig('passport20BaseUrl', passport);
}

function signInPayload(): SignInPayload {
  const userProfile = getMyProfile();
  const { token, currentEnterprise } = session;
  return {
    userProfile,
    access_token: token?.access_token ?? '',
    refresh_token: token?.refresh_token ?? '',
    tokenCreationDate: token?.creationDate ?? 0,
    tokenExpiresIn: token?.expiresIn ?? 0,
    did: getDeviceId(userProfile.id),
    currentEnterprise,
    route: getRoute(),
  };
}

/** The user has chosen where to go in; the profile's own enterprise when none is given. */
export function setSignedInData(profile: UserProfile, enterprise = profile.enterprise) {
  if (!enterprise) throw new EnterpriseError('no enterprise', 'invalidEnterprise');
  setSession({ profile });
  localStorage.setItem('userid', String(profile.id));
  localStorage.setItem('usernamezh', `${profile.first_name ?? ''}${profile.last_name ?? ''}`);
  enter(enterprise);
}

/** Hands the session to the back end, which makes this window a signed-in one. Fails where it refuses. */
export async function signedIn() {
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'login' });
  const refusal = await desktop.call('signedIn', signInPayload());
  if (refusal) throw new EnterpriseError(refusal.error, refusal.error);
  const answer = await desktop.call('savePath');
  if (answer) fillDownloadFolders(answer.defaultSavePath);
}

/** A window that is kept for reuse goes where the main window has gone meanwhile. */
export function followEnterprise() {
  const id = localStorage.getItem('currentEnterprise') ?? '';
  if (isHere(id)) return;
  setSession({ currentEnterprise: id });
  arrive();
}

/** Takes the signed-in user to another of their enterprises; done when the back end is there too. */
export async function changeCurrentEnterprise(enterprise: Enterprise) {
  const { tilo, chat } = getRoute(enterprise.id);
  if (!tilo || !chat) throw new EnterpriseError(`error when switch to enterprise ${enterprise.id}`, 'invalidRoute');
  const isAllSent = await handOver();
  depart();
  try {
    enter(enterprise);
    const config = getMyLocalConfig();
    if ((getMyProfile().enterprises?.length ?? 0) > 1 && String(config?.isRememberTenant) === 'true')
      setMyLocalConfig({ ...config, defaultEnterprise: enterprise.id });
    UsageStatistics.sendPv({ functionID: 'desklogin', functionType: 'desklogin' });
    const answer = await desktop.call('changeEnterprise', signInPayload());
    if (answer) fillDownloadFolders(answer.defaultSavePath);
  } finally {
    arrive();
    if (!isAllSent) Toast.showTextWithKey('sendFailedTryLater');
  }
}
