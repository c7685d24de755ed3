/*
 * Serves the web pages of hosted apps in the browser, along with the pictures, media and small
 * endpoints they use. A page request goes first past the deliberate faults, then the passport
 * redirect and the list of links, and at last to a page file on disk, where the user's name is
 * filled in. The portal has its own sign-in: entering stores a session and sets a cookie, later
 * page requests read that cookie, and leaving expires it in the browser. Sessions live in memory
 * for as long as the server object does.
 */
import { existsSync, readFileSync } from 'node:fs';
import { setBadge } from '../appCenter';
import { on, page, Refusal, Reply } from '../endpoints';
import type { House } from '../house';
import { appLinks } from '../links';
import { drawLandscape } from '../pictures';

const TYPES: Record<string, string> = { css: 'text/css', js: 'text/javascript', html: 'text/html; charset=utf-8' };
/** Pages with faults, by name: their answers. */
const TROUBLES: Record<string, () => unknown> = {
  'no-frames': () => new Reply(200, '<h1>不让嵌入</h1>', { 'Content-Type': TYPES.html, 'X-Frame-Options': 'DENY' }),
  error: () => new Reply(500, '<h1>500</h1>', { 'Content-Type': TYPES.html }),
  // A promise that never settles, so the handler never comes to an answer.
  silence: () => new Promise(() => {}),
  broken: () => new Reply(0),
};
/** Addresses that work only inside the program. */
const INSIDE = {
  'in the browser': 'bexa-url://http://127.0.0.1/',
  'in a link window': 'bexa-link://http://127.0.0.1/',
  'a conversation': 'bexa-tessaly-cmd://jump/?chatroom=c1',
};
/**
 * Turns signs with a meaning in HTML into character references, so that a name shows as text:
 * "<b>" becomes "&#60;b>", with quotes and ampersands treated alike.
 */
const asText = (name: string) => name.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`);
const fileOf = (name: string) => `testing/platform/pages/${name}`;

/** The pages of hosted apps, and the servers that they need. */
export const apps = (house: House) => {
  const { accounts, address, files, world } = house;
  /** Who is signed in at the portal, by cookie. */
  const sessions = new Map<string, string>();
  const visitorOf = ({ cookie = '' }: Record<string, string | undefined>) =>
    sessions.get(/portal=(\w+)/.exec(cookie)?.[1] ?? '');
  // Status 303 makes the browser fetch the new place with GET, even after the POST of the sign-in
  // form.
  const goTo = (place: string, cookie?: string) =>
    new Reply(303, undefined, { Location: place, ...(cookie !== undefined && { 'Set-Cookie': cookie }) });

  return [
    on('GET /apps/{name}', { who: 'anybody' }, ({ path: { name }, query, headers, base }) => {
      // Own keys only, so that a name such as "constructor" isn't taken from the object's
      // prototype.
      if (Object.hasOwn(TROUBLES, name)) return TROUBLES[name]();
      const { code, ticket } = query as Record<string, string | undefined>;
      // Without this condition on code and ticket, the return from the authorize page would be
      // redirected there again.
      if (name === 'passport' && !code && !ticket) {
        // The Host header keeps the address under which the browser came; base stands in when
        // there is none.
        const back = new URL(`/apps/passport`, `http://${headers.host ?? base}`);
        const asked = new URLSearchParams({ client_id: 'practice', redirect_uri: String(back), response_type: 'code' });
        return goTo(`${address('tenantPassport', world.enterprises[0])}/oauth2.0/authorize?${asked}`);
      }
      if (name === 'links') {
        const links = { ...appLinks(world.enterprises[0], accounts), ...INSIDE };
        return page(
          '外部链接',
          Object.entries(links)
            .map(([text, to]) => `<a href="${to}">${text}</a>`)
            .join('<br>'),
        );
      }
      const user = accounts.nameBehind(code ?? ticket ?? '') ?? visitorOf(headers) ?? '访客';
      const shown = name === 'portal' && !visitorOf(headers) ? 'portal-entry' : name;
      const file = fileOf(/\.(css|js)$/.test(shown) ? shown : `${shown}.html`);
      // The name is tested before the disk is asked, so one with a slash gets the practice page
      // instead of a file lookup.
      if (!/^[\w.-]+$/.test(shown) || !existsSync(file)) return page(name, '这是一个练习应用。');
      const text = readFileSync(file, 'utf8').replaceAll('{user}', asText(user));
      return new Reply(200, text, { 'Content-Type': TYPES[file.split('.').at(-1) ?? 'html'] });
    }),
    ...['GET /pictures/{name}', 'GET /favicon.ico'].map(name =>
      on(name, { who: 'anybody' }, ({ path }) => {
        return new Reply(200, drawLandscape(path.name ?? 'icon', 240, 240), { 'Content-Type': 'image/png' });
      }),
    ),
    on('GET /media/{name}', { who: 'anybody' }, ({ path, headers }) =>
      files.send(files.sample(path.name, 200_000), headers),
    ),

    on(
      'POST /portal/enter',
      { who: 'anybody', form: { username: 'text', password: 'text' }, isSecret: true },
      ({ body }) => {
        const found = accounts.find(body.username);
        // An unknown username gives undefined here, which differs from every text, so it ends like
        // a wrong password.
        if (found?.account.password !== body.password) return goTo('/apps/portal?failed');
        const id = world.newId('portal');
        sessions.set(id, found.person.name);
        return goTo('/apps/portal', `portal=${id}; Path=/; HttpOnly; SameSite=Lax`);
      },
    ),
    on('GET /portal/leave', { who: 'anybody' }, () => goTo('/apps/portal', 'portal=; Path=/; Max-Age=0')),
    on('POST /portal/script', { who: 'member' }, () => ({ script: readFileSync(fileOf('portal-script.js'), 'utf8') })),

    // A page that has got the user's token can raise the unread count of its app.
    on('POST /unread', { who: 'member', query: { app: 'text' } }, ({ enterprise, person, query }) => {
      if (!/^app\d+$/.test(query.app)) throw new Refusal(400, `no app ${query.app}`);
      // Someone without a desk or badges starts from 0, so the first call sets the count to 1.
      const { badges = {} } = enterprise.desks.get(person.id) ?? {};
      setBadge(house, enterprise, person, query.app, (badges[query.app] ?? 0) + 1);
    }),
  ];
};
