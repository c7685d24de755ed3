/** SQLite fails with longer patterns. */
const MAX_PATTERN_BYTES = 50_000;

const limited = (pattern: string) => (Buffer.byteLength(pattern) > MAX_PATTERN_BYTES ? null : pattern);
const escaped = (text: string, literal?: RegExp) => (literal ? text.replace(literal, '\\$&') : text);

/**
 * The LIKE pattern for texts that contain `text`. `literal` matches the characters to escape with a backslash, which
 * differ between the searches. Null, which matches nothing, when the pattern would be too long.
 */
export const containing = (text: string, literal?: RegExp) => limited(`%${escaped(text, literal)}%`);

/** The same for texts that contain the characters of `text` in this order, with anything in between. */
export const spreading = (text: string, literal?: RegExp) =>
  limited(`%${Array.from(text, character => escaped(character, literal)).join('%')}%`);

/** A condition that is true when any of the columns matches the pattern. */
export const anyLike = (columns: readonly string[], pattern = '?', ending = "ESCAPE '\\'") =>
  `(${columns.map(column => `${column} LIKE ${pattern} ${ending}`).join(' OR ')})`;
