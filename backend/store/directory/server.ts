import { saysNo } from '../../../shared/records';
import { readJson, requestHttp } from '../../http';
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

/**
 * Sends a request to the mobility server; closing the database file ends it. Undefined for an empty answer, an empty
 * object for one that isn't JSON.
 */
export async function ask<Answer extends object>(
  db: Connection,
  { server, enterprise, token, userAgent }: DirectoryAccess,
  method: 'GET' | 'POST',
  path: string,
  body: object = {},
): Promise<Answer | undefined> {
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
  if (reply.status < 200 || reply.status > 299)
    throw new RequestFailure(reply.status, `${path}: ${reply.status} ${reply.body.slice(0, 500)}`);
  const answer = reply.body ? (readJson(reply) ?? {}) : undefined;
  if (saysNo(answer)) throw new RequestFailure(reply.status, `${path}: ${reply.body.slice(0, 500)}`);
  return answer;
}
