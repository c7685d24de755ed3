import type { Kind } from '../../../shared/records';
import { answerOf, requestHttp } from '../../http';
import type { Connection } from '../connection';

/** Where the directory is fetched from, and for whom. */
export interface DirectoryAccess {
  /** Base address of the mobility server. */
  server: string;
  enterprise: string;
  userId: string;
  token: string;
  /** What the server knows this program by. The database's threads don't learn it by themselves. */
  userAgent: string;
}

/** A request that got no usable answer; `status` is 0 when there was none at all. */
export class RequestFailure extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

/** Asks the mobility server, and fails unless it answers what `says` reads. Closing the database file ends it. */
export async function ask<Answer>(
  db: Connection,
  { server, enterprise, token, userAgent }: DirectoryAccess,
  says: Kind<Answer>,
  method: 'GET' | 'POST',
  path: string,
  body: object = {},
): Promise<Answer> {
  const reply = await requestHttp({
    method,
    url: server + path,
    headers: {
      'Content-Type': 'application/json',
      'X-Bexa-Current-Enterprise': enterprise,
      Authorization: token,
      'User-Agent': userAgent,
    },
    body: JSON.stringify(body),
    firstByteTimeoutMs: 15_000,
    timeoutMs: 60_000,
    signal: db.closing.signal,
  });
  if (reply.failure) throw new RequestFailure(0, `${path}: ${reply.message}`);
  const answer = answerOf(says, reply);
  if (answer === undefined)
    throw new RequestFailure(reply.status, `${path}: ${reply.status} ${reply.body.slice(0, 500)}`);
  return answer;
}
