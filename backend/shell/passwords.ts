import { constants, publicEncrypt } from 'node:crypto';
import { log } from '../log';

/** Base64 of the text under an RSA key; nothing where the key is unusable or too short for the text. */
export function encryptRSA({ text, key }: { text: string; key: string }) {
  try {
    return publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString('base64');
  } catch (error) {
    log.warn('A password goes as it was typed:', (error as Error).message);
    return undefined;
  }
}
