/*
 * Tests a simulated chat platform from the outside, over HTTP and over its socket link, while a
 * control interface plays the other people and causes faults. One platform serves the whole run,
 * so messages, groups and a locked account stay behind for later tests, whereas requested
 * misbehaviour is ended before each test. A typical path is signIn, register, connect, then ask
 * for requests and hears for pushes. Pushes arrive on their own schedule, so the tests poll for
 * them, and they attach listeners before triggering the event they wait for.
 */
import { setTimeout as wait } from 'node:timers/promises';
import io from 'socket.io-client';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { ChatEnvelope, SignInPayload } from '../../shared/records';
import { signIn } from '../signIn';
import { controlAt, type Platform, startPlatform } from '.';

/**
 * Filled by the platform through its log callback for as long as it runs. The test of refusals
 * empties it before each call to see just that call's lines.
 */
const log: string[] = [];
let platform: Platform;
/**
 * The logins of accounts 0 and 1. Control calls name people by login, while connect takes the
 * account's index, so connect(0) is the hero's link and connect(1) the friend's.
 */
let hero: string;
let friend: string;
beforeAll(async () => {
  platform = await startPlatform({ log: line => log.push(line) });
  [hero, friend] = platform.accounts.map(({ login }) => login);
});
afterAll(() => platform.close());
// A failed test may leave a fault switched on, such as the 503 for '*' or a link refused for 60
// seconds. Without this reset the following tests would fail as well.
beforeEach(() => platform.control.behave());

/**
 * Chat and directory calls need both headers: the refusal test gets 401 without the token and 400
 * with the token alone.
 */
const headersOf = ({ access_token, currentEnterprise }: SignInPayload) => ({
  authorization: access_token,
  'X-Bexa-Current-Enterprise': String(currentEnterprise),
});

/**
 * Headers given by the caller come last, so they replace the defaults. The refusal test uses this
 * to send 'fr' as the language.
 */
async function call(method: string, url: string, headers: Record<string, string> = {}, body?: unknown) {
  // fetch sets the form content type itself for URLSearchParams, so a form gets no content type
  // here and isn't turned into JSON.
  const isForm = body instanceof URLSearchParams;
  const reply = await fetch(url, {
    method,
    headers: {
      'accept-language': 'en',
      ...(body && !isForm ? { 'content-type': 'application/json' } : {}),
      ...headers,
    },
    body: isForm ? body : body === undefined ? undefined : JSON.stringify(body),
  });
  // A 204 has no text, and JSON.parse would throw on an empty string, so an empty reply gives an
  // undefined body.
  const text = await reply.text();
  return { status: reply.status, headers: reply.headers, body: text ? JSON.parse(text) : undefined };
}

/**
 * Registers a device as a client of the session's user. The reply's id has to be known before the
 * link is opened, because connect puts it into the handshake and into the path of the state
 * request.
 */
const register = ({ route, ...session }: SignInPayload, device: string) =>
  call(
    'POST',
    `${route.clientRegistry?.base_url}/client`,
    { ...headersOf({ route, ...session }), 'user-agent': 'PC_DESK/Tessaly_Desktop/3.5.0' },
    { deviceId: device, deviceName: device, notificationProvider: device, notificationTracer: device },
  );

/** A client's side of the chat link: sends requests, and records what is pushed. */
async function connect(account: number, device = `device ${account}`) {
  // Signs in anew on each call, so two links of one account are two sessions with two clients,
  // like a desktop and a laptop.
  const session = await signIn(platform, { account });
  const { id: client } = (await register(session, device)).body;
  const socket = io(`${session.route.chat?.base_url}/api/v1`, {
    path: '/chat/socket/handshake',
    transports: ['websocket'],
    forceNode: true,
    query: { enterprise: session.currentEnterprise, channelVer: 1, messageVer: 1, client },
    extraHeaders: headersOf(session),
    forceNew: true,
    reconnection: false,
  } as SocketIOClient.ConnectOpts);
  // Grows for the life of the link and is never emptied, so hears also succeeds for a push that
  // came before it was called.
  const pushes: ChatEnvelope<Record<string, unknown>>[] = [];
  // The resolvers of sent requests by tracer. Entries stay after the reply, and resolving a
  // promise again has no effect.
  const waiting = new Map<string, (reply: ChatEnvelope) => void>();
  // Pushes and replies share one event. An envelope with a path in its action is a push; one
  // without is a reply and goes to the request with the same tracer. A reply with an unknown
  // tracer is dropped.
  socket.on('com.norvale.ravo.chat', (envelope: ChatEnvelope<Record<string, unknown>>) => {
    if (envelope.action.path) pushes.push(envelope);
    else waiting.get(envelope.headers?.tracer ?? '')?.(envelope);
  });
  // The promise stays pending if no reply comes, which the tests of lost replies and frozen links
  // rely on. A caller passes its own tracer to answer a push, as with the backlog.
  const send = (action: ChatEnvelope['action'], body?: unknown, tracer = String(Math.random())) => {
    const headers = { enterprise: String(session.currentEnterprise), tracer };
    socket.emit('com.norvale.ravo.chat', { action, headers, body });
    return new Promise<ChatEnvelope>(resolve => waiting.set(tracer, resolve));
  };
  // Whichever event comes first decides. Without the two error events a refused link would leave
  // connect waiting until the test times out.
  const status = await new Promise(resolve =>
    socket.on('status', resolve).on('error', resolve).on('connect_error', resolve),
  );
  // A refusal arrives as a text or as an Error, and both become a rejection that carries the
  // reason. An accepted link gives an object with code 100.
  if (typeof status === 'string' || status instanceof Error) throw new Error(String(status));
  expect(status).toEqual({ code: 100 });
  // Awaited before connect returns, so a caller's first request comes from a client that is
  // already active.
  const activate = () => send({ method: 'put', path: `/client/${client}/state` }, { state: 'ACTIVED' });
  await activate();
  return {
    session,
    socket,
    pushes,
    send,
    /** The body of the reply. For a refusal it also has the status. */
    async ask(request: string, query?: object, body?: unknown) {
      // The request is written as 'get /channel/x/message': the part before the space is the
      // method, the part after it the path.
      const [method, path] = request.split(' ') as ['get', string];
      const reply = await send({ method, path, query: query as Record<string, unknown> }, body);
      // Since a success has no added status, a test can match { status: 404 } to recognise a
      // refusal.
      return reply.action.status === 200 ? reply.body : { ...(reply.body as object), status: reply.action.status };
    },
    /** Waits for a push that has all of these fields. */
    hears: (path: string, body: object) =>
      expect
        .poll(() => pushes.filter(({ action }) => action.path === path).map(push => push.body))
        .toContainEqual(expect.objectContaining(body)),
    close: () => socket.close(),
  };
}
type Link = Awaited<ReturnType<typeof connect>>;

/**
 * Takes the first group in the person's list. An empty string stands for none, so a request made
 * with it would fail at its path rather than here.
 */
const groupOf = async (who: string) => {
  const found = (await platform.control.conversations(who)).find(({ type }) => type === 'GROUP');
  return found?.id ?? '';
};

test('passports check passwords, codes and tokens', async () => {
  // Takes the fourth account, because the wrong passwords below lock it. The hero and the friend
  // have to stay usable for the other tests.
  const [, , , account] = platform.accounts;
  const { passportUrl, passportCredential } = platform.settings.pages;
  const { boundPassport, binding } = platform.addresses;
  const basic = { authorization: `Basic ${passportCredential}` };
  const enter = (base: string, username: string, password: string) =>
    call('POST', `${base}/oauth2.0/token`, basic, new URLSearchParams({ grant_type: 'password', username, password }));

  // An organisation's own passport takes the password as typed, and names with its mail domain.
  const found = await call('GET', `${binding}/api/idm_info/get?code=${platform.bindingCodes[0]}`);
  expect(found.body).toMatchObject({ u: boundPassport, mail: expect.stringContaining('@') });
  // The mail value begins at the '@' part, so appending it to the login gives a full address as
  // the user name.
  const entered = await enter(boundPassport, account.login + found.body.mail, account.password);
  expect(entered.status).toBe(200);

  // The same password that the bound passport just took as typed is refused here with 400.
  const plain = await enter(passportUrl, account.login, account.password);
  expect([plain.status, plain.body.error]).toEqual([400, 'invalid_request']);

  // Five wrong attempts count down from 4 to 0. The first four give code 1002, and the fifth, with
  // nothing left, gives 1009.
  for (const left of ['4', '3', '2', '1', '0']) {
    const refused = await enter(boundPassport, account.login, 'wrong');
    expect([refused.status, refused.headers.get('x-rate-limit-remaining')]).toEqual([400, left]);
    expect(refused.body.code).toBe(left === '0' ? '1009' : '1002');
  }
  // Even the right password is refused now, which shows that the account is locked and not merely
  // that the attempts were wrong.
  expect((await enter(boundPassport, account.login, account.password)).status).toBe(423);

  // A code from an SMS is redeemed for a token, and proves the change of a forgotten password afterwards.
  const { phone } = platform.accounts[1];
  expect((await call('GET', `${passportUrl}/api/v1/passcode?phone=${account.phone}`)).body.code).toBe('10901');
  expect((await call('GET', `${passportUrl}/api/v1/passcode?phone=${phone}`)).status).toBe(204);
  const code = (await platform.control.smsCode(phone)) ?? '';
  // The phone number takes the place of the user name and the code that of the password, in the
  // same password grant.
  const { body: token } = await enter(boundPassport, phone, code);
  const change = (password: string) =>
    call('PUT', `${boundPassport}/console/api/v1/account/password?passcode=${code}&new=${password}&version=v0`);
  // Both changes are refused, the first for a short password and the second for one equal to the
  // current password. Account 1 therefore keeps its password for later tests.
  expect((await change('short')).body.code).toBe(21005);
  expect((await change(platform.accounts[1].password)).body.code).toBe(21010);

  const profile = (access: string) =>
    call('GET', `${passportUrl}/oauth2.0/profile`, { authorization: `Bearer ${access}` });
  expect((await profile(token.access_token)).body.phone).toBe(phone);
  // Ends the access token but not the refresh token: the profile gives 401, yet the refresh below
  // still yields a token that works.
  await platform.control.expireTokens();
  expect((await profile(token.access_token)).status).toBe(401);
  // Refreshes at the passport of enterprise 12, although the token was issued by the bound
  // passport.
  const refresh = () =>
    call(
      'POST',
      `${platform.addresses['tenantPassport/12']}/oauth2.0/token`,
      { ...basic, 'X-Bexa-Current-Enterprise': '12' },
      new URLSearchParams({ grant_type: 'refresh_token', refresh_token: token.refresh_token }),
    );
  expect((await profile((await refresh()).body.access_token)).status).toBe(200);
  // Unlike expiry, this ends the refresh token too, so the same refresh request now gets 400.
  await platform.control.endSessions(phone);
  expect((await refresh()).status).toBe(400);
});

// The two passports differ in paths, in how the code is sent and in the word for a scanned code.
// Each row holds these differences, and the steps of the test are shared.
test.each([
  { passport: 'passport', ask: 'POST /oauth2.0/otp', poll: 'POST /oauth2.0/otp/state', scanned: 'BOUNDED' },
  {
    passport: 'boundPassport',
    ask: 'POST /rest/api/v1/qr-otp/request',
    poll: 'GET /rest/api/v1/qr-otp/{code}/state',
    scanned: 'SCANNED',
  },
])('a scanned QR code signs in at the $passport', async ({ passport, ask, poll, scanned }) => {
  const base = platform.addresses[passport];
  const request = (endpoint: string, code = '') => {
    const [method, path] = endpoint.replace('{code}', code).split(' ');
    // The first request has no code yet and goes without a body. When polling, a POST carries the
    // code in a form, while a GET has it in its path through {code}.
    const body = method === 'POST' && code ? new URLSearchParams({ code }) : undefined;
    return call(method, base + path, {}, body);
  };
  const { code } = (await request(ask)).body;
  await platform.control.moveQrCode('SCANNED', hero);
  // The state has to be moved before polling. One passport reports the scan as BOUNDED, the other
  // as SCANNED.
  expect((await request(poll, code)).body.state).toBe(scanned);
  await platform.control.moveQrCode('AUTHORIZED');
  // An authorized reply may bring a separate one-time password. If it has none, the code itself
  // serves as both user name and password.
  const { otp = code } = (await request(poll, code)).body;
  const headers = { authorization: `Basic ${platform.settings.pages.passportCredential}` };
  const form = new URLSearchParams({ grant_type: 'password', username: code, password: otp });
  expect((await call('POST', `${base}/oauth2.0/token`, headers, form)).status).toBe(200);
});

test('a call that a real server would refuse is refused, and the log says why', async () => {
  const session = await signIn(platform);
  const all = headersOf(session);
  const { chat, tilo } = session.route;
  const other = platform.addresses['chat/35'];
  // Each row gives method, address, headers, body, expected status and part of the reason. The
  // reason has to be in the reply and in the log.
  for (const [method, url, headers, body, status, reason] of [
    ['GET', `${chat?.base_url}/rest/v1/channel/all`, {}, undefined, 401, 'no access token'],
    ['GET', `${chat?.base_url}/rest/v1/channel/all`, { authorization: session.access_token }, undefined, 400, 'X-Bexa'],
    ['GET', `${other}/rest/v1/channel/all`, all, undefined, 403, 'belongs to enterprise 35'],
    ['POST', `${chat?.base_url}/rest/v1/channel/all`, all, {}, 405, 'only GET'],
    ['GET', `${chat?.base_url}/rest/v1/channels`, all, undefined, 404, 'nothing at'],
    ['GET', `${chat?.base_url}/rest/profile`, { ...all, 'accept-language': 'fr' }, undefined, 400, 'accept-language'],
    ['POST', `${chat?.base_url}/rest/v1/channel/direct`, all, { mates: 1 }, 400, 'lacks "mate"'],
    ['POST', `${tilo?.base_url}/api/sys/v3.0/contacts/users`, all, new URLSearchParams('a=1'), 415, 'x-www-form'],
  ] as const) {
    // Emptied in place, because the platform's callback holds on to this array. Otherwise a line
    // from an earlier row could satisfy the check.
    log.length = 0;
    const reply = await call(method, url, headers, body);
    expect([reply.status, reply.body.message]).toEqual([status, expect.stringContaining(reason)]);
    expect(log).toContainEqual(expect.stringContaining(reason));
  }
});

test('the directory comes whole, then by its changes', async () => {
  const session = await signIn(platform);
  const ask = async (list: string, body: object) =>
    (await call('POST', `${session.route.tilo?.base_url}/api/sys/v3.0/contacts/${list}`, headersOf(session), body))
      .body;
  // lastQueryTime marks the moment of this answer. Sent back later, it asks for changes since then
  // instead of the whole list.
  const { users, lastQueryTime } = await ask('users', {});
  const { orgs, rootID } = await ask('orgs', {});
  const ids = new Set(orgs.map(({ id }: { id: string }) => id));
  expect(users).toHaveLength(300);
  // No user may hang outside the tree: each parent has to be one of the listed organisations.
  // Below, the root is the one organisation whose parent isn't listed.
  expect(users.every((user: { parent_id: string; third_org?: string }) => ids.has(user.parent_id))).toBe(true);
  expect(orgs.filter((org: { parent_id: string }) => !ids.has(org.parent_id))).toEqual([
    expect.objectContaining({ id: rootID, parent_id: 'root', org_type: 0 }),
  ]);

  expect(await ask('users', { lastQueryTime })).toMatchObject({ changed: [], deleted: [] });
  // Ids are numbers in the list, but the control call and the deleted list use strings. This is
  // why the changed user is compared through Number and the removed one isn't.
  const [changed, gone] = users.slice(-2).map(({ id }: { id: number }) => String(id));
  await platform.control.changeDirectory({ office: { [changed]: '总监' }, remove: [gone] });
  const changes = await ask('users', { lastQueryTime });
  expect(changes).toMatchObject({ changed: [{ id: Number(changed), office: '总监' }], deleted: [gone] });
  // With the newer time the same changes aren't reported a second time.
  expect(await ask('users', { lastQueryTime: changes.lastQueryTime })).toMatchObject({ changed: [], deleted: [] });
});

test('conversations hold weeks of every kind of message, the same at every start', async () => {
  const link = await connect(0);
  // A second platform beside the shared one, whose conversations have to be equal. It has to be
  // closed here, since afterAll closes just the shared one.
  const again = await startPlatform();
  const { messages, unread } = (await link.ask('get /channel/message-with-unread-count', { limit: 100 })) as {
    messages: Record<string, { type: string; creationDate: unknown; content: { text?: string } }[]>;
    unread: Record<string, number>;
  };
  const all = Object.values(messages).flat();
  expect(new Set(all.map(({ type }) => type)).size).toBe(12);
  expect(all.every(({ creationDate }) => typeof creationDate === 'string')).toBe(true);
  // A conversation with nothing unread is left out of the record rather than listed with 0.
  expect(Object.values(unread).every(count => count > 0)).toBe(true);
  const known = await platform.control.conversations(hero);
  expect(new Set(known.map(({ type }) => type)).size).toBe(5);
  const names = (list: typeof known) => list.map(({ id, name, members }) => [id, name, members]);
  expect(names(await again.control.conversations(hero))).toEqual(names(known));
  await again.close();
  link.close();
});

test('a message reaches everybody it is for, and its fate comes back', async () => {
  // Two devices of one person and one of another, to show that a message also reaches the sender's
  // other device.
  const [mine, myOther, theirs]: Link[] = await Promise.all([connect(0), connect(0, 'laptop'), connect(1)]);
  const group = await groupOf(hero);
  const post = (text: string, query?: object) =>
    mine.ask(`post /channel/${group}/message`, query, { type: 'text/plain', text, mentions: {}, uploadId: 'u1' });

  const sent = (await post('hello')) as { id: string; from: { user: string } };
  expect(sent).toMatchObject({ type: 'text/plain', content: { text: 'hello', uploadId: 'u1' } });
  for (const link of [mine, myOther, theirs]) await link.hears('/channel/message', { id: sent.id });

  const { unread } = (await theirs.ask('get /channel/message-with-unread-count', { limit: 1 })) as {
    unread: Record<string, number>;
  };
  expect(unread[group]).toBeGreaterThan(0);
  // Marking the group as read has two effects: the reader hears that the count is 0, and the
  // sender hears who has read the message.
  await theirs.ask(`delete /channel/${group}/message/state/unread`);
  await theirs.hears('/channel/message/state/unread', { [group]: 0 });
  const { id } = platform.accounts[1];
  await mine.hears('/channel/message/state', { message: sent.id, states: { read: [id] } });

  // A whisper passes everybody by whom it isn't for.
  const whisper = (await post('psst', { to: [sent.from.user] })) as { id: string };
  expect(await theirs.ask(`get /message/${whisper.id}`)).toMatchObject({ status: 404 });
  expect(await post('这是机密代号')).toMatchObject({ status: 400, errorCode: 'SensitiveWordsMatchedError' });

  // Several forwarded at once arrive all, or none.
  const forward = (...texts: string[]) =>
    call('PUT', `${mine.session.route.chat?.base_url}/rest/packet/message/batch/dispatch`, headersOf(mine.session), {
      messageList: texts.map(text => ({ messageBody: { type: 'text/plain', text } })),
      ...{ enterprise: '12', channel: group, fromUserId: platform.accounts[0].id, to: [] },
    });
  // The second text is refused, so the first mustn't arrive either. The newest three messages
  // below are 'psst', 'two' and 'three', without 'one'.
  expect((await forward('one', '机密代号')).status).toBe(400);
  expect((await forward('two', 'three')).status).toBe(204);
  const newest = await platform.control.messages(group, 3);
  expect(newest.map(({ content }) => (content as { text: string }).text)).toEqual(['psst', 'two', 'three']);

  // Whoever was away hears of a recall when back, until the command is acknowledged.
  theirs.close();
  // The friend's link is closed before this command is sent, so the recall has to wait in the
  // backlog for the next link.
  const recall = { action: 'server.chat.message.recall', params: { channelId: group, messageId: sent.id } };
  await mine.ask('post /command/server', {}, recall);
  await mine.hears('/command/client', {
    context: { action: 'client.chat.message.recall', params: expect.objectContaining({ messageId: sent.id }) },
  });
  expect(await mine.ask(`get /message/${sent.id}`)).toMatchObject({ status: 404 });
  const back = await connect(1);
  await expect.poll(() => back.pushes.map(({ action }) => action.path)).toContain('/command/client/backlog');
  const backlog = back.pushes.find(({ action }) => action.path?.endsWith('backlog')) as unknown as ChatEnvelope<
    ChatEnvelope[]
  >;
  // The acknowledgement lists the tracers of the finished commands, one for each command in the
  // backlog.
  const finished = backlog.body?.map(({ headers }) => headers?.tracer);
  // Goes out as a reply, with a status instead of a path and with the backlog's own tracer. It
  // isn't awaited, since a reply gets no answer.
  void back.send({ status: 200 }, { request: backlog, finished }, backlog.headers?.tracer);
  const later = await connect(1);
  // Had the acknowledgement not counted, the backlog would be pushed again to this new link.
  expect(later.pushes).toEqual([]);
  for (const link of [mine, myOther, back, later]) link.close();
});

test('a change to a group is told to its members, the removed one too', async () => {
  const [owner, member] = await Promise.all([connect(0), connect(1)]);
  const chat = owner.session.route.chat?.base_url;
  const [me, you, third] = platform.accounts.map(({ id }) => id);
  const change = (endpoint: string, body?: unknown) => {
    const [method, path] = endpoint.split(' ');
    return call(method, `${chat}/rest${path}`, headersOf(owner.session), body);
  };
  const { id } = (await change('POST /v1/channel/group', { members: [me, you], name: 'Trip' })).body;
  // The order matters: the member has to hear all five changes, so the removal comes last. The
  // rows act on one group, whose id fills {id}.
  for (const [endpoint, body, action, params] of [
    ['POST /v1/channel/group/{id}/member', { members: [third] }, 'channel.group.member.add', { members: [third] }],
    ['PUT /channel/group/{id}/admin', [you], 'channel.group.administrator.add', { addedAdministrators: [you] }],
    ['PUT /v1/channel/{id}/name?name=Tour', undefined, 'channel.group.name.update', { name: 'Tour' }],
    ['POST /channel/group/{id}/chat/silent', undefined, 'channel.group.silent.open', { operator: me }],
    ['DELETE /v1/channel/group/{id}/member', { members: [you] }, 'channel.group.member.remove', { members: [you] }],
  ] as const) {
    expect((await change(endpoint.replace('{id}', id), body)).status).toBeLessThan(300);
    const context = { action: `client.chat.${action}`, params: expect.objectContaining(params) };
    // The loop includes the removed member in the last row, who is told of the removal although no
    // longer in the group.
    for (const link of [owner, member]) await link.hears('/command/client', { channel: id, context });
  }
  expect(await member.ask(`get /channel/${id}/message`, { limit: 10 })).toMatchObject({ status: 404 });
  owner.close();
  member.close();
});

test('the platform misbehaves on request, from another process too', async () => {
  // Works through the control address alone, as another process would, and not through the
  // platform object.
  const control = controlAt(platform.addresses.control);
  const session = await signIn(platform);
  // With times: 1 the fault hits the first registration and the second succeeds. Without times, as
  // for '*' below, it lasts until behave.
  await control.misbehave('POST /client', { status: 401, times: 1 });
  expect((await register(session, 'd')).status).toBe(401);
  expect((await register(session, 'd')).status).toBe(200);
  await control.misbehave('*', { status: 503 });
  expect((await register(session, 'd')).status).toBe(503);
  await control.behave();
  // A misspelt endpoint is rejected by name. Otherwise a test could go on without the fault it
  // asked for.
  await expect(control.misbehave('GET /typo', {})).rejects.toThrow('GET /typo');
  expect(await control.createGroup(friend, [hero], 'made from outside')).toEqual(expect.any(String));

  const link = await connect(0);
  const group = await groupOf(hero);
  // The request is carried out but its reply is withheld, as when a connection loses the answer.
  await control.misbehave('post /channel/{id}/message', { isSilent: true });
  let isAnswered = false;
  void link
    .ask(`post /channel/${group}/message`, {}, { type: 'text/plain', text: 'lost reply' })
    .then(() => (isAnswered = true));
  // The push shows that the message was handled, so the missing answer can't be put down to a
  // request that never arrived.
  await link.hears('/channel/message', { content: { text: 'lost reply' } });
  expect(isAnswered).toBe(false);

  await control.holdPushes(hero);
  const { id } = await control.write(friend, group, 'late');
  // Pushes the message a second time while pushes are held. None may arrive before the release,
  // and both copies come after it.
  await control.pushAgain(id);
  expect(link.pushes.filter(({ body }) => body?.id === id)).toEqual([]);
  await control.releasePushes(hero);
  await expect.poll(() => link.pushes.filter(({ body }) => body?.id === id)).toHaveLength(2);

  // Listens before the cut, since the event could otherwise pass unheard. 'transport close' is the
  // reason for a lost connection, as opposed to an orderly disconnect by the server.
  const closed = new Promise(resolve => link.socket.on('disconnect', resolve));
  await control.cutLink(hero);
  expect(await closed).toBe('transport close');
});

test('a link can be refused for a while, or stay open and dead', async () => {
  const { control } = platform;
  const link = await connect(0);
  const group = await groupOf(hero);
  await control.freezeLink(hero);
  const came = link.pushes.length; // some pushes are left from earlier tests
  await control.write(friend, group, 'to nobody');
  // The request is sent on the frozen link and stays unanswered. Racing it against 300 ms turns
  // that silence into a value that can be checked.
  const answer = link.ask(`get /channel/${group}/message`, { limit: 1 }).then(() => 'answered');
  expect(await Promise.race([answer, wait(300, 'silent')])).toBe('silent');
  expect([link.socket.connected, link.pushes.length]).toEqual([true, came]);

  // With a text the client is told the reason. Without one, as in the second call, it sees just a
  // failed websocket.
  await control.refuseLink(null, 60_000, '401 - Invalid identity credential');
  await expect(connect(0)).rejects.toThrow('Invalid identity');
  await control.refuseLink(null, 60_000);
  await expect(connect(0)).rejects.toThrow('websocket error');
  // Ends the refusal long before its 60 seconds are over, as the next connect shows.
  await control.behave();
  (await connect(0)).close();
  link.close();
});

test('what a person missed comes page by page, and a long conversation can be read to its beginning', async () => {
  const { control } = platform;
  const link = await connect(0);
  // Replies group messages by conversation, so flattening them gives no order in time across
  // conversations.
  const ask = async (request: string, query: object) =>
    Object.values((await link.ask(request, query)) as Record<string, { id: string; content: { text: string } }[]>)
      .flat()
      .map(({ id, content }) => ({ id, text: content.text }));
  const { id: last } = await control.write(friend, await groupOf(hero), 'the last one seen');
  await control.floodPerson(hero, 250, { conversations: 20, days: 3 });
  const missed: string[] = [];
  // As a page isn't in order of time, the next cursor is found by the numbered text. After 100
  // messages it is the id of '100 / 250', then of '200 / 250' and '250 / 250'. A page without the
  // wanted number gives an empty cursor and ends the loop.
  for (let cursor = last; cursor; ) {
    const page = await ask('get /message', { limit: 100, cursor });
    missed.push(...page.map(({ text }) => text));
    cursor = page.find(({ text }) => text === `${missed.length} / 250`)?.id ?? '';
  }
  // Compares different texts, so a message delivered on two pages can't hide one that was left
  // out.
  expect(new Set(missed).size).toBe(250);

  const [long] = await control.addConversations(hero, 1, { messages: 1000, days: 1000 });
  const read = new Set<string>();
  // Reads backwards: the first request has no limit in time, and each further one asks for what
  // came before the first message of the last page. An empty page means that the beginning was
  // reached.
  for (let before: string | undefined; ; ) {
    const page = await ask(`get /channel/${long}/message`, { limit: 300, before });
    if (!page.length) break;
    for (const { id } of page) read.add(id);
    before = page[0].id;
  }
  expect(read.size).toBeGreaterThan(900); // whispers to others are among them
  expect(await ask('get /message', { limit: 9, cursor: last })).toHaveLength(9); // old messages weren't missed
  link.close();
});

test('anybody changes a group from outside, and writes in every form', async () => {
  const { control } = platform;
  const link = await connect(0);
  const [, member, guest] = platform.accounts.map(({ login }) => login);
  const group = await control.createGroup(member, [hero], 'Trip');
  await control.changeGroup(member, group, { name: 'Tour', add: [guest], announcement: 'Friday' });
  await link.hears('/channel/message', { content: expect.objectContaining({ messageType: 'text/announce' }) });
  // The member created the group and owns it, so the hero, who merely belongs to it, can't dismiss
  // it.
  await expect(control.changeGroup(hero, group, { dismiss: true })).rejects.toThrow("doesn't own");
  // An unknown field is rejected rather than ignored. The cast lets the misspelt name past the
  // type check.
  await expect(control.changeGroup(hero, group, { nmae: 'X' } as object)).rejects.toThrow('only name, add');

  const old = new Promise(resolve => link.socket.on('message', resolve));
  await control.writeEachInOldForm(member, group);
  // The old form is a text: one leading character, then a JSON array whose second item is the
  // message.
  expect(JSON.parse(String(await old).slice(1))[1]).toMatchObject({ type: 'txt_rich', to: group });
  await control.writeEach(member, group);
  await control.changeGroup(member, group, { dismiss: true });
  // The dismissal is caused last, so waiting for it lets the pushes of writeEach arrive before
  // their types are counted.
  await expect
    .poll(() => link.pushes.map(({ body }) => (body?.context as { action: string } | undefined)?.action))
    .toContain('client.chat.channel.group.dismiss');
  expect(new Set(link.pushes.map(({ body }) => body?.type)).size).toBeGreaterThan(10);
  link.close();
});
