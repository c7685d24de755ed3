import { logger } from '../../services/logger';
import { getLocalStorageKeySuffix } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';

/** The values of the account form. */
export interface AccountLogin {
  username: string;
  password: string;
  isPasswordRemembered: boolean;
  hasAgree: boolean;
}

/** Each organisation that this installation was bound to has remembered logins of its own. */
const keyOf = (name: string) => name + getLocalStorageKeySuffix();

/** The remembered values for a user name; empty if its user didn't want them remembered. */
export function getLocalLoginInfoWithUserName(username: string): AccountLogin {
  const isPasswordRemembered = Boolean(username) && localStorage.getItem(keyOf(`isRememberPwd_${username}`)) === 'true';
  return {
    username,
    isPasswordRemembered,
    password: (isPasswordRemembered && LocalStoreManager.getRememberedPassword(username)) || '',
    hasAgree: isPasswordRemembered && localStorage.getItem(keyOf(`hasagree_${username}`)) !== null,
  };
}

/** The account of the last login with a password. */
export const getLocalLoginInfo = () => getLocalLoginInfoWithUserName(localStorage.getItem(keyOf('username')) ?? '');

export function saveLoginInfo({ username, password, isPasswordRemembered }: AccountLogin) {
  try {
    localStorage.setItem(keyOf('username'), username);
    localStorage.setItem(keyOf(`isRememberPwd_${username}`), String(isPasswordRemembered));
    if (isPasswordRemembered) LocalStoreManager.saveRememberedPassword(username, password);
    else LocalStoreManager.removeRememberedPassword(username);
  } catch (error) {
    logger.warn('the login is not remembered', error); // the sign-in continues all the same
  }
}

export const saveConsent = (name: string) => localStorage.setItem(keyOf(`hasagree_${name}`), 'true');
