import { logger } from '../logger';
import { refresh } from '../session/tokens';
import { exchange, type RestReply, type RestRequest } from './requests';

/** Makes a request and does what its line says about a refused token. */
export async function send<Answer>(request: RestRequest<Answer>): Promise<RestReply<Answer>> {
  const reply = await exchange(request);
  const { method, server, on401, as = 'member' } = request;
  if (reply.failure) logger.warn(`${method} ${server}: no reply,`, reply.failure); // paths hold codes and passwords
  if (reply.status !== 401 || on401 === 'report' || as === 'anybody' || as === 'client') return reply;
  const { status } = await refresh();
  return status === 200 && on401 === 'repeat' ? exchange(request) : reply;
}

/**
 * A refusal, or that no reply came; the message is what the server says of it where it says anything. The reply itself
 * stays out of it: errors are written to logs and reports, and replies carry tokens.
 */
export class RequestError extends Error {
  /** -1: no reply came. */
  readonly status: number;
  constructor(reply: RestReply<unknown>) {
    super(reasonOf(reply));
    this.status = reply.status;
  }
}

function reasonOf({ status, failure, data }: RestReply<unknown>) {
  if (failure) return failure === 'timeout' ? 'timeout' : 'Failed to fetch';
  if (status === 401) return 'request expired';
  const { message, error } = (data ?? {}) as { message?: unknown; error?: unknown };
  return ([message, error].find(text => typeof text === 'string' && text) as string) ?? `status ${status}`;
}

/** What the server answers with status 200; anything else, a page of a proxy too, is thrown. */
export async function ask<Answer>(request: RestRequest<Answer>): Promise<Answer> {
  const reply = await send(request);
  if (reply.status !== 200 || reply.data === undefined) throw new RequestError(reply);
  return reply.data;
}
