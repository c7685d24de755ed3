/** Fields of servers' records that contain an id or a list of ids. */
const IDS = new Set(
  [
    'id user userId channel channelId messageId enterprise owner members administrators',
    'operator inviter newOwner addedAdministrators removedAdministrators',
    'serviceId group fiber volume parent orgId appID',
  ].flatMap(names => names.split(' ')),
);

/** The same record or list with all ids as texts, because servers give some of them as numbers. */
export function withTextIds<Value>(value: Value, field?: string): Value;
export function withTextIds(value: unknown, field = ''): unknown {
  if (typeof value === 'number') return IDS.has(field) ? String(value) : value;
  if (Array.isArray(value)) return value.map(one => withTextIds(one, field));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, withTextIds(part, name)]));
}

/** Some servers refuse a request with status 200. Then `result` is a word other than these. */
export function saysNo(answer: unknown) {
  const { result } = (answer ?? {}) as { result?: unknown };
  return typeof result === 'string' && !/^(success|ok)$/i.test(result);
}
