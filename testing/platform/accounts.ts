import { constants, createHash, generateKeyPairSync, privateDecrypt, randomBytes, randomInt } from 'node:crypto';
import { Refusal } from './endpoints';
import { findPerson, type Person, type World } from './world';

export interface Token {
  person: Person;
  access: string;
  refresh: string;
  expiresAt: number;
  isSignedOut: boolean;
}

export interface Account {
  password: string;
  earlierPasswords: string[];
  isPasswordExpired: boolean;
  mayUseSms: boolean;
  wrongTries: number;
  lockedUntil: number;
}

export type QrState = 'CREATED' | 'SCANNED' | 'AUTHORIZED' | 'EXPIRED';
export interface QrCode {
  code: string;
  otp: string;
  state: QrState;
  person?: Person;
}

const TRIES = 5;
const LOCK_MS = 120_000;
const SMS_MS = 180_000;
const WEAK = ['password1', 'abcd1234', 'qwerty123', 'admin123', '1234abcd'];

/** The accounts of all passports: passwords, one-time codes and tokens. */
export function makeAccounts(world: World, people: Person[]) {
  const keys = generateKeyPairSync('rsa', { modulusLength: 512 });
  const accounts = new Map<Person, Account>(
    people.map((person, index) => [
      person,
      {
        password: `Reeds${index + 1}-${createHash('md5').update(person.id).digest('hex').slice(0, 6)}`,
        earlierPasswords: [],
        isPasswordExpired: false,
        mayUseSms: true,
        wrongTries: 0,
        lockedUntil: 0,
      },
    ]),
  );
  const smsCodes = new Map<string, { code: string; until: number }>();
  const qrCodes = new Map<string, QrCode>();
  const codes = new Map<string, string>();
  const tokens = new Map<string, Token>();
  const refreshTokens = new Map<string, Token>();
  const settings = { tokenLifeMs: 7_200_000 };

  /** Node doesn't remove this padding, so it is done here: 0, 2, bytes without a 0, a 0, the text. */
  function decrypt(text: string) {
    try {
      const bytes = privateDecrypt(
        { key: keys.privateKey, padding: constants.RSA_NO_PADDING },
        Buffer.from(text, 'base64'),
      );
      const start = bytes.indexOf(0, 2);
      const [, password] = /^(.*):\d{13}$/s.exec(bytes.subarray(start + 1).toString()) ?? [];
      if (bytes[0] === 0 && bytes[1] === 2 && start >= 10 && password !== undefined) return password;
    } catch {
      // The text isn't one block that was encrypted with this key.
    }
    throw new Refusal(400, "the password isn't encrypted for this passport", { error: 'invalid_request' });
  }

  function issue(person: Person) {
    const token: Token = {
      person,
      access: randomBytes(24).toString('base64url'),
      refresh: randomBytes(24).toString('base64url'),
      expiresAt: Date.now() + settings.tokenLifeMs,
      isSignedOut: false,
    };
    tokens.set(token.access, token);
    refreshTokens.set(token.refresh, token);
    return { access_token: token.access, refresh_token: token.refresh, expires_in: settings.tokenLifeMs };
  }

  const codeFor = (phone: string) => {
    const sent = smsCodes.get(phone);
    return sent && sent.until > Date.now() ? sent.code : undefined;
  };

  return {
    settings,
    /** The client program's id and secret, as HTTP Basic carries them. */
    credential: Buffer.from(`${randomBytes(16).toString('hex')}:${randomBytes(15).toString('hex')}x`).toString(
      'base64',
    ),
    publicKey: keys.publicKey.export({ type: 'spki', format: 'pem' }) as string,
    decrypt,
    list: accounts,

    find(login: string) {
      const person = findPerson(world, login);
      const account = person && accounts.get(person);
      return account && { person, account };
    },

    /** A code by which a hosted page learns who has opened it. */
    issueCode({ name }: Person) {
      const code = randomBytes(16).toString('hex');
      codes.set(code, name);
      return code;
    },
    nameBehind: (code: string) => codes.get(code),

    tokenOf: (access: string) => tokens.get(access),

    /** Signs in with a password, with the code from an SMS, or with the one-time password of a scanned QR code. */
    signIn(login: string, secret: string, isEncrypted: boolean) {
      const qr = qrCodes.get(login.replace(/@.*/, ''));
      if (qr?.state === 'AUTHORIZED' && qr.person && qr.otp === secret) {
        qrCodes.delete(qr.code);
        return issue(qr.person);
      }
      const found = this.find(login);
      if (!found) throw new Refusal(400, 'wrong account or password', { error: 'invalid_grant', code: '1002' });
      const { person, account } = found;
      const secondsLocked = Math.ceil((account.lockedUntil - Date.now()) / 1000);
      if (secondsLocked > 0)
        throw new Refusal(
          423,
          'the account is locked',
          { code: '1009' },
          { 'x-rate-limit-remaining': '0', 'x-rate-limit-retry-after-seconds': String(secondsLocked) },
        );
      const isSmsCode = secret === codeFor(person.phone);
      if (!isSmsCode) {
        const password = secret.startsWith('E0:') ? decrypt(secret.slice(3)) : secret;
        const fitsKey = Buffer.byteLength(secret) + 14 <= 53;
        if (password !== account.password) {
          account.wrongTries++;
          const remaining = TRIES - account.wrongTries;
          if (remaining <= 0) Object.assign(account, { wrongTries: 0, lockedUntil: Date.now() + LOCK_MS });
          throw new Refusal(
            400,
            'wrong account or password',
            remaining > 0 ? { error: 'invalid_grant', code: '1002' } : { code: '1009' },
            {
              'x-rate-limit-remaining': String(remaining),
              ...(remaining <= 0 && { 'x-rate-limit-retry-after-seconds': String(LOCK_MS / 1000) }),
            },
          );
        }
        if (isEncrypted && !secret.startsWith('E0:') && fitsKey)
          throw new Refusal(400, 'this passport takes no password in plain text', { error: 'invalid_request' });
        if (account.isPasswordExpired)
          throw new Refusal(400, 'the password has expired', {}, { 'x-failure-error': 'PASSWORD_EXPIRED' });
      }
      account.wrongTries = 0;
      return issue(person);
    },

    /** Each refresh token can be used once. */
    refresh(refreshToken: string) {
      const token = refreshTokens.get(refreshToken);
      if (!token) throw new Refusal(400, 'unknown refresh token', { error: 'invalid_grant' });
      refreshTokens.delete(refreshToken);
      return issue(token.person);
    },

    /** Ends every session of a person. */
    signOut(person: Person) {
      for (const token of tokens.values()) {
        if (token.person !== person) continue;
        token.isSignedOut = true;
        refreshTokens.delete(token.refresh);
      }
    },

    /** Refuses all access tokens given so far. They can still be refreshed. */
    expireTokens() {
      for (const token of tokens.values()) token.expiresAt = 0;
    },

    sendSms(phone: string) {
      const found = this.find(phone);
      if (!found) throw new Refusal(400, 'no account with this number', { code: '1002' });
      if (!found.account.mayUseSms) throw new Refusal(400, 'no SMS codes for this account', { code: '10901' });
      this.sendCode(found.person);
    },
    sendCode({ phone }: Person) {
      smsCodes.set(phone, { code: String(randomInt(100_000, 1_000_000)), until: Date.now() + SMS_MS });
    },
    codeFor,

    /** Replaces the password. `proof` is the old one or, if it was forgotten, the code from an SMS. */
    changePassword(person: Person | undefined, proof: { old?: string; passcode?: string }, password: string) {
      const refuse = (code: number, reason: string) => {
        throw new Refusal(400, reason, { code });
      };
      const owner = person ?? people.find(({ phone }) => proof.passcode && codeFor(phone) === proof.passcode);
      const account = owner && accounts.get(owner);
      if (!owner || !account) return refuse(proof.passcode ? 21007 : 21002, 'no account for this change');
      if (proof.old !== undefined && proof.old !== account.password) refuse(21006, 'the old password is wrong');
      if (proof.passcode !== undefined && proof.passcode !== codeFor(owner.phone)) refuse(21007, 'the code is wrong');
      if (!/^[\x21-\x7e]{8,32}$/.test(password)) refuse(21005, 'the new password has 8 to 32 visible ASCII characters');
      if (WEAK.includes(password.toLowerCase())) refuse(21011, 'the new password is a well-known one');
      if (!/[a-z]/i.test(password) || !/\d/.test(password)) refuse(21012, 'the new password needs letters and digits');
      if ([account.password, ...account.earlierPasswords].includes(password)) refuse(21010, 'used before');
      account.earlierPasswords.push(account.password);
      Object.assign(account, { password, isPasswordExpired: false, wrongTries: 0, lockedUntil: 0 });
    },

    makeQrCode() {
      const code = randomBytes(12).toString('hex');
      const qr: QrCode = { code, otp: randomBytes(12).toString('hex'), state: 'CREATED' };
      qrCodes.set(code, qr);
      setTimeout(() => qr.state !== 'AUTHORIZED' && (qr.state = 'EXPIRED'), 120_000).unref();
      return qr;
    },
    qrCode(code: string) {
      const qr = qrCodes.get(code);
      if (!qr) throw new Refusal(404, 'unknown QR code');
      return qr;
    },
    newestQrCode: () => [...qrCodes.values()].at(-1),
  };
}
export type Accounts = ReturnType<typeof makeAccounts>;
