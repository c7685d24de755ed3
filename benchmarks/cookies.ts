import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium } from 'playwright-core';
import { findChromium } from '../desktop/browser/chromium';
import { once, startTestDesktop } from '../testing/desktop';
import type { Measure } from '../testing/measure';

const [OWN, FOREIGN] = ['app.own.localhost', 'foreign.localhost'];
const HOSTS = [OWN, 'firm.localhost', '[::1]', 'news.app.own.localhost', FOREIGN, 'firm.localhost.', '127.0.0.1'];
/** The hosted page, or the innermost of these frames in it. */
const PLACES = [[], [FOREIGN], [FOREIGN, OWN]];
const COOKIES = [
  'strict=1; SameSite=Strict',
  'lax=1; SameSite=Lax',
  'none=1; SameSite=None; Secure',
  'plain=1',
  'http=1; HttpOnly',
];

/** This host has no cookies for the pages of every site: to such ones the browser alone takes out the others. */
const CLOSED = 'firm.localhost';

/** How a page can have the script at ASK run; PAGE is a document that does nothing else. */
const CONTEXTS = [
  'put(`PAGE`)',
  `put('<iframe src="/page?ASK"></iframe>')`,
  `put('<iframe src="/page?ASK" sandbox="allow-scripts allow-forms"></iframe>')`,
  `put('<iframe src="/page?ASK" sandbox="allow-scripts allow-forms allow-same-origin"></iframe>')`,
  'put(`<iframe srcdoc="PAGE"></iframe>`)',
  'put(`<iframe src="data:text/html,PAGE"></iframe>`)',
  `put('<iframe src="' + blob('PAGE', 'text/html') + '"></iframe>')`,
  `put('<iframe name="blank"></iframe>'); frames.blank.document.write('PAGE')`,
  ...['Worker', 'SharedWorker'].flatMap(kind => [
    `new ${kind}('ASK')`,
    `new ${kind}(blob("importScripts('ASK')"))`,
    `new ${kind}("data:text/javascript,importScripts('ASK')")`,
  ]),
  `new Worker(blob("new Worker('ASK')"))`,
  `navigator.serviceWorker.register('ASK', { scope: '/none' })`,
];
/** How pages ask for the address TO, and workers as far as they can. VIA is a foreign one that leads there. */
const WAYS = [
  `fetch('TO', { credentials: 'include' })`,
  `fetch('TO', { credentials: 'include', headers: { 'x-a': '1' } })`,
  `fetch('TO', { credentials: 'include', mode: 'no-cors', referrerPolicy: 'no-referrer' })`,
  `fetch('TO', { credentials: 'include', mode: 'no-cors', method: 'POST', keepalive: true })`,
  `fetch('VIA', { credentials: 'include', mode: 'no-cors' })`,
  `new WebSocket('TO')`,
  `new EventSource('TO', { withCredentials: true })`,
  `import('TO')`,
  `navigator.sendBeacon('TO')`,
  `new OfflineAudioContext(1, 9, 9000).audioWorklet.addModule('TO', { credentials: 'include' })`,
  ...[
    ...['<img src=TO>', '<img src=VIA>', '<script src=TO></script>', '<video src=TO></video>'],
    '<script src=TO type=module crossorigin=use-credentials></script>',
    ...['<link href=TO rel=stylesheet>', '<link href=TO rel=preload as=image>', '<svg><image href=TO></svg>'],
    ...[
      '<p style="background: url(TO)">x',
      '<style>@font-face { font-family: f; src: url(TO) }</style><p style="font-family: f">x',
    ],
    ...['<object data=TO></object>', '<embed src=TO>', '<iframe src=TO></iframe>', '<iframe src=VIA></iframe>'],
    '<iframe src=TO sandbox=allow-scripts></iframe>',
    '<iframe srcdoc="<meta http-equiv=refresh content=0;url=TO>"></iframe>',
    '<iframe srcdoc="<form action=TO></form><script>document.forms[0].submit()</script>"></iframe>',
    '<iframe srcdoc="<form action=TO method=post></form><script>document.forms[0].submit()</script>"></iframe>',
    '<iframe srcdoc="<a href=TO download></a><script>document.links[0].click()</script>"></iframe>',
  ].map(html => `put('${html}')`),
  `importScripts('TO')`,
];
/** How a page leads its own frame to another. */
const EXITS = [
  `location = 'TO'`,
  `location = 'VIA'`,
  `put('<meta http-equiv=refresh content=0;url=TO>')`,
  `put('<a href=TO rel=noreferrer></a>'); document.links[0].click()`,
  `put('<form action=TO></form>'); document.forms[0].submit()`,
  `put('<form action=TO method=post></form>'); document.forms[0].submit()`,
];
const TOOLS = `
  const put = html => (document.body ?? document.documentElement).append(document.createRange().createContextualFragment(html));
  const blob = (text, type = 'text/javascript') => URL.createObjectURL(new Blob([text], { type }));
  const attempt = async code => eval(code);
  const pause = () => new Promise(resolve => setTimeout(resolve, 20));`;
/** Time enough for the next request. */
const QUIET_MS = 3000;

interface Tab {
  open(url: string): Promise<unknown>;
  run(code: string): Promise<unknown>;
}

/** Answers the names of the cookies that came with each request. */
async function findCookies(page: Tab) {
  const found = new Map<string, string[]>();
  let lastAt = 0;
  const note = ({ url = '', headers }: IncomingMessage) => {
    lastAt = performance.now();
    const names = headers.cookie ? headers.cookie.split('; ').map(cookie => cookie.split('=')[0]) : [];
    found.set(url.replace(/\/hit.|\?/g, ''), names);
  };
  const site = (host: string) => `http://${host}:${(server.address() as AddressInfo).port}`;
  const fill = (code: string, cell: string, host: string) => {
    const to = `${site(host)}/hit/${cell}-${HOSTS.indexOf(host)}`;
    return code.replaceAll('TO', to).replaceAll('VIA', `${site(FOREIGN)}/to?${to}`);
  };
  const server = createServer((request, response) => {
    const [path, query = ''] = (request.url ?? '').split(/\?(.*)/);
    const reply = (type: string, text: string) => response.setHeader('content-type', `text/${type}`).end(text);
    response.setHeader('access-control-allow-origin', request.headers.origin ?? '*');
    response.setHeader('access-control-allow-credentials', 'true');
    response.setHeader('access-control-allow-headers', 'x-a');
    response.setHeader('service-worker-allowed', '/');
    if (path === '/to') return response.writeHead(302, { location: query }).end();
    if (path === '/page') return reply('html', `<body><script src="${query}"></script>`);
    if (path === '/around') return reply('html', `<iframe src="${query}"></iframe>`);
    if (path === '/enter') {
      const codes = CONTEXTS.map((code, index) => {
        const ask = `http://${request.headers.host}/ask?${query}-${index}`;
        return code.replaceAll('PAGE', `<body><script src=${ask}></script>`).replaceAll('ASK', ask);
      });
      return reply('javascript', `${TOOLS} for (const code of ${JSON.stringify(codes)}) void attempt(code);`);
    }
    if (path === '/ask') {
      const codes = WAYS.map((code, index) =>
        (/<(iframe|object|embed)/.test(code) ? (query.endsWith('-0') ? HOSTS.slice(0, 3) : []) : HOSTS).map(host =>
          fill(code, `${query}-${index}`, host),
        ),
      );
      return reply(
        'javascript',
        `${TOOLS} (async () => {
          for (const codes of ${JSON.stringify(codes)}) {
            for (const code of codes) void attempt(code);
            await pause();
          }
        })();`,
      );
    }
    const isClosed = request.headers.host?.startsWith(`${CLOSED}:`);
    if (path === '/sign-in')
      response.setHeader(
        'set-cookie',
        COOKIES.filter(cookie => !(isClosed && cookie.startsWith('none'))).map(cookie => `${cookie}; Max-Age=9999`),
      );
    if (path.startsWith('/hit') && request.method !== 'OPTIONS') note(request);
    if (!/document|frame/.test(`${request.headers['sec-fetch-dest']}`)) response.statusCode = 204;
    reply('html', '<body>');
  });
  // The browser would hold up the next sockets after one that has failed.
  server.on('upgrade', (request, socket) => {
    note(request);
    const key = `${request.headers['sec-websocket-key']}258EAFA5-E914-47DA-95CA-C5AB0DC85B11`;
    const accept = createHash('sha1').update(key).digest('base64');
    socket.on('error', () => {});
    socket.write(
      `HTTP/1.1 101 Yes\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ${accept}\r\n\r\n`,
    );
    socket.end(Buffer.from([0x88, 0]));
  });
  await new Promise<void>(resolve => server.listen(0, resolve));

  const go = async (url: string) => {
    lastAt = Number.POSITIVE_INFINITY; // until it has asked for something
    await page.open(url).catch(() => {}); // the page before was still on its way, and this one comes after it
    while ((await page.run('location.href').catch(() => '')) !== url) await sleep(20);
  };
  for (const host of HOSTS) await go(`${site(host)}/sign-in`);
  // First, since browsers let new cookies go with a form that older ones don't.
  for (const [index, code] of EXITS.entries())
    for (const host of HOSTS.slice(0, 3)) {
      await go(`${site(OWN)}/`);
      const before = found.size;
      await page.run(`${TOOLS} setTimeout(() => { ${fill(code, `0-0-${WAYS.length + index}`, host)} }); 0`);
      for (let waited = 0; found.size === before && waited < QUIET_MS; waited += 20) await sleep(20);
    }
  for (const [index, frames] of PLACES.entries()) {
    const [inner, ...outer] = [OWN, ...frames].reverse();
    await go(outer.reduce((url, host) => `${site(host)}/around?${url}`, `${site(inner)}/page?/enter?${index}`));
    while (performance.now() - lastAt < QUIET_MS) await sleep(100);
  }
  server.close();
  server.closeAllConnections();
  return found;
}

async function fromTab() {
  const home = mkdtempSync(join(tmpdir(), 'tessaly-tab-'));
  mkdirSync(join(home, 'Default'));
  // As people have it: without this, the browser that is driven keeps all cookies from foreign pages.
  writeFileSync(join(home, 'Default', 'Preferences'), '{ "profile": { "cookie_controls_mode": 0 } }');
  const browser = await chromium.launchPersistentContext(home, { executablePath: findChromium() });
  const [page] = browser.pages();
  const found = await findCookies({ open: url => page.goto(url), run: code => page.evaluate(code) });
  await browser.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  return found;
}
async function fromView() {
  const { desktop, stop } = await startTestDesktop({ 'index.html': '<iframe id="view"></iframe>' });
  const window = desktop.openWindow({ path: '/index.html' });
  await once(window, 'page-loaded');
  const found = await findCookies(await desktop.openView(window, 'view', { bridge: () => {} }));
  await stop();
  return found;
}

/** Which requests of a hosted page carry other cookies than they would from a tab of the same browser. */
export async function compareCookies(): Promise<Measure[]> {
  const [tab, view] = await Promise.all([fromTab(), fromView()]);
  const counts = { more: 0, fewer: 0 };
  for (const [cell, usual] of tab) {
    const [place, context, way, host] = cell.split('-').map(Number);
    const [frames, from, how, to] = [PLACES[place], CONTEXTS[context], [...WAYS, ...EXITS][way], HOSTS[host]];
    const sent = view.get(cell);
    const isMore = sent?.some(name => !usual.includes(name));
    if (!isMore && usual.every(name => sent?.includes(name))) continue;
    // Frames and workers keep the cookies of the site that they come from, also where a tab takes them for foreign.
    const isToOwn = to.endsWith(frames.at(-1) ?? OWN);
    if (isMore && isToOwn) continue;
    // Where a tab sends `SameSite=None` alone, sockets and workers that outlive their pages send nothing, and documents
    // without an origin nothing to the site that they come from.
    const isNone = `${usual}` === 'none' || how.includes('VIA');
    const sendsNothing = /Socket|Shared|service/.test(from + how) || (isToOwn && /data:|allow-forms"/.test(from));
    if (!isMore && isNone && sendsNothing) continue;
    counts[isMore ? 'more' : 'fewer']++;
    console.log([...frames, from, how, to, `${usual} in a tab, here ${sent ?? 'not asked'}`].join(' | '));
  }
  return [
    { name: 'requests with more cookies than from a tab', value: counts.more, bound: 0 },
    { name: 'requests with fewer cookies than from a tab', value: counts.fewer, bound: 0 },
  ];
}
