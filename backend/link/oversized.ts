/** In characters. Nobody writes this much, not even in several messages that were merged into one. */
const MOST = 2_000_000;

function lengthOf(value: unknown): number {
  if (typeof value === 'string') return value.length;
  if (typeof value !== 'object' || value === null) return 0;
  let length = 0;
  for (const part of Object.values(value)) length += lengthOf(part);
  return length;
}

/**
 * Replaces each message that is too large to be one by a notice. Otherwise it could block or end the lists, the windows
 * and the database.
 */
export function withoutOversized<Body>(body: Body): Body;
export function withoutOversized(body: unknown): unknown {
  if (typeof body !== 'object' || body === null) return body;
  if (Array.isArray(body)) return body.map(withoutOversized);
  if (typeof (body as { content?: unknown }).content === 'object')
    return lengthOf(body) > MOST ? { ...body, type: 'text/oversized', content: {} } : body;
  return Object.fromEntries(Object.entries(body).map(([name, part]) => [name, withoutOversized(part)]));
}
