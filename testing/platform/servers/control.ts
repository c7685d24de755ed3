import type { Control } from '../control';
import list from '../control.ts?raw';
import { on, Refusal, Reply } from '../endpoints';

const JSON_TYPE = { 'Content-Type': 'application/json' };

/**
 * Offers the control functions to other processes: POST to a function's name with its arguments as a list. GET lists
 * them.
 */
export const controlServer = (control: Control) => [
  on('GET /', { who: 'anybody' }, () => new Reply(200, list, { 'Content-Type': 'text/plain; charset=utf-8' })),
  on('POST /{name}', { who: 'anybody', json: 'list', isSecret: true }, async ({ path, body }) => {
    if (!Object.hasOwn(control, path.name)) throw new Refusal(404, `no control function "${path.name}"`);
    const run = control[path.name as keyof Control] as (...values: unknown[]) => Promise<unknown>;
    try {
      const answer = await run(...body);
      // Texts are sent as JSON, too.
      return answer === undefined ? undefined : new Reply(200, JSON.stringify(answer), JSON_TYPE);
    } catch (error) {
      throw new Refusal(400, (error as Error).message);
    }
  }),
];
