import { withTextIds } from '../../../shared/records';
import { ask, change } from '../http/client';
import type { RestRequest } from '../http/requests';

type Lines = Record<string, (...values: never[]) => RestRequest<unknown>>;
type ValuesOf<Line> = Line extends (...values: infer Values) => unknown ? Values : never;
type AnswerOf<Line> = Line extends (...values: never[]) => RestRequest<infer Answer> ? Answer : never;

const calls = (run: (request: RestRequest<unknown>) => Promise<unknown>, lines: Lines): unknown =>
  Object.fromEntries(Object.entries(lines).map(([name, line]) => [name, (...values: never[]) => run(line(...values))]));

async function answer({ read, ...request }: RestRequest<unknown>) {
  const said = withTextIds(await ask(request));
  return read ? read(said as never) : said;
}

/** Lists are sorted, searched and labelled by their names: here every record has one. */
export const withNames = <One extends { name: string }>(records: readonly One[]): One[] =>
  records.map(one => ({ ...one, name: one.name ?? '' }));

/** Each line becomes a call that answers what the server says, with texts for ids; a refusal is thrown. */
export const asks = <Table extends Lines>(lines: Table) =>
  calls(answer, lines) as {
    [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<AnswerOf<Table[Name]>>;
  };

/** Each line becomes a call that resolves once the server has agreed; a refusal is thrown. */
export const changes = <Table extends Lines>(lines: Table) =>
  calls(change, lines) as { [Name in keyof Table]: (...values: ValuesOf<Table[Name]>) => Promise<void> };
