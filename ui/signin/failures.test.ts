/*
 * Checks `tokenFailureText` with pairs of a failure and the words expected for it, using the real
 * English messages and no stub. The rows need `navigator.onLine` to be true, for otherwise the
 * first rule of the table would answer for each of them.
 */
import { expect, test } from 'vitest';
import type { LoginType, TokenRequestError } from '../services/session';
import { format, localeMessageTables, type TextLookup } from '../texts';
import { tokenFailureText } from './failures';

const text: TextLookup = (key, values) => format(localeMessageTables['en-US'][key], values);

// 61 and 60 lie on either side of the limit: 61 / 60 is rounded up to 2 minutes, while 60 stays in
// seconds. A `limitRemaining` of '0' still gets the message with the number, since a non-empty
// string is truthy.
test.each<[LoginType, TokenRequestError, string]>([
  ['password', { errorCode: 'abnormalNetworkOrServiceAccess' }, 'Abnormal network or service access'],
  ['qrcode', { errorCode: 'networkTimeout' }, 'Network request timeout'],
  ['password', { errorCode: 'parameterException' }, 'Login parameter exception'],
  ['password', { errorCode: 'wrongAccountExceed', retryTimeLimit: '61' }, 'try again after 2 minutes'],
  ['password', { errorCode: 'wrongAccountExceed', retryTimeLimit: '60' }, 'try again after 60 seconds'],
  ['verifyCode', { errorCode: 'wrongAccountExceed' }, 'The account has been locked'],
  ['password', { errorCode: 'loginPasswordExpired' }, 'Login password expired'],
  ['password', { errorCode: 'wrongAccount', limitRemaining: '0' }, 're-enter and have 0 chances left'],
  ['password', { errorCode: 'wrongAccount' }, 'Incorrect account or password'],
  ['verifyCode', { errorCode: 'wrongAccount', limitRemaining: '3' }, 'Verification code error, re-enter and have 3'],
  ['verifyCode', { errorCode: 'wrongAccount' }, 'Code error, please re-enter'],
  ['qrcode', { errorCode: 'wrongAccount', limitRemaining: '3' }, 'QR code login failed'],
  ['verifyCode', { errorCode: 'loginPasswordExpired' }, 'Login failed, please try again later'],
])('a login by %s with %j says "%s"', (type, failure, words) => {
  // A part of the message is enough, so the rows can leave out the words around it.
  expect(tokenFailureText(text, failure, type)).toContain(words);
});
