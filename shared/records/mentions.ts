import type { MentionMap } from './contents';

/** Stands for all members, both as the key of a mention and as an id in the list of members. */
export const EVERYBODY = '10';

/** Finds "@" followed by one of these keys, which is the group `key`. The same digits as part of a word don't count. */
export const mentionPattern = (keys: readonly string[]) =>
  `@(?<key>${keys.map(key => key.replace(/\W/g, '\\$&')).join('|') || '(?!)'})(?!\\w)`;

/** Replaces the keys of mentions in a text by names. If `nameOf` doesn't know a person, the key stays. */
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
