/*
 * Tests the message tables and the ways to read them: `format` alone, `storedText` outside
 * components, and `useText` under `LocaleProvider`. The language comes from `localStorage` or,
 * failing that, from `desktop.facts`, both shared by the tests, so `afterEach` puts them back.
 */
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { desktop } from '../../desktop/page';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { format, LocaleProvider, localeMessageTables, type MessageKey, storedText, useText } from '.';

const { 'zh-CN': chinese, 'en-US': english } = localeMessageTables;

it('keeps each key in one file, with the same placeholders in both languages', () => {
  // The glob finds new text files by itself; one that isn't spread into the tables makes the
  // comparison fail.
  const files = import.meta.glob<Record<string, object>>('./texts/*.ts', { eager: true });
  // From files to their exported tables, and from those to the keys.
  const keys = Object.values(files).flatMap(file => Object.values(file).flatMap(Object.keys));
  // A key in two files appears twice on the left but once in the merged table, so duplicates fail
  // here. The two addresses are added by `tables.ts` itself and stand in no file.
  expect([...keys, 'privacyUrl', 'serviceUrl'].sort()).toEqual(Object.keys(english).sort());

  // Sorted because the languages may name their places in a different order; a text without places
  // gives undefined in both.
  const places = (table: Record<string, string>) =>
    Object.entries(table).map(([key, text]) => [key, text.match(/\{.*?\}/g)?.sort()]);
  expect(places(english)).toEqual(places(chinese));
});

// A missing value leaves the whole text untouched, while null counts as given and becomes empty.
// The value with "$&" must come out literally, which holds because `format` replaces through a
// function.
it.each([
  ['{time} minutes', { time: 3 }, '3 minutes'],
  ['{time} minutes', undefined, '{time} minutes'],
  ['{owner} invited {members}', { owner: 'Ann' }, '{owner} invited {members}'],
  ["{name}'s record of {name}", { name: "$& {name}'s" }, "$& {name}'s's record of $& {name}'s"],
  ['[{name}] ', { name: null, unused: 'x' }, '[] '],
])('formats %j with %j', (text, values, expected) => {
  expect(format(text, values)).toBe(expected);
});

/**
 * The cast makes the language writable for the tests.
 */
const facts = desktop.facts as { locale: string };
const Show = ({ id }: { id: string }) => useText()(id as MessageKey);

afterEach(() => {
  cleanup();
  localStorage.clear();
  facts.locale = 'zh-CN';
});

// "en-GB" shows Chinese because only the exact "en-US" means English. In the last row the chosen
// language wins over the desktop's.
it.each([
  { system: 'en-US', screens: 'OK', toasts: 'OK' },
  { system: 'en-GB', screens: '确定', toasts: '确定' },
  { system: 'zh-CN', chosen: 'en-US', screens: 'OK', toasts: 'OK' },
])('opens a window with $system and $chosen, and follows the settings from there', texts => {
  // Must come before rendering, since `LocaleProvider` reads the stored language only for its
  // first state.
  facts.locale = texts.system;
  if (texts.chosen) localStorage.setItem('lang', texts.chosen);

  const { container } = render(<Show id="sure" />, { wrapper: LocaleProvider });
  expect(container.textContent).toBe(texts.screens);
  expect(storedText('sure')).toBe(texts.toasts);

  // The event changes the provider's state but not `localStorage`; `act` lets the redraw and its
  // effects finish before the checks.
  act(() => memoryPage.emit('changeLocale', { lang: 'en-US' }));
  expect(container.textContent).toBe('OK');
  expect(document.documentElement.lang).toBe('en-US');
  // Going back as well proves a real change even for rows that began in English.
  act(() => memoryPage.emit('changeLocale', { lang: 'zh-CN' }));
  expect(container.textContent).toBe('确定');
});

// An inherited property name must not pass for a text. Without a provider the context's default
// language applies.
it('shows a key that has no text', () => {
  expect(render(<Show id="constructor" />).container.textContent).toBe('constructor');
});
