import { getLocalSotrageKeySuffix, getMyProfile, getWebViewScript } from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';

/** A tab's web page, and the server that has a script for it. */
export interface Portal {
  uri: string;
  script?: string;
}

const places = { username: 'PLACEHOLDER_USERNAME', password: 'PLACEHOLDER_PASSWORD' };

/** What was remembered of the signed-in user. The last one to type a password here may have been somebody else. */
function rememberedLogin() {
  const username = localStorage.getItem(`username${getLocalSotrageKeySuffix()}`);
  const { code, phone, mail } = getMyProfile();
  if (!username || ![code, phone, mail].includes(username)) return undefined;
  const password = LocalStoreManager.getRememberedPassword(username);
  return password ? { username, password } : undefined;
}

/** As it stands in a script between quotes of any kind. */
const quoted = (text: string) =>
  text.replace(/['"`\\$<>\r\n\u2028\u2029]/g, sign => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`);

/** The script for the portal's page; one that signs in gets the remembered name and password, or isn't run without them. */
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
  // Another site may have taken the page's place meanwhile.
  return `if (location.href !== ${JSON.stringify(new URL(uri).href)}) throw new Error('the portal has gone');\n${script}`;
}
