// @vitest-environment node
import { type Browser, chromium, type Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findChromium } from '../../../desktop/browser/chromium';
import type { ConversationPage } from './ChatContent.fixture';

declare const conversation: ConversationPage;

let server: ViteDevServer;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  server = await createServer({ server: { port: 0 } });
  await server.listen();
  browser = await chromium.launch({ executablePath: findChromium() });
  page = await browser.newPage({ viewport: { width: 800, height: 600 } });
  // The page is built now, which takes long.
  await page.goto(`${server.resolvedUrls?.local[0]}messages/pane/ChatContent.test.html`, { timeout: 55_000 });
  await page.locator('#message-m449').waitFor();
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** The numbers of the messages in the page, in their order. */
const numbers = () =>
  page.evaluate(() => [...document.querySelectorAll('.message')].map(row => Number(row.id.replace(/\D/g, ''))));
/** The first visible message, and its distance from the upper edge. */
const look = () =>
  page.evaluate(() => {
    const rows = [...document.querySelectorAll('.message')];
    const row = rows.find(row => row.getBoundingClientRect().top >= 0) as Element;
    return { id: row.id, top: Math.round(row.getBoundingClientRect().top) };
  });
const topOf = (id: string) =>
  page.evaluate(id => Math.round(document.getElementById(id)?.getBoundingClientRect().top ?? Number.NaN), id);
const below = () =>
  page.evaluate(() => {
    const { scrollHeight, clientHeight, scrollTop } = document.querySelector('.message-pane') as Element;
    return Math.round(scrollHeight - clientHeight - scrollTop);
  });
const write = (from?: string) => page.evaluate(from => conversation.write(from), from);
const scroll = (y: number) => page.evaluate(y => document.querySelector('.message-pane')?.scrollBy(0, y), y);

test('one reads back to the beginning and forth again without a gap, and nothing moves while more arrives', async () => {
  for (const [step, end] of [
    [-1500, 0],
    [1500, 449],
  ] as const) {
    let held = await numbers();
    while (!held.includes(end)) {
      await scroll(step);
      const before = await look();
      await page.waitForTimeout(30);
      expect(Math.abs((await topOf(before.id)) - before.top)).toBeLessThan(2);
      held = await numbers();
      expect(held).toEqual(held.map((_, at) => (held[0] ?? 0) + at));
      expect(held.length).toBeLessThanOrEqual(300);
    }
  }
  await scroll(1_000_000);
  await expect.poll(below).toBe(0);
});

test('who reads further up stays there, is told how much has come, and is led to the first of it', async () => {
  await scroll(-3000);
  await page.waitForTimeout(100);
  const before = await look();
  const first = await write('8');
  for (let count = 1; count < 12; count++) await write('8');
  await page.evaluate(number => conversation.recall(number), first - 5);
  const notice = page.getByRole('button', { name: '12 条新消息' });
  await notice.waitFor();
  expect(await look()).toEqual(before);

  await notice.click();
  await expect.poll(() => topOf(`message-m${first}`)).toBe(80);
  await notice.click();
  await expect.poll(below).toBe(0);
  await expect.poll(() => notice.count()).toBe(0);
});

test('who is at the end stays there, whoever writes; one’s own message leads there from everywhere', async () => {
  const newest = await write('8');
  await expect.poll(numbers).toContain(newest);
  expect(await below()).toBe(0);
  await page.setViewportSize({ width: 400, height: 600 });
  await expect.poll(below).toBe(0);
  await page.setViewportSize({ width: 800, height: 600 });
  await scroll(-1500);
  await write();
  await expect.poll(below).toBe(0);
});

test('Tab leads past the messages, and the arrows to each of them, also out of what can be pressed there', async () => {
  const press = async (key: string) => {
    await page.keyboard.press(key);
    return page.evaluate(() => document.activeElement?.closest('.message')?.id);
  };
  const [previous, last] = (await numbers()).slice(-2).map(number => `message-m${number}`);
  await page.locator('.message-pane').focus();
  expect(await press('Tab')).toBeUndefined();
  await page.locator('.message-pane').focus();
  expect([await press('ArrowUp'), await press('ArrowUp')]).toEqual([last, previous]);
  await page.locator('.avatar').last().focus();
  expect([await press('ArrowUp'), await press('ArrowUp')]).toEqual([last, previous]);
  expect([await press('Shift+Tab'), await press('Tab')]).toEqual([undefined, undefined]);

  // Who comes back from below stops at the box, whatever can be pressed in the messages. In one of them Tab goes on.
  await page.evaluate(() => {
    const below = document.createElement('button');
    document.body.append(below);
    below.focus();
  });
  expect(await press('Shift+Tab')).toBeUndefined();
  expect(await page.locator('.message-pane:focus').count()).toBe(1);
  expect([await press('ArrowUp'), await press('Tab'), await press('Tab')]).toEqual([last, last, undefined]);
});
