/** The characters of a name without the parts in brackets and the number at its end. */
const bare = (name: string) => [
  ...name
    .replace(/[(（][^()（）]*[)）]/g, '')
    .replace(/\d+$/, '')
    .trim(),
];

/** The letter that stands for an enterprise. */
export const firstLetter = (name = '') => bare(name)[0] ?? [...name].at(-1);
/** The letter that stands for a person: the last one, since the family name comes first. */
export const lastLetter = (name = '') => bare(name).at(-1) ?? [...name].at(-1);
