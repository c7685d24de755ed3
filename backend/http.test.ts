import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { HttpReply, HttpRequest } from '../shared/records';
import { serverTime } from '../shared/serverClock';
import { openHttp, readJson, requestHttp } from './http';
import { endIdleConnections } from './wayOut';

const replies: Record<string, (request: IncomingMessage, response: ServerResponse) => unknown> = {
  '/echo': async (request, response) => {
    response.statusCode = 418;
    response.setHeader('X-Failure-Error', 'teapot');
    response.end(JSON.stringify([request.method, await text(request), request.headers.referer, request.headers.a]));
  },
  '/rights': ({ headers }, response) => response.end(JSON.stringify([headers.authorization, headers.range])),
  '/moved': (_, response) =>
    response.writeHead(302, { location: `${origin.replace('127.0.0.1', 'localhost')}/rights` }).end(),
  '/round': (_, response) => response.writeHead(302, { location: '/round' }).end(),
  '/login': (_, response) => response.writeHead(302, { location: 'http://sign-in.invalid/' }).end(),
  '/notice': (_, response) => response.writeHead(403).end('<html>Accept our terms</html>'),
  '/page': (_, response) => response.setHeader('date', 'Fri, 01 Jan 2100 00:00:00 GMT').end('\n<!doctype html>'),
  '/marked': (_, response) => response.end('\ufeff{"access_token":"t"}'),
  '/silent': () => {},
  '/slow': (_, response) => response.write('part'),
  '/cut': (_, response) => {
    response.writeHead(200, { 'Content-Length': 100 }).write('part');
    setTimeout(() => response.destroy(), 20);
  },
};
const server = createServer((request, response) => void replies[request.url ?? ''](request, response));
let origin = '';
beforeAll(async () => {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

test.each(['GET', 'POST', 'PUT', 'DELETE'] as const)('%s carries a body, and any status is a reply', async method => {
  const body = '{"名":1}';
  const reply = await requestHttp({ method, url: `${origin}/echo`, headers: { a: 'b' }, body, timeoutMs: 5000 });
  expect(reply).toMatchObject({ status: 418, headers: { 'x-failure-error': 'teapot' } });
  expect(JSON.parse((reply as HttpReply & { body: string }).body)).toEqual([method, body, null, 'b']);
});

test('JSON may begin with a byte order mark', async () => {
  expect(readJson(await requestHttp({ method: 'GET', url: `${origin}/marked` }))).toEqual({ access_token: 't' });
});

test('a question outlives the kept connections that its server has just closed, and a change is made once', async () => {
  const asked: string[] = [];
  const fussy = createServer(({ method = '', socket }, response) => {
    const isFirst = !seen.has(socket);
    seen.add(socket);
    asked.push(method);
    if (isFirst) setTimeout(() => response.end('here'), 50);
    else socket.resetAndDestroy();
  });
  const seen = new Set<unknown>();
  await new Promise<void>(resolve => fussy.listen(0, '127.0.0.1', resolve));
  const url = `http://127.0.0.1:${(fussy.address() as AddressInfo).port}`;
  const ask = (method: 'GET' | 'POST') => requestHttp({ method, url });
  await Promise.all([ask('GET'), ask('GET'), ask('GET')]);
  expect(await ask('GET')).toMatchObject({ status: 200, body: 'here' });
  asked.length = 0;
  expect(await ask('POST')).toMatchObject({ failure: 'interrupted' });
  expect(asked).toEqual(['POST']);
  await ask('GET');
  endIdleConnections();
  expect(await ask('POST')).toMatchObject({ status: 200 });
  fussy.close();
});

test('what may take as long as it takes isn’t given up while its server works', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const came = once(server, 'request');
  const reply = requestHttp({ method: 'POST', url: `${origin}/silent`, timeoutMs: null });
  const [, response] = await came;
  vi.advanceTimersByTime(3600_000);
  vi.useRealTimers();
  response.end('done');
  expect(await reply).toMatchObject({ status: 200, body: 'done' });
});

test('the network between doesn’t tell the servers’ time', async () => {
  await requestHttp({ method: 'POST', url: `${origin}/page` });
  expect(serverTime()).toBeLessThan(Date.now() + 60_000);
});

test('a file may lie elsewhere, where the user’s rights don’t go', async () => {
  const headers = { authorization: 'Bearer t', range: 'bytes=5-' };
  const asked = async (path: string) => JSON.parse(await text(await openHttp(origin + path, headers)));
  expect(await asked('/rights')).toEqual(['Bearer t', 'bytes=5-']);
  expect(await asked('/moved')).toEqual([null, 'bytes=5-']);
  await expect(openHttp(`${origin}/round`)).rejects.toThrow('redirect for ever');
});

test.each(['/silent', '/slow'])('a file that stands still is given up: %s', async path => {
  const fetched = openHttp(origin + path, {}, 100).then(text);
  await expect(fetched).rejects.toThrow();
});

test.each<[string, Partial<HttpRequest> & { path?: string }, string]>([
  ['no first byte in time', { path: '/silent', firstByteTimeoutMs: 50, timeoutMs: 5000 }, 'timeout'],
  ['a first byte, but no end in time', { path: '/slow', firstByteTimeoutMs: 50, timeoutMs: 150 }, 'timeout'],
  ['a reply cut off', { path: '/cut' }, 'interrupted'],
  ['a way to the sign-in of the network between', { path: '/login' }, 'interrupted'],
  ['a refusal by the network between', { path: '/notice' }, 'interrupted'],
  ['a page of the network between', { path: '/page' }, 'interrupted'],
  ['an unknown host', { url: 'http://nobody.invalid/' }, 'unknownHost'],
  ['a closed port', { url: 'http://127.0.0.1:1/' }, 'refused'],
  ['no address', { url: 'nowhere' }, 'badAddress'],
])('%s has its own cause', async (_, { path, ...request }, failure) => {
  expect(await requestHttp({ method: 'GET', url: `${origin}${path}`, ...request })).toMatchObject({
    status: 0,
    failure,
  });
});
