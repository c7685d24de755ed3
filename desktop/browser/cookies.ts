import { EventEmitter, once } from 'node:events';
import type { Browser } from './browser';
import { UNGUARDED } from './cookieGuard';
import type { Protocol, Session } from './devTools';
import { ORIGIN } from './origin';
import type { Owner } from './webSession';

type Paused = Protocol.Fetch.RequestPausedEvent;
type Cookie = Protocol.Network.Cookie;

/**
 * Sign-in services send the user back by a form of their own. Browsers let such a request have cookies without a
 * restriction when they are no older than this.
 */
const NEW_MS = 120_000;
/** A page's first requests may come before the event that tells of the page; it is awaited for this long. */
const LATE_MS = 300;
/** A page may still send requests for this long after another one has taken its place. */
const FAREWELL_MS = 1000;
const LEARNING_MS = 200;

interface Frame {
  parent?: string;
  /** Whose document it shows; undefined for that of the page around it. */
  origin?: string;
  /** It is a worker that outlives its pages, and by these schemes reaches no other site that has cookies. */
  refused?: string;
  /**
   * The hosts whose pages may send requests from it: of the page that is shown, of the next one, and for a while of the
   * last one.
   */
  hosts?: string[];
}

/**
 * What `writeCookieGuard` puts in place doesn't hold for the WebSockets of workers that outlive their pages. No request
 * of a shared one can be stopped here, so that it makes none, also where a company's policy forbids that extension.
 */
const refused: Record<string, string> = { service_worker: 'ws{s}?', shared_worker: '*' };
const refuse = (schemes: string, hosts: string[]) => ({
  matchedNetworkConditions: hosts.map(host => ({
    // What isn't escaped, as the colons of an IPv6 address, makes a pattern that the browser drops without a word.
    urlPattern: `${schemes}://${host.startsWith('[') ? '' : '{*.}?'}${host.replace(/\W/g, '\\$&')}:*/*`,
    offline: true,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: -1,
  })),
});

export const entries = (headers: Record<string, string>) =>
  Object.entries(headers).map(([name, value]) => ({ name, value }));
const isForAll = ({ sameSite }: Cookie) => sameSite === 'None';
const pairOf = ({ name, value }: Cookie) => (name ? `${name}=${value}` : value);
/** Whose document a frame shows that showed one of `before`. */
function ownerOf(url: string, before?: string) {
  if (/^(https?|blob|data):/.test(url)) return new URL(url).origin;
  // Anybody may write into an empty page who has shown the one before it; the page around it fills an "about:srcdoc".
  return url === 'about:srcdoc' ? undefined : before;
}
/** A document that belongs to nobody has the origin "null", and no site is within that. */
const hostOf = (origin: string) => (URL.canParse(origin) ? new URL(origin).hostname : origin);
/** Whether a host belongs to a domain. */
export const isWithin = (host: string, domain: string) => `.${host}`.endsWith(`.${domain.replace(/^\./, '')}`);

/**
 * Gives hosted pages the cookies that they would have in a tab of their own. For the browser they are frames in our
 * page, and there it withholds cookies with `SameSite`. So those are stored without it, and taken out here of all
 * requests that another site makes.
 */
export class Cookies {
  /** Resolves when all cookies so far are stored; requests wait for it. */
  #kept: Promise<unknown> = Promise.resolve();
  #new: { name: string; host: string; at: number }[] = [];
  /** The hosts that are being asked for a page, by the browser's id of the request. */
  readonly #pages = new Map<string | undefined, string>();
  readonly #followed = new WeakSet<Session>();
  readonly #frames = new Map<string, Frame>();
  /** The frames, and workers, that have a session of their own. */
  readonly #guarded = new Map<string, Session>();
  /** The hosts that have cookies. */
  #hosts: string[] = [];
  /** Those that have some for the pages of every site. */
  #openHosts: string[] = [];
  /** Whether what `writeCookieGuard` puts in place is there: a company's policy may forbid it. */
  #hasRule = false;
  /** The sites whose pages were shown: their scripts may set cookies at any time, and nothing tells of it. */
  readonly #sites = new Set<string>();
  #isLearning = false;
  /** For each host its registrable domain ("example.org" of "www.example.org"), as the browser tells it. */
  readonly #domains = new Map([[new URL(ORIGIN).hostname, '']]);
  readonly #events = new EventEmitter().setMaxListeners(0);

  constructor(
    private readonly browser: Browser,
    private readonly viewAt: Owner['viewAt'],
    /** Hears of each site that a page comes from. */
    private readonly met: (origin: string) => void,
  ) {
    browser.session.on('Target.attachedToTarget', ({ sessionId, targetInfo: { type, targetId, url } }) => {
      if (!(type in refused)) return;
      const worker = browser.sessionOf(sessionId);
      this.#frames.set(targetId, { refused: refused[type], hosts: [hostOf(new URL(url).origin)] });
      const start = async () => {
        await worker.send('Runtime.evaluate', { expression: '0' }); // until it answers, `refuse` has no effect
        await this.follow(worker, targetId);
        await worker.send('Runtime.runIfWaitingForDebugger');
      };
      start().catch(() => {}); // it has gone
    });
    browser.session.on('Target.detachedFromTarget', ({ targetId = '' }) => this.#forget(targetId));
  }

  /** Follows a page that has views in it or, with an `id`, a frame within a view. Resolves when its rules hold. */
  follow(session: Session, id?: string) {
    if (this.#followed.has(session)) return undefined;
    this.#followed.add(session);
    session.on('Page.frameAttached', ({ frameId, parentFrameId: parent }) => {
      this.#frames.set(frameId, { ...this.#frames.get(frameId), parent });
    });
    session.on('Page.frameNavigated', ({ frame: { id, parentId, url, domainAndRegistry } }) => {
      const frame = this.#frames.get(id);
      const origin = ownerOf(url, frame?.origin);
      this.#frames.set(id, { ...frame, origin, parent: parentId ?? frame?.parent });
      if (/^https?:/.test(url)) this.#meet(new URL(url), domainAndRegistry);
      this.#settle(id);
      this.#events.emit('learned');
    });
    // No new page comes when it was a file to save.
    session.on('Page.frameStoppedLoading', ({ frameId }) => this.#settle(frameId));
    session.on('Page.frameDetached', ({ frameId, reason }) => {
      if (reason === 'remove') this.#forget(frameId);
    });
    // The browser tells all texts that a page sends, and needs ten times as much memory for it; 0 would be no limit.
    const limits = { maxTotalBufferSize: 0, maxResourceBufferSize: 0, maxPostDataSize: 1 };
    void session.send('Network.enable', limits);
    session.on('Network.responseReceivedExtraInfo', ({ requestId, headers, blockedCookies }) => {
      this.#note(requestId, headers);
      for (const { cookie, blockedReasons } of blockedCookies)
        if (cookie && blockedReasons.every(reason => reason.includes('SameSite'))) this.#keep(session, cookie);
    });
    if (!id) {
      this.#findRule(session).catch(() => {}); // the page has gone
      return undefined;
    }
    this.#guarded.set(id, session);
    session.on('Fetch.requestPaused', paused => void this.#passOn(session, paused));
    return this.#guard(id);
  }

  /** Asks in one of our own pages, where nothing else refuses a request. */
  async #findRule(ours: Session) {
    const expression = `fetch('${UNGUARDED}').then(() => false, () => true)`;
    const { result } = await ours.send('Runtime.evaluate', { expression, awaitPromise: true });
    this.#hasRule = result.value === true;
    await this.#guardAll();
  }

  #forget(id: string) {
    for (const all of [this.#frames, this.#guarded]) all.delete(id);
  }

  /**
   * Stops only requests to other sites that have cookies to choose from: a request that is stopped comes here with its
   * whole body, and the browser needs twenty times as much memory for it.
   */
  async #guard(id: string) {
    const session = this.#guarded.get(id);
    const schemes = this.#frames.get(id)?.refused;
    const hosts = this.#hostsAt(id).map(host => this.#domains.get(host) || host);
    const isOwn = (host: string) => hosts.every(own => isWithin(host, own) || isWithin(own, host));
    const others = [...new Set([...this.#hosts, ...this.#sites])].filter(host => !hosts.length || !isOwn(host));
    const stopped = others.filter(host => !this.#isCovered(host, this.#frames.get(id)?.hosts));
    // An empty list would stop every request.
    const patterns = ['nothing:', ...stopped.map(host => `*://*${host}*`)].map(urlPattern => ({ urlPattern }));
    await Promise.all([
      session?.send('Fetch.enable', { patterns }),
      schemes && session?.send('Network.emulateNetworkConditionsByRule', refuse(schemes, others)),
    ]).catch(() => {}); // it has gone
  }
  /** Whether the browser itself holds back all cookies that pages of these hosts mustn't send there, and no others. */
  #isCovered(host: string, from: string[] = []) {
    const isForeign = (sender: string) => {
      const domain = this.#domains.get(sender);
      return domain !== undefined && !isWithin(host, domain || sender);
    };
    const isOpen = this.#openHosts.some(open => isWithin(open, host));
    return this.#hasRule && !isOpen && from.length > 0 && from.every(isForeign);
  }
  #guardAll = () => Promise.all([...this.#guarded.keys()].map(id => this.#guard(id)));
  #hostsAt(id = ''): string[] {
    const { hosts = [], parent, origin } = this.#frames.get(id) ?? { origin: ORIGIN };
    return origin === ORIGIN ? [] : [...hosts, ...this.#hostsAt(parent)];
  }
  /** After the old page's last requests, only the host of the page that is shown remains for this frame. */
  #settle(id: string) {
    const expected = this.#frames.get(id)?.hosts;
    setTimeout(() => {
      const frame = this.#frames.get(id);
      if (!frame?.origin || frame.hosts !== expected) return;
      this.#frames.set(id, { ...frame, hosts: [hostOf(frame.origin)] });
      void this.#guard(id);
    }, FAREWELL_MS);
  }
  async #learn() {
    const { cookies } = await this.browser.session.send('Storage.getCookies');
    const hostsOf = (some: Cookie[]) => [...new Set(some.map(({ domain }) => domain.replace(/^\./, '')))];
    const [hosts, openHosts] = [hostsOf(cookies), hostsOf(cookies.filter(isForAll))];
    const isKnown = hosts.every(host => this.#hosts.includes(host));
    if (isKnown && openHosts.every(host => this.#openHosts.includes(host))) return;
    [this.#hosts, this.#openHosts] = [hosts, openHosts];
    await this.#guardAll();
  }
  #meet({ hostname, origin }: URL, domain: string) {
    this.#domains.set(hostname, domain);
    this.met(origin);
    const site = domain || hostname;
    if (origin === ORIGIN || this.#sites.has(site)) return;
    this.#sites.add(site);
    void this.#guardAll();
  }
  /** Has a frame's rules ready before it asks this host for a page. */
  async #expect(id: string, host: string) {
    const frame = this.#frames.get(id);
    this.#frames.set(id, { ...frame, hosts: [...new Set(frame?.hosts).add(host)] });
    await this.#learn();
    await this.#guard(id);
  }

  async #passOn(session: Session, paused: Paused) {
    const { requestId, request } = paused;
    const cookie = await this.headerFor(paused).catch(() => '');
    const headers = cookie === undefined ? undefined : entries({ ...request.headers, Cookie: cookie });
    void session.send('Fetch.continueRequest', { requestId, headers });
  }

  #keep(session: Session, cookie: Cookie) {
    const { name, value, domain, path, httpOnly, secure, expires, sameSite } = cookie;
    const isGone = !cookie.session && expires * 1000 <= Date.now();
    const done = isGone
      ? session.send('Network.deleteCookies', { name, domain, path })
      : this.browser.session.send('Storage.setCookies', {
          cookies: [
            {
              ...{ name, value, domain, path, httpOnly, secure, expires: cookie.session ? undefined : expires },
              // A stored cookie has no field to spare for its old `SameSite`, so that `priority` remembers it.
              priority: sameSite === 'Strict' ? 'Low' : 'Medium',
            },
          ],
        });
    this.#kept = Promise.allSettled([this.#kept, done]);
  }

  /** Remembers for `NEW_MS` which cookies a page has just set without `SameSite`. */
  #note(requestId: string, headers: Record<string, string>) {
    const [at, host] = [performance.now(), this.#pages.get(requestId)];
    this.#pages.delete(requestId);
    this.#new = this.#new.filter(cookie => at - cookie.at < NEW_MS);
    const [, lines = ''] = Object.entries(headers).find(([name]) => /^set-cookie$/i.test(name)) ?? [];
    if (lines && !this.#isLearning) {
      this.#isLearning = true;
      setTimeout(() => {
        this.#isLearning = false;
        void this.#learn().catch(() => {}); // the browser has ended
      }, LEARNING_MS);
    }
    for (const line of lines.split('\n')) {
      const [name] = line.split('=', 1);
      if (host && name && !/;\s*samesite/i.test(line)) this.#new.push({ name: name.trim(), host, at });
    }
  }

  /** The cookies that may go with a request; undefined when the browser's own header is right. */
  async headerFor(paused: Paused) {
    const { resourceType, networkId, request } = paused;
    const { hostname } = new URL(request.url);
    if (resourceType === 'Document') this.#pages.set(networkId, hostname);
    const sent = request.headers.Cookie?.split('; ');
    const rule = sent && this.#rule(paused); // begun before the first `await`: the frame may show another page after it
    if (resourceType === 'Document') await this.#expect(paused.frameId, hostname);
    await this.#kept;
    const isAllowed = await rule;
    if (!isAllowed) return undefined;
    const page = await this.browser.page;
    const { cookies } = await page.session.send('Network.getCookies', { urls: [request.url] });
    const allowed = cookies.filter(isAllowed).map(pairOf);
    return sent?.filter(pair => allowed.includes(pair)).join('; ');
  }

  /** Which cookies may go; undefined for all. */
  async #rule({ request: { url, method, headers }, frameId, resourceType }: Paused) {
    const view = resourceType === 'Document' ? this.viewAt(frameId) : undefined;
    // Our page opens it, which counts as an address that the user has typed.
    if (view?.isOpening && method === 'GET') return undefined;
    const { Referer, Origin = Referer && new URL(Referer).origin } = headers;
    const frame = this.#frames.get(frameId);
    const around = this.#originsAt(frame?.parent);
    // A request needn't say which page makes it. Then it is the page in this frame or, in a new one, the page around it.
    const from = (Origin === 'null' && view ? undefined : Origin) ?? frame?.origin ?? around[0] ?? 'null';
    const isSame = await Promise.all([from, ...around].map(origin => this.#isSameSite(origin, url)));
    if (isSame.every(Boolean)) return undefined;
    if (!view) return isForAll;
    if (method === 'GET') return ({ priority, sameSite }: Cookie) => priority !== 'Low' && sameSite !== 'Strict';
    return (cookie: Cookie) =>
      isForAll(cookie) || this.#new.some(({ name, host }) => name === cookie.name && isWithin(host, cookie.domain));
  }

  /**
   * The origins of the page in a frame and of those around it, up to the view's own. A page without an address counts
   * as the one around it.
   */
  #originsAt(frameId = ''): string[] {
    const { parent, origin } = this.#frames.get(frameId) ?? { origin: ORIGIN };
    return origin === ORIGIN ? [] : [...(origin ? [origin] : []), ...this.#originsAt(parent)];
  }

  async #isSameSite(origin: string, url: string) {
    if (!URL.canParse(origin)) return false;
    const [from, to] = [new URL(origin), new URL(url)];
    if (from.protocol !== to.protocol || from.hostname === to.hostname) return from.protocol === to.protocol;
    if (!this.#domains.has(from.hostname))
      await once(this.#events, 'learned', { signal: AbortSignal.timeout(LATE_MS) }).catch(() => {});
    const domain = this.#domains.get(from.hostname);
    return Boolean(domain) && isWithin(to.hostname, domain as string);
  }
}
