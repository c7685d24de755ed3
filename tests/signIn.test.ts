/*
 * One account is followed through signing in, the end of the program, a second start and signing
 * out. Between the two starts, the files in the program's home are searched for the password and
 * the tokens. The second start is slowed down, so that its loading view can be measured. The tests
 * of the page and of the files belong together: the password must be offered again at the end
 * although no file shows it.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import type { PageDesktop } from '../desktop/page';
import { startWithPlatform, waitFor } from '../testing/program';
import { signInByHand } from '../testing/signIn';

declare const tessaly: PageDesktop;

const { platform, program, stop } = await startWithPlatform();
afterAll(stop);

/** Empty if the file is gone: the browser still deletes files for a moment. */
function read(file: string) {
  try {
    return readFileSync(file);
  } catch {
    return '';
  }
}

/** Files of the program and its browser that contain one of the texts. */
const filesWith = (texts: string[]) =>
  readdirSync(program.home, { recursive: true, withFileTypes: true })
    .filter(entry => entry.isFile())
    .map(entry => join(entry.parentPath, entry.name))
    .filter(file => texts.some(text => read(file).includes(text)));

/** The share of a page's pixels that differ from its background. */
async function inkOf(page: Page) {
  // Arguments for the page have to be serializable, so the picture's bytes travel as a plain array
  // of numbers.
  const picture = [...(await page.screenshot())];
  return page.evaluate(async picture => {
    const image = await createImageBitmap(new Blob([new Uint8Array(picture)]));
    const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d') as OffscreenCanvasRenderingContext2D;
    canvas.drawImage(image, 0, 0);
    // Seen as 32-bit numbers, the four channels of a pixel are compared in one step.
    const pixels = new Uint32Array(canvas.getImageData(0, 0, image.width, image.height).data.buffer);
    // The top left pixel stands for the background. In a picture of 1000 by 800 pixels, a share of
    // 0.01 would be 8,000 pixels.
    return pixels.filter(pixel => pixel !== pixels[0]).length / pixels.length;
  }, picture);
}

test('a person signs in, is known at the next start, signs out, and leaves no secret to read', async () => {
  const [account] = platform.accounts;
  const { login, password, name, enterprises } = account;
  let page = await program.page('main');
  await signInByHand(page, account, 1);
  await page.getByRole('button', { name: enterprises[1].name, pressed: true }).waitFor();

  const { access_token = '', refresh_token = '' } = (await page.evaluate(() => tessaly.call('oauth'))) ?? {};
  // An empty text would be found in any file and make the search below meaningless.
  expect(refresh_token).toBeTruthy();
  program.child.kill();
  await program.ended;
  // The login has to be found, which proves that the search reaches the files where the program
  // keeps its data.
  expect(filesWith([login])).not.toEqual([]);
  // The token is searched without its prefix, because it could be stored alone.
  expect(filesWith([password, refresh_token, access_token.replace('Bearer ', '')])).toEqual([]);

  // Holds one answer back for three seconds, so that the loading view stays long enough to be
  // looked at.
  await platform.control.misbehave('POST /api/mdm/v3.0/mdm/check_state', { delayMs: 3000, times: 1 });
  program.start();
  page = await program.page('main');
  await page.locator('.loading-view').waitFor();
  expect(await inkOf(page)).toBeLessThan(0.01); // only a small turning sign in the middle
  await page.getByRole('button', { name, exact: true }).click();
  await page.getByRole('button', { name: '退出登录' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  // Signing out ends this browser. Only then is the page fetched again, or the old one might be
  // found.
  await waitFor('the end of the session', () => !page.context().browser()?.isConnected());
  page = await program.page('main');
  await expect.poll(() => page.getByLabel('请输入密码').inputValue()).toBe(password);
});
