/** The kinds of values that requests may contain. Ids may be numbers or texts. */
interface Kinds {
  text: string;
  number: number;
  boolean: boolean;
  id: string | number;
  ids: (string | number)[];
  list: unknown[];
  object: Record<string, unknown>;
  any: unknown;
}
export type Kind = keyof Kinds;
/** The kind of each field. With a question mark the field may be missing or null. */
export type Shape = { readonly [field: string]: Kind | `${Kind}?` };

type Value<K> = K extends `${infer Base extends Kind}?` ? Kinds[Base] | undefined : K extends Kind ? Kinds[K] : never;
/** The type of a value of this kind or shape. */
export type Sent<S> = S extends Kind ? Kinds[S] : { -readonly [Field in keyof S]: Value<S[Field]> };

const isId = (value: unknown) => (typeof value === 'string' && value !== '') || Number.isInteger(value);
const TESTS: Record<Kind, (value: unknown) => boolean> = {
  text: value => typeof value === 'string',
  number: value => typeof value === 'number',
  boolean: value => typeof value === 'boolean',
  id: isId,
  ids: value => Array.isArray(value) && value.every(isId),
  list: Array.isArray,
  object: value => typeof value === 'object' && value !== null && !Array.isArray(value),
  any: () => true,
};

/** Says what is wrong with a value; undefined if it is right. */
export function shapeError(name: string, wanted: Kind | Shape, value: unknown): string | undefined {
  if (typeof wanted === 'string') return TESTS[wanted](value) ? undefined : `${name} isn't of the kind "${wanted}"`;
  if (!TESTS.object(value)) return `${name} isn't an object`;
  for (const [field, kind] of Object.entries(wanted)) {
    const found = (value as Record<string, unknown>)[field];
    if (found === undefined || found === null) {
      if (!kind.endsWith('?')) return `${name} lacks "${field}"`;
    } else if (!TESTS[kind.replace('?', '') as Kind](found)) return `${name}: "${field}" isn't of the kind "${kind}"`;
  }
}
