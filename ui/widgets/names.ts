/** The characters of a name without its bracketed parts and the number at its end. */
const bare = (name: string) => [
  ...name
    .replace(/[(（][^()（）]*[)）]/g, '')
    .replace(/\d+$/, '')
    .trim(),
];

/** Stands for an enterprise. */
export const firstLetter = (name = '') => bare(name)[0] ?? [...name].at(-1);
/** Stands for a person, whose family name comes first. */
export const lastLetter = (name = '') => bare(name).at(-1) ?? [...name].at(-1);
