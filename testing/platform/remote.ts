import type { Control } from './control';

/** The control functions of a platform in another process, given the address of its "control" server. */
export const controlAt = (address: string) =>
  new Proxy({} as Control, {
    get:
      (_, name: string) =>
      async (...values: unknown[]) => {
        const reply = await fetch(`${address}/${name}`, {
          method: 'POST',
          headers: { 'content-type': 'application/json' },
          body: JSON.stringify(values),
        });
        const text = await reply.text();
        if (!reply.ok) throw new Error(`${name}: ${JSON.parse(text).message}`);
        return text ? JSON.parse(text) : undefined;
      },
  });
