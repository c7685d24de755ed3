import type { MentionMap } from './contents';

/** The key of a mention of all members, and their id among the members. */
export const EVERYBODY = '10';

/** Finds "@" and one of these keys, which is the group `key`; the same digits elsewhere are words. */
export const mentionPattern = (keys: readonly string[]) =>
  `@(?<key>${keys.map(key => key.replace(/\W/g, '\\$&')).join('|') || '(?!)'})(?!\\w)`;

/** The text with names in place of the keys that stand for its mentions. A key whose person `nameOf` doesn't name stays. */
export function withNames(
  text: string,
  mentions: MentionMap | null | undefined,
  allMembers: string,
  nameOf: (id: string) => string | null | undefined,
) {
  const keys = Object.keys(mentions ?? {});
  if (!keys.length) return text;
  return text.replace(new RegExp(mentionPattern(keys), 'g'), (mention, key: string) => {
    const name = key === EVERYBODY ? allMembers : nameOf(String(mentions?.[key]));
    return typeof name === 'string' ? `@${name}` : mention;
  });
}
