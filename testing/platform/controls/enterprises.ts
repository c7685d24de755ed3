import type { EnterpriseControl } from '../control';
import type { House } from '../house';
import { badgesOf, deskOf } from '../world';
import type { Names } from './names';

export const enterpriseControl = (house: House, names: Names): EnterpriseControl => ({
  setBadge: async (who, app, count, enterpriseId) => {
    const enterprise = names.enterprise(enterpriseId);
    const person = names.person(who);
    const desk = deskOf(enterprise, person);
    desk.badges[app] = count;
    house.clients.push(enterprise, new Set([person.id]), 'put', '/unread-count', { content: badgesOf(desk) });
  },
  setUp: async ({ config, clientConfig, tabs, visibility }, enterpriseId) => {
    const enterprise = names.enterprise(enterpriseId);
    Object.assign(enterprise.config, config);
    if (clientConfig) enterprise.clientConfig = clientConfig;
    if (tabs) enterprise.tabs = tabs;
    if (visibility) enterprise.visibility = { ...visibility, changedAt: house.world.now() };
  },
  offerVersion: async version => void (house.newVersion = version),
});
