import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { ExceptionReporter } from './exceptionReporter';
import { UsageStatistics } from './usageStatistics';

let platform: Platform;
beforeAll(async () => void (platform = await startPlatformForPage()));
afterAll(() => platform.close());

const bodies = async (endpoint: string) =>
  (await platform.control.calls(endpoint)).map(({ body }) => body as Record<string, unknown>);

test('a report names the place and the findings, and keeps secrets here', async () => {
  const failure = Object.assign(new Error('lost'), { config: { headers: { authorization: 'Bearer abc' } } });
  const reply = { status: 400, access_token: 'abc', res: { code: '1', refresh_token: 'abc' }, list: ['abc'] };
  const reports: [info: unknown, text: string | object][] = [
    ['PUT https://a.example/p?new=abc&old=abc failed', 'PUT https://a.example/p failed'],
    [failure, 'Error: lost'],
    [reply, { status: 400, res: { code: '1' } }],
    [
      { tag: 'x', error: 'Bearer abc', password: 'abc' },
      { tag: 'x', error: 'Bearer ***' },
    ],
    [{ domainName: 'files.corp.example' }, { domainName: 'files.corp.example' }],
  ];
  for (const [errorInfo] of reports)
    ExceptionReporter.sendException({ errorUrl: 'GET http://a/b?token=abc', errorInfo });
  ExceptionReporter.sendException({ errorUrl: 'nothing to tell', errorInfo: undefined });
  // The page has logged this one, too.
  const logged = { error: `loading ${failure.stack}` };
  ExceptionReporter.sendException({ errorUrl: 'window-console-error', errorInfo: logged });
  await expect.poll(() => bodies('POST /tessalyexception')).toHaveLength(reports.length);

  const sent = await bodies('POST /tessalyexception');
  expect(JSON.stringify(sent)).not.toContain('abc');
  expect(sent[0]).toMatchObject({ enterpriseCode: '', appVersion: '3.5.0(x64)', deviceOS: 'linux' });
  const infos = sent.map(({ errorData }) => (errorData as { errorInfo: string }[])[0].errorInfo);
  expect(infos).toEqual(reports.map(([, text]) => (typeof text === 'string' ? text : JSON.stringify(text))));
});

test('page views wait for a user and for a server that takes them', async () => {
  const event = (functionID: string) => ({ functionID, functionType: 'x' });
  const uploaded = async () =>
    (await bodies('POST /clientpv')).map(({ userContent }) =>
      (userContent as { functionID: string }[]).map(({ functionID }) => functionID),
    );
  UsageStatistics.sendPv([event('a'), event('b'), { ...event('c'), collectTime: 5 }]);
  await UsageStatistics.sendLocalPv();
  expect(await uploaded()).toEqual([]);

  localStorage.setItem('userid', '7');
  localStorage.setItem('currentEnterprise', '12');
  await platform.control.misbehave('POST /clientpv', { status: 500, times: 1 });
  await UsageStatistics.sendLocalPv();
  await platform.control.misbehave('POST /clientpv', { delayMs: 50, times: 1 });
  const upload = UsageStatistics.sendLocalPv();
  await expect.poll(uploaded).toHaveLength(2);
  UsageStatistics.sendPv(event('d'));
  await upload;
  await UsageStatistics.sendLocalPv();
  await UsageStatistics.sendLocalPv();
  expect(await uploaded()).toEqual([['a', 'b', 'c'], ['a', 'b', 'c'], ['d'], []]);
  const [first] = await bodies('POST /clientpv');
  expect(first).toMatchObject({ userID: '7', enterpriseID: '12', clientType: 'linux' });
  expect(first.userContent).toContainEqual({ ...event('c'), collectTime: 5 });
});

test('feedback goes out as a form, and a refusal reaches who wrote it', async () => {
  localStorage.setItem('usernamezh', '李');
  let sent: { headers: Record<string, string>; body: string; url: string } | undefined;
  memoryPage.answer('httpRequest', request => {
    sent = request as typeof sent;
    return { status: 204, headers: {}, body: '' };
  });
  await UsageStatistics.sendFeedback('好\r\n"x"', 'li@a.example');
  const form = await new Response(sent?.body, { headers: sent?.headers }).formData();
  expect(Object.fromEntries(form)).toMatchObject({ Content: '好\r\n"x"', Contact: 'li@a.example', UserName: '李' });
  memoryPage.answer('httpRequest', () => ({ status: 413, headers: {}, body: '' }));
  await expect(UsageStatistics.sendFeedback('', '')).rejects.toThrow('413');
});
