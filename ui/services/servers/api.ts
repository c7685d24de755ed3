import { ask } from '../http/client';
import type { RestRequest } from '../http/requests';

type Lines = Record<string, (...values: never[]) => RestRequest>;
type Call<Line> = Line extends (...values: infer Values) => RestRequest<infer Answer>
  ? (...values: Values) => Promise<Answer>
  : never;

/** Each line becomes a call that answers what its server says. All else, a refusal too, is thrown. */
export const calls = <Table extends Lines>(lines: Table) =>
  Object.fromEntries(
    Object.entries(lines).map(([name, line]) => [name, (...values: never[]) => ask(line(...values))]),
  ) as { [Name in keyof Table]: Call<Table[Name]> };
