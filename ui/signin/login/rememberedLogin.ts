import { logger } from '../../services/logger';
import { getLocalSotrageKeySuffix } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';

/** What the account form holds. */
export interface AccountLogin {
  username: string;
  password: string;
  isRememberPwd: boolean;
  hasAgree: boolean;
}

/** Each binding remembers for itself. */
const keyOf = (name: string) => name + getLocalSotrageKeySuffix();

/** What was remembered with a name, nothing unless its user wanted that. */
export function getLocalLoginInfoWithUserName(username: string): AccountLogin {
  const isRememberPwd = Boolean(username) && localStorage.getItem(keyOf(`isRememberPwd_${username}`)) === 'true';
  return {
    username,
    isRememberPwd,
    password: (isRememberPwd && LocalStoreManager.getRememberedPassword(username)) || '',
    hasAgree: isRememberPwd && localStorage.getItem(keyOf(`hasagree_${username}`)) !== null,
  };
}

/** The account of the last login with a password. */
export const getLocalLoginInfo = () => getLocalLoginInfoWithUserName(localStorage.getItem(keyOf('username')) ?? '');

export function saveLoginInfo({ username, password, isRememberPwd }: AccountLogin) {
  try {
    localStorage.setItem(keyOf('username'), username);
    localStorage.setItem(keyOf(`isRememberPwd_${username}`), String(isRememberPwd));
    if (isRememberPwd) LocalStoreManager.saveRememberedPassword(username, password);
    else LocalStoreManager.removeRememberedPassword(username);
  } catch (error) {
    logger.warn('the login is not remembered', error); // and goes on
  }
}

export const saveConsent = (name: string) => localStorage.setItem(keyOf(`hasagree_${name}`), 'true');
