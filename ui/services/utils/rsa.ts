import { logger } from '../logger';

/** Base64 of the text under a PEM key (PKCS#1 padding); nothing where the key is unusable or too short for the text. */
export async function encryptRSA(text: string, publicKeyPem: string) {
  const { JSEncrypt } = await import('jsencrypt'); // large, and rarely needed
  const key = new JSEncrypt();
  key.setPublicKey(publicKeyPem);
  const encrypted = key.encrypt(text);
  if (!encrypted) logger.warn('======= jiamizhuanhuanshibai ======');
  return encrypted || undefined;
}
