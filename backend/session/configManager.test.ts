import { expect, test } from 'vitest';
import type { DeploymentSettings } from '../../shared/records';
import { ConfigManager } from './configManager';

test('the session is held for every window, and a refused renewal leaves the profile', () => {
  const manager = new ConfigManager({ server: 'chat.test' } as DeploymentSettings);
  expect(manager.oauth()).toEqual({});
  const norvale = { id: 3, name: 'Norvale' };
  const userProfile = { id: 7, enterprise: norvale, enterprises: [norvale] };
  const entry = (base_url: string) => ({ service_name: '', base_url });
  manager.init({
    userProfile,
    access_token: 'Bearer a',
    refresh_token: 'r',
    tokenCreationDate: 1,
    tokenExpiresIn: 2,
    did: 'd',
    currentEnterprise: '',
    route: {
      passport: entry('http://passport.test'),
      chat: entry('http://chat.test:81/rest'),
      clientRegistry: entry('http://registry.test/v1'),
    },
  });
  expect(manager).toMatchObject({
    currentEnterprise: 3,
    socketServer: 'http://chat.test:81/api/v1',
    clientRegistryServer: 'http://registry.test/v1/client',
  });
  expect(manager.pageConfig()).toMatchObject({
    serverPath: 'https://chat.test',
    token: 'Bearer a',
    profile: userProfile,
  });
  manager.clearToken();
  expect(manager.oauth()).toEqual({ profile: userProfile });
});
