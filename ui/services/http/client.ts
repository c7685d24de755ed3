import { logger } from '../logger';
import { markUseless, refresh } from '../session/renewal';
import { exchange, hasNoAnswer, RequestError, type RestReply, type RestRequest, within } from './requests';

/** Sends a request. When the server refuses the user's token, the token is renewed and the request sent once more. */
export async function send<Answer>(request: RestRequest<Answer>): Promise<RestReply<Answer>> {
  const first = await exchange(request);
  const reply = request.isRepeatable && hasNoAnswer(first) ? await exchange(request) : first;
  const { method, server, on401, as = 'member' } = request;
  if (reply.failure) logger.warn(`${method} ${server}: no reply,`, reply.failure); // paths hold codes and passwords
  if (reply.status !== 401 || on401 === 'report' || as === 'anybody' || as === 'client') return reply;
  const { status } = await within(request, refresh(reply.refusedToken));
  if (status !== 200) return reply;
  const last = await exchange(request);
  if (last.refusedToken) markUseless(last.refusedToken);
  return last;
}

/** What the server answers; where it doesn't agree that is thrown. */
export async function ask<Answer>(request: RestRequest<Answer>): Promise<Answer> {
  const reply = await send(request);
  if (!reply.hasAgreed) throw new RequestError(reply, request);
  return reply.answer as Answer;
}
