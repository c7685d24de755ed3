/*
 * Merges the text files into one flat table and splits it into one table of plain strings for each
 * language. The keys and the values that a text accepts are derived from the same object, so a new
 * entry in a spread file is known to the lookups without further registration. Spreading lets a
 * later file replace an equal key of an earlier one without an error, so keys must be unique
 * across the files.
 */
import { desktop } from '../../desktop/page';
import type { AppLocale } from '../../shared/records';
import { apps } from './texts/apps';
import { common } from './texts/common';
import { composer } from './texts/composer';
import { contacts } from './texts/contacts';
import { conversations } from './texts/conversations';
import { drive } from './texts/drive';
import { emoji } from './texts/emoji';
import { frame } from './texts/frame';
import { history } from './texts/history';
import { messages } from './texts/messages';
import { network } from './texts/network';
import { passwords } from './texts/passwords';
import { serviceChannels } from './texts/serviceChannels';
import { settings } from './texts/settings';
import { signin } from './texts/signin';

/**
 * Read once when the module loads, so the two page addresses stay fixed afterwards.
 */
const { policyUrl } = desktop.facts.settings;
/** Empty if the deployment names no policy server: then there is no page to open. */
const policyPage = (name: string) => policyUrl && `${policyUrl}/resource/view/${name}.html`;

/** All texts of the screens by their keys. */
const texts = {
  ...common,
  ...frame,
  ...network,
  ...signin,
  ...passwords,
  ...settings,
  ...conversations,
  ...serviceChannels,
  ...messages,
  ...composer,
  ...emoji,
  ...contacts,
  ...drive,
  ...history,
  ...apps,
  privacyUrl: { zh: policyPage('tessaly_v2_policy'), en: policyPage('tessaly_v2_policy') },
  serviceUrl: { zh: policyPage('tessaly_v2_service'), en: policyPage('tessaly_v2_service_en') },
} satisfies Record<string, { zh: string; en: string }>;

export type MessageKey = keyof typeof texts;
export type MessageTable = Readonly<Record<MessageKey, string>>;

/**
 * The cast is needed because `Object.fromEntries` forgets the exact keys; it holds because every
 * key of `texts` is carried over.
 */
const table = (language: 'zh' | 'en') =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text[language]])) as MessageTable;

/**
 * Built once, on loading; changing the language only picks the other table.
 */
export const localeMessageTables: Readonly<Record<AppLocale, MessageTable>> = {
  'zh-CN': table('zh'),
  'en-US': table('en'),
};

/**
 * Takes the first place and then searches the rest: "({chatCount}/{chatCountLimit})" gives
 * "chatCount" | "chatCountLimit". This needs the literal types that `as const` keeps in the text
 * files.
 */
type Names<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}` ? Name | Names<Rest> : never;
/** The values that the key's text has a place for. */
export type Values<Key extends MessageKey> = {
  /**
   * Derived from the English text alone, so the Chinese one must have the same places. Each value
   * is optional: leaving one out compiles, and the text then shows its braces.
   */
  readonly [Name in Names<(typeof texts)[Key]['en']>]?: string | number | null;
};
