/*
 * Takes a login through its steps: request a token, load the profile, settle on an enterprise,
 * check the device, hand over to the main frame. A step answers true only after a successful
 * hand-over; false means that the user has been told of a failure or has something left to do.
 * Where the user is needed, a page is opened on a small stack, and the sign-in goes on from there
 * through the functions returned below. Logging in and entering an enterprise run inside the
 * shared attempt, which stays busy only after true.
 */
import { useState } from 'react';
import type { Enterprise } from '../../shared/records';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';
import {
  AuthorizationManager,
  type DeviceRegisterInfo,
  EnterpriseError,
  getMyProfile,
  getProfile,
  type LoginType,
  requestToken,
  setSession,
} from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { useText } from '../texts';
import { findRegistration, isDeviceListDue } from './device/registrationData';
import { enterEnterprise, handOver, UNREGISTERED, USABLE } from './entering';
import { checkShowMultiEnterprise } from './enterprise/enterpriseRule';
import { deviceRefusalText, isOwnFault, requestFailureKey, tokenFailureText } from './failures';
import { saveConsent } from './login/rememberedLogin';
import { type Attempt, useAttempt } from './useAttempt';

/**
 * The device pages carry the registration data that was found; the presence of info tells them
 * from the others.
 */
type LoginPage = { tag: 'login' | 'enterprises' } | { tag: 'device' | 'deviceList'; info: DeviceRegisterInfo };

/** The whole sign-in, from the empty form to the hand-over to the main frame, and the page that it has reached. */
export function useSignIn() {
  const text = useText();
  /** The last one is shown; the back button leads to the one before. */
  const [pages, setPages] = useState<LoginPage[]>([{ tag: 'login' }]);
  const attempt = useAttempt();
  /** The text of the device dialog, which is closed without one. */
  const [deviceMessage, setDeviceMessage] = useState<string>();
  // An empty stack would count as the login page.
  const page = pages.at(-1) ?? { tag: 'login' };
  const alertError = (message: string) => alertManager.alert(message, 'error');

  // A missing profile or list counts as 0, and with a single enterprise there is nothing else to
  // choose.
  const hasOthers = () => (AuthorizationManager.profile?.enterprises?.length ?? 0) > 1;
  /** The back button leads from both device pages to the user's other enterprises, where there are some. */
  const open = (next: LoginPage) => {
    // The stack is built anew each time. With three enterprises a device page gives login,
    // enterprises, device; with one it gives login, device.
    const isChoiceDue = 'info' in next && hasOthers();
    setPages([{ tag: 'login' }, ...(isChoiceDue ? [{ tag: 'enterprises' } as const] : []), next]);
  };
  const back = () => setPages(pages => pages.slice(0, -1));

  // Answers false whatever is found, since at best a page has been opened on which the user has to
  // go on.
  async function openRegistration() {
    const info = await findRegistration(text);
    if (info) open({ tag: isDeviceListDue(info) ? 'deviceList' : 'device', info });
    else LocalStoreManager.clearUserLastSelectedEnterpriseId(); // the next sign-in asks for the enterprise again
    return false;
  }

  async function finish() {
    try {
      await handOver();
      return true;
    } catch (error) {
      // An invalid route has a text of its own; other errors are shown with the message they
      // carry.
      const isInvalidRoute = error instanceof EnterpriseError && error.code === 'invalidRoute';
      alertError(isInvalidRoute ? text('invalidRouteError') : (error as Error).message);
      return false;
    }
  }

  function refuseDevice(state: number, enterprise: Enterprise) {
    const message = deviceRefusalText(text, state, enterprise.name);
    // On the login page, a user with other enterprises gets a dialog that points to them. On the
    // list of enterprises they are already in view, so an alert will do.
    if (hasOthers() && page.tag !== 'enterprises') setDeviceMessage(`${message},${text('loginToAnotherEnterprise')}`);
    else alertError(message);
    return false;
  }

  async function enter(enterprise: Enterprise) {
    try {
      const state = await enterEnterprise(getMyProfile(), enterprise);
      // A failed hand-over is reported inside finish and doesn't reach the catch below, so it
      // leaves the last selected enterprise in place.
      if (state === USABLE) return finish();
      return state === UNREGISTERED ? openRegistration() : refuseDevice(state, enterprise);
    } catch (error) {
      logger.error('_deviceManagementRequest error:', error);
      LocalStoreManager.clearUserLastSelectedEnterpriseId(); // the next sign-in asks for the enterprise again
      // The request threw, so there is no state to pass on and -1 takes its place.
      if (page.tag !== 'enterprises') return refuseDevice(-1, enterprise);
      alertError(text(requestFailureKey(error)));
      return false;
    }
  }

  async function logIn(name: string, secret: string, type: LoginType) {
    const token = await requestToken(name, secret, type);
    if ('errorCode' in token) {
      const message = tokenFailureText(text, token, type);
      // A QR login has no field to mark, so its failures are always alerts. Of the others, a
      // password login marks 'password' and the SMS login marks 'code'.
      if (type !== 'qrcode' && isOwnFault(token)) attempt.mark(type === 'password' ? 'password' : 'code', message);
      else alertError(message);
      return false;
    }
    // Stored only now that a token was granted. For a QR login the name is the scanned code and
    // not a user, so nothing is stored.
    if (type !== 'qrcode') saveConsent(name);
    // The handler returns nothing, so after a failure the profile is undefined and the login stops
    // below, with the alert already shown.
    const profile = await getProfile().catch(error => {
      logger.error('getProfile', error);
      alertError(text(requestFailureKey(error)));
    });
    if (!profile) return false;
    // The steps below take the profile from the session and not from this variable, so it has to
    // be set before them.
    setSession({ profile });
    const { isShowMultiEnterprise, defaultEnterprise } = checkShowMultiEnterprise(profile);
    // A default enterprise is entered without asking. Failing that, the list is opened if there is
    // a choice to make, and otherwise the user is told that there is no valid enterprise.
    if (defaultEnterprise) return enter(defaultEnterprise);
    if (isShowMultiEnterprise) open({ tag: 'enterprises' });
    else alertError(text('invalidEnterprise'));
    return false;
  }

  return {
    page,
    back,
    ...attempt,
    // While another request is running, this answers false and sends nothing.
    logIn: (name: string, secret: string, type: LoginType) => attempt.run(() => logIn(name, secret, type)),
    enter: (enterprise: Enterprise) => attempt.run(() => enter(enterprise)),
    openRegistration,
    finish,
    deviceMessage,
    closeDeviceDialog: () => setDeviceMessage(undefined),
    // Closes the dialog and puts the list straight above the login page, so the back button leads
    // there.
    chooseEnterprise() {
      setDeviceMessage(undefined);
      open({ tag: 'enterprises' });
    },
  };
}
export type SignIn = ReturnType<typeof useSignIn>;
/** What the device pages need from the sign-in that has led to them. */
export type DeviceAttempt = Attempt & Pick<SignIn, 'back' | 'openRegistration' | 'finish'>;
