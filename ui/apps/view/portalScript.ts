import { getLocalStorageKeySuffix, getMyProfile, getWebViewScript } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';

/** A web page in a tab of the main window, and the address of a script for it. */
export interface Portal {
  uri: string;
  script?: string;
}

const places = { username: 'PLACEHOLDER_USERNAME', password: 'PLACEHOLDER_PASSWORD' };

/** The stored name and password. Undefined if they belong to somebody other than the signed-in user. */
function rememberedLogin() {
  const username = localStorage.getItem(`username${getLocalStorageKeySuffix()}`);
  const { code, phone, mail } = getMyProfile();
  if (!username || ![code, phone, mail].includes(username)) return undefined;
  const password = LocalStoreManager.getRememberedPassword(username);
  return password ? { username, password } : undefined;
}

/** Escapes a text for use between any quotes in a script. */
const quoted = (text: string) =>
  text.replace(/['"`\\$<>\r\n\u2028\u2029]/g, sign => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`);

/**
 * The script for the portal's page. If it signs in, the stored name and password are filled in; without them it isn't
 * run.
 */
export async function portalScript({ uri, script: address }: Portal) {
  let script = address && (await getWebViewScript(address));
  if (!script) return undefined;
  if (script.includes(places.username) && script.includes(places.password)) {
    const login = rememberedLogin();
    if (!login) return undefined;
    script = script
      .replace(places.username, () => quoted(login.username))
      .replace(places.password, () => quoted(login.password));
  }
  // Checked in the page, because another site's page may be there by now.
  return `if (location.href !== ${JSON.stringify(new URL(uri).href)}) throw new Error('the portal has gone');\n${script}`;
}
