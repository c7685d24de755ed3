import { ask, change } from '../http/client';
import type { Question, RestRequest } from '../http/requests';

type Lines<Request> = Record<string, (...values: never[]) => Request>;
type ValuesOf<Line> = Line extends (...values: infer Values) => unknown ? Values : never;
type AnswerOf<Line> = Line extends (...values: never[]) => RestRequest<infer Answer> ? Answer : never;

const calls = <Request>(run: (request: Request) => Promise<unknown>, lines: Lines<Request>): unknown =>
  Object.fromEntries(Object.entries(lines).map(([name, line]) => [name, (...values: never[]) => run(line(...values))]));

/** Each line becomes a call that answers what its server says; all else, a refusal too, is thrown. */
export const asks = <Table extends Lines<Question>>(lines: Table) =>
  calls(ask, lines) as {
    [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<AnswerOf<Table[Name]>>;
  };

/** Each line becomes a call that resolves once the server has agreed; a refusal is thrown. */
export const changes = <Table extends Lines<RestRequest<unknown>>>(lines: Table) =>
  calls(change, lines) as { [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<void> };
