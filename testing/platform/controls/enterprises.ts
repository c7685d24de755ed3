/*
 * Adjusts what an enterprise offers its clients, such as badges, configuration, tabs and
 * visibility, and which new version of the app the house announces.
 */
import { setBadge } from '../appCenter';
import type { EnterpriseControl } from '../control';
import type { House } from '../house';
import type { Names } from './names';

export const enterpriseControl = (house: House, names: Names): EnterpriseControl => ({
  setBadge: async (who, app, count, enterprise) =>
    setBadge(house, names.enterprise(enterprise), names.person(who), app, count),
  // `config` is merged key by key, while the other parts replace the old value whole and are left
  // alone when missing.
  setUp: async ({ config, clientConfig, tabs, visibility }, enterpriseId) => {
    const enterprise = names.enterprise(enterpriseId);
    Object.assign(enterprise.config, config);
    if (clientConfig) enterprise.clientConfig = clientConfig;
    if (tabs) enterprise.tabs = tabs;
    // Stamped with the world's clock, so the change carries its own time.
    if (visibility) enterprise.visibility = { ...visibility, changedAt: house.world.now() };
  },
  // A string is a folder to publish, which yields the version and notes; an object brings them
  // itself. Publishing comes first, so a failure leaves the announced version untouched. The
  // status is 2 only for an object with `isRequired`.
  publishRelease: async release => {
    if (typeof release !== 'string') await house.releases.publish(release);
    const { version, notes = '' } = typeof release === 'string' ? await house.releases.publishFolder(release) : release;
    const statusCode = typeof release !== 'string' && release.isRequired ? 2 : 1;
    const upgradeUrl = `${house.address('updates')}/`;
    house.newVersion = { statusCode, latestVersion: version, changelog: notes, upgradeUrl };
  },
  offerVersion: async version => void (house.newVersion = version),
});
