import { EVERYBODY } from '../../../shared/records';

interface Member {
  id?: string | number | null;
  name?: string | null;
  display?: string | null;
  name_global?: string | null;
  pinyin?: string | null;
}

/** The people in one of whose names the text stands as it was typed. */
export const getSearchGroupMembers = <M extends Member>(members: (M | null | undefined)[] | undefined, text: string) =>
  members?.filter(
    (member): member is M =>
      Boolean(member) &&
      String(member?.id) !== EVERYBODY &&
      [member?.name, member?.display, member?.name_global, member?.pinyin].some(name => name?.includes(text)),
  );

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#'];

/** Groups by the first letter of a field; everything that has none comes last, under "#", a group that is always there. */
export function dataLetterSort<Item>(list: Item[], field: keyof Item) {
  if (!list.length) return [];
  const groups: Record<string, Item[]> = { '#': [] };
  for (const item of list) {
    const first = String(item[field] ?? '')
      .charAt(0)
      .toUpperCase();
    (groups[/^[A-Z]$/.test(first) ? first : '#'] ??= []).push(item); // "ß" becomes "SS"
  }
  return LETTERS.flatMap(letter => (groups[letter] ? { letter, list: groups[letter] } : []));
}
