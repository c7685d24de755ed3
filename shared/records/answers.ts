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

/** Some servers refuse a request with status 200, each in its own way. */
export function saysNo(answer: unknown) {
  const { result, errCode, success } = (answer ?? {}) as { result?: unknown; errCode?: unknown; success?: unknown };
  const isOtherWord = typeof result === 'string' && !/^(success|ok)$/i.test(result);
  return isOtherWord || success === false || Boolean(errCode && String(errCode) !== '0');
}
