/**
 * `encodeURIComponent` for what others have written. That one fails for half a character, with which texts end that
 * somebody has cut off.
 */
export const encoded = (text: string | number) => encodeURIComponent(String(text).replace(/\p{Surrogate}/gu, '\ufffd'));
