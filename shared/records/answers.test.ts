import { expect, test } from 'vitest';
import { hasAgreed } from '.';

const token = { access_token: 't' };

test.each([
  [200, undefined],
  [200, 'OK'],
  [201, token],
  [202, null],
  [204, undefined],
  [200, { ...token, result: 'created', error: 'None' }],
  [200, { ...token, errCode: '200', errorCode: '0000', error: '' }],
  [200, { success: true, result: 'Success', errCode: 0, errorCode: null, error: false }],
  [200, { result: { error: 'a field of what was asked for' }, error: {} }],
  [200, [{ error: 'one of many' }]],
  [200, { result: { toString: 'a name that every object has' } }],
])('a server agrees with %i and %j', (status, answer) => {
  expect(hasAgreed(status, answer)).toBe(true);
});

test.each([
  [undefined, undefined],
  [302, undefined],
  [403, token],
  [500, token],
  [200, '\n<html>Wi-Fi</html>'],
  [200, { result: 'FAILURE' }],
  [200, { result: false }],
  [200, { success: false }],
  [200, { success: 'false' }],
  [200, { errCode: 500 }],
  [200, { errCode: '40302' }],
  [200, { errorCode: 'ChannelSilentError' }],
  [200, { error: 'quota exceeded' }],
  [200, { error: { message: 'quota exceeded' } }],
  [200, { errCode: -1, users: [], lastQueryTime: 0 }],
  [200, { error: 'Not Found', path: '/rest/v1/channel/c1' }],
])('a server does not agree with %s and %j', (status, answer) => {
  expect(hasAgreed(status, answer)).toBe(false);
});
