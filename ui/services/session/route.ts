import { type Enterprise, type Route, routeKeys } from '../../../shared/records';
import { getMyLocalTenantConfig } from './configs';
import { findEnterprise, getBoundUrl, getCurrentEnterprise } from './identity';
import { session } from './state';

/** The enterprise's own passport, which renews its members' tokens. */
export const getUpgradePassport20BaseUrl = (enterprise?: Enterprise) =>
  enterprise?.clusters?.findLast(({ service_name }) => service_name === 'com.norvale.passport')?.base_url;

/** By enterprise, as it was stored last: clearing all caches ends in a sign-out there, with nothing stored any more. */
const passports = new Map<string, string>();
export function getCurrentTenantPassportBaseUrl() {
  if (!session.profile) return getBoundUrl();
  const enterprise = String(getCurrentEnterprise());
  const stored = getMyLocalTenantConfig().passport20BaseUrl;
  if (stored) passports.set(enterprise, stored);
  return stored || passports.get(enterprise) || getBoundUrl();
}

/** The servers of one of the user's enterprises. */
export function getRoute(id: Enterprise['id'] = getCurrentEnterprise()): Route {
  const clusters = findEnterprise(id)?.clusters ?? [];
  const servers = clusters.flatMap(cluster =>
    Object.hasOwn(routeKeys, cluster.service_name) ? [[routeKeys[cluster.service_name], cluster]] : [],
  );
  return { passport: { base_url: getCurrentTenantPassportBaseUrl() }, ...Object.fromEntries(servers) };
}
