import type { AnswerOf, DataOf, DbExecutes, DbFailure, DbQueries, DbRequest, Payload } from '../../shared/contract';
import { here } from './here';

type Ask<Methods> = <Name extends keyof Methods>(
  method: Name,
  ...data: Payload<DataOf<Methods[Name]>>
) => Promise<AnswerOf<Methods[Name]>>;

const isFailure = (reply: unknown): reply is DbFailure =>
  typeof reply === 'object' && reply !== null && 'errCode' in reply && reply.errCode !== 0;

function answerOf<Reply>(method: string, reply: Reply) {
  if (isFailure(reply)) throw new Error(`${method}: ${reply.error}`);
  return reply as Exclude<Reply, DbFailure>;
}

const query = async (method: keyof DbQueries, data?: unknown) =>
  answerOf(method, await here.call('dbQuery', { method, data } as DbRequest<DbQueries>));

const execute = async (method: keyof DbExecutes, data?: unknown) =>
  answerOf(method, await here.call('dbExecute', { method, data } as DbRequest<DbExecutes>))?.data;

/** The user's local database: `await database.query('findContactsByIds', { uids })`. What fails there rejects here. */
export const database = { query, execute } as { query: Ask<DbQueries>; execute: Ask<DbExecutes> };
