import { ask, change } from '../http/client';
import type { RestRequest } from '../http/requests';

type Lines = Record<string, (...values: never[]) => RestRequest<unknown>>;
type ValuesOf<Line> = Line extends (...values: infer Values) => unknown ? Values : never;
type AnswerOf<Line> = Line extends (...values: never[]) => RestRequest<infer Answer> ? Answer : never;

const calls = (run: (request: RestRequest<unknown>) => Promise<unknown>, lines: Lines): unknown =>
  Object.fromEntries(Object.entries(lines).map(([name, line]) => [name, (...values: never[]) => run(line(...values))]));

/** Each line becomes a call that answers what the server says; a refusal is thrown. */
export const asks = <Table extends Lines>(lines: Table) =>
  calls(ask, lines) as { [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<AnswerOf<Table[Name]>> };

/** Each line becomes a call that resolves once the server has agreed; a refusal is thrown. */
export const changes = <Table extends Lines>(lines: Table) =>
  calls(change, lines) as { [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<void> };
