import type { Page } from 'playwright-core';

/** Clicks a button. If several have this name, it is the last one, which is in front. */
export const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();

/** Shows the page of another tab. */
export const goTo = (page: Page, tab: string) => page.locator('.nav-tab').getByText(tab, { exact: true }).click();

/** Opens a conversation of the list. */
export const openChat = (page: Page, title: string) => page.locator(`.channel-row[title="${title}"]`).click();

/** Writes into the open conversation. */
export async function say(page: Page, text: string) {
  await page.getByRole('textbox', { name: '在此输入消息' }).click();
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

/** The open conversation's messages with these words. */
export const messages = (page: Page, text: string) => page.locator('.message').filter({ hasText: text });
