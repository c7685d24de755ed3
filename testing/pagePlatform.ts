import { encryptRSA } from '../backend/shell/passwords';
import { Renewals } from '../backend/shell/renewals';
import { memoryPage } from '../desktop/page/memory.fixture';
import type { HttpRequest } from '../shared/records';
import { type PlatformOptions, startPlatform } from './platform';

/** A practice platform for the test of a page. The page's requests are sent as in the program. */
export async function startPlatformForPage(options?: PlatformOptions) {
  const platform = await startPlatform(options);
  Object.assign(memoryPage.page.facts.settings, platform.settings.pages);
  const at = (key: string) => ({ store: 'encryptionConfig', key }) as const;
  const renewals = new Renewals({
    get: key => memoryPage.page.callNow('getSetting', at(key)),
    set: (key, value) => memoryPage.page.callNow('setSetting', { ...at(key), value }),
  });
  memoryPage.answer('httpRequest', request => renewals.request(request as HttpRequest));
  memoryPage.answer('encryptRSA', data => encryptRSA(data as Parameters<typeof encryptRSA>[0]));
  return platform;
}
