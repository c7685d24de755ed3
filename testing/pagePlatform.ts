import { requestForPage } from '../backend/http';
import { memoryPage } from '../desktop/page/memory.fixture';
import type { HttpRequest } from '../shared/records';
import { type PlatformOptions, startPlatform } from './platform';

/** A platform of its own for the page of a test, whose requests go out as the program's do. */
export async function startPlatformForPage(options?: PlatformOptions) {
  const platform = await startPlatform(options);
  Object.assign(memoryPage.page.facts.settings, platform.settings.pages);
  memoryPage.answer('http-request', request => requestForPage(request as HttpRequest));
  return platform;
}
