import io from 'socket.io-client';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn } from '../signIn';
import { type Platform, startPlatform } from '.';

let platform: Platform;
beforeAll(async () => void (platform = await startPlatform()));
afterAll(() => platform.close());

test('a signed-in person registers the client and the link opens', async () => {
  const session = await signIn(platform);
  const headers = {
    authorization: session.access_token,
    'X-Bexa-Current-Enterprise': String(session.currentEnterprise),
  };
  const reply = await fetch(`${session.route.clientRegistry?.base_url}/client`, {
    method: 'POST',
    headers: { ...headers, 'content-type': 'application/json', 'user-agent': 'PC_DESK/Tessaly_Desktop/3.5.0' },
    body: JSON.stringify({ deviceId: 'd', deviceName: 'n', notificationProvider: 'd', notificationTracer: 'd' }),
  });
  const { id } = await reply.json();
  const socket = io(`${session.route.chat?.base_url}/api/v1`, {
    path: '/chat/socket/handshake',
    transports: ['websocket'],
    query: { enterprise: session.currentEnterprise, channelVer: 1, messageVer: 1, client: id },
    extraHeaders: headers,
  } as SocketIOClient.ConnectOpts);
  expect(await new Promise(resolve => socket.on('status', resolve).on('error', resolve))).toEqual({ code: 100 });
  socket.close();
});
