import { expect, test } from 'vitest';
import type { Store } from '../store';
import { OwnSites } from './ownSites';

test.each([
  ['https://apps.test', true],
  ['https://apps.test/of?any=path', true],
  ['https://old.test', true], // named by http
  ['http://apps.test', false],
  ['https://apps.test:8443', false],
  ['https://apps.test@evil.test/', false],
  ['https://evil.test/?https://apps.test', false],
  ['null', false],
  ['', false],
])('%s is the enterprise’s: %s', async (address, isOwn) => {
  const store = {
    findLightAppCenterData: async () => ({ categories: [{ appList: [{ uri: 'https://apps.test/a', uri_pc: '' }] }] }),
    findMainTabMenus: async () => ({ tabs: [{ uri: 'http://old.test' }, { uri: 'native://drive' }] }),
    getSysConfig: async () => ({ WebAssistantAddress: null }),
  } as unknown as Store;
  const session = { serverUrls: [], currentEnterprise: 1 };
  const sites = new OwnSites({ store }, session, { pages: {} } as never);
  expect(await sites.has(address)).toBe(isOwn);
  sites.name('https://sign-in.test/?to=app');
  expect(await sites.has('https://sign-in.test')).toBe(true);
  session.currentEnterprise = 2;
  expect(await sites.has('https://sign-in.test')).toBe(false);
});
