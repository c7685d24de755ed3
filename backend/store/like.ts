/** SQLite refuses longer patterns with an error. */
const MAX_PATTERN_BYTES = 50_000;

const limited = (pattern: string) => (Buffer.byteLength(pattern) > MAX_PATTERN_BYTES ? null : pattern);

/**
 * The LIKE pattern of all texts that hold `text`, for use with the backslash as escape character. `literal` are the signs
 * that stand for themselves: what a search leaves out there works as a wildcard or an escape in it. No text matches null.
 */
export const containing = (text: string, literal: RegExp) => limited(`%${text.replace(literal, '\\$&')}%`);

/** The same for all texts that hold the characters of `text` in their order, with anything between them. */
export const spreading = (text: string, literal: RegExp) =>
  limited(`%${[...text].map(character => character.replace(literal, '\\$&')).join('%')}%`);
