import { id, record } from '../../shared/records';
import { answerOf, requestHttp } from '../http';
import { log } from '../log';

/** For whom, with which token and in which enterprise the link is opened. */
export interface SocketConfig {
  token: string;
  did: string;
  userId: string | number;
  currentEnterprise: string | number;
  socketServer: string;
  clientRegistryServer: string;
  passportUrl: string;
}

const client = record({ id });

/** Registers this installation with the chat server. Without an `id` it was refused, or nobody answered. */
export async function registerClient(config: SocketConfig): Promise<{ id?: string; status: number }> {
  const { token, did, userId, currentEnterprise, clientRegistryServer } = config;
  const device = `${did}${userId}`;
  const reply = await requestHttp({
    method: 'POST',
    url: clientRegistryServer,
    headers: {
      'content-type': 'application/json',
      'X-Bexa-Current-Enterprise': String(currentEnterprise),
      authorization: token,
    },
    body: JSON.stringify({
      deviceId: device,
      deviceName: `${userId}'s decktop client`, // misspelt by all clients, and so kept
      notificationProvider: device,
      notificationTracer: device,
    }),
    timeoutMs: 30_000,
  });
  const registered = answerOf(client, reply);
  if (!registered) log.error(`The client registration failed: ${reply.failure ?? reply.status}`);
  return { id: registered?.id, status: reply.status };
}
