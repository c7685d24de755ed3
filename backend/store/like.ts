/** SQLite refuses longer patterns with an error. */
const MAX_PATTERN_BYTES = 50_000;

const limited = (pattern: string) => (Buffer.byteLength(pattern) > MAX_PATTERN_BYTES ? null : pattern);
const escaped = (text: string, literal?: RegExp) => (literal ? text.replace(literal, '\\$&') : text);

/**
 * The LIKE pattern of all texts that hold `text`. `literal` are the signs that stand for themselves, with the backslash as
 * the escape character: which ones differs between the searches. Null, which no text is like, for a keyword of many pages.
 */
export const containing = (text: string, literal?: RegExp) => limited(`%${escaped(text, literal)}%`);

/** The same for all texts that hold the characters of `text` in their order, whatever is between them. */
export const spreading = (text: string, literal?: RegExp) =>
  limited(`%${Array.from(text, character => escaped(character, literal)).join('%')}%`);

/** The condition that any of the columns is like the pattern. */
export const anyLike = (columns: readonly string[], pattern = '?', ending = "ESCAPE '\\'") =>
  `(${columns.map(column => `${column} LIKE ${pattern} ${ending}`).join(' OR ')})`;
