import { JSEncrypt } from 'jsencrypt';
import { logger } from '../logger';

/** Base64 of the text under a PEM key (PKCS#1 padding); nothing where the key is unusable or too short for the text. */
export function encryptRSA(text: string, publicKeyPem: string) {
  const key = new JSEncrypt();
  key.setPublicKey(publicKeyPem);
  const encrypted = key.encrypt(text);
  if (!encrypted) logger.warn('======= jiamizhuanhuanshibai ======');
  return encrypted || undefined;
}
