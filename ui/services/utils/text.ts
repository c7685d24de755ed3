import { logger } from '../logger';

const ADDRESS = /^(?:https?:\/\/)?(?:[a-z\d]+(?:-[a-z\d]+)?\.)+[a-z]{2,6}(?::\d+)?(?:[/?#][\s\S]*)?$/i;
/** Whether the whole text is a web address, with or without its scheme. */
export const checkUrl = (text: string) => ADDRESS.test(text);

/** As much of a text as anybody sees in a line or two: laid out whole, a very long one would hold up the window. */
export const beginningOf = (text: string) => text.slice(0, 1000);

/** Each pattern stops at the next character of its own kind, so that hostile text costs no more than its length. */
const MARKDOWN: [mark: RegExp, text: string][] = [
  [/\[([^[\]]+)\]\((?:[^()]|\([^()]*\))+\)/g, '$1'],
  [/^[^\S\n]*(?:\d+\.|[-*+])[^\S\n]+/gm, ''],
  [/^#+[^\S\n]+/gm, ''],
  [/[*_]/g, ''],
  [/```[\s\S]*?```/g, ''],
  [/`([^`]+)`/g, '$1'],
];

/** The plain words of a Markdown text. */
export function stripMarkdown(text: string | undefined) {
  const words = MARKDOWN.reduce((left, [mark, plain]) => left.replace(mark, plain), text ?? '');
  const tagsEnd = words.lastIndexOf('>') + 1; // beyond it no "<" opens a tag, and looking for one would take ever longer
  return (words.slice(0, tagsEnd).replace(/<[^>]*>/g, '') + words.slice(tagsEnd)).replace(/\n{3,}/g, '\n\n').trim();
}

/** Keeps the first three and the last four characters. */
export function formatPhoneNumber<Phone>(phone: Phone) {
  if (typeof phone === 'string' && phone.length >= 7)
    return phone.slice(0, 3) + '*'.repeat(phone.length - 7) + phone.slice(-4);
  logger.warn('utils/formatPhoneNumber:手机号格式化失败');
  return phone;
}

/** The order of names in lists: Chinese ones by their sounds, numbers by their size. */
export const compareNames = new Intl.Collator('zh-CN', { numeric: true }).compare;
