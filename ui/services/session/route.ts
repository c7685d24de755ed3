import { type Enterprise, type Route, routeKeys } from '../../../shared/records';
import { getMyLocalTenantConfig } from './configs';
import { findEnterprise, getBindedUrl, getCurrentEnterprise } from './identity';
import { session } from './state';

/** The enterprise's own passport, which renews its members' tokens. */
export const getUpgradePassport20BaseUrl = (enterprise?: Enterprise) =>
  enterprise?.clusters?.findLast(({ service_name }) => service_name === 'com.norvale.passport')?.base_url;

export const getCurrentTenantPassportBaseUrl = () =>
  (session.profile && getMyLocalTenantConfig().passport20BaseUrl) || getBindedUrl();

/** The servers of one of the user's enterprises. */
export function getRoute(id: Enterprise['id'] = getCurrentEnterprise()): Route {
  const clusters = findEnterprise(id)?.clusters ?? [];
  const servers = clusters.flatMap(cluster =>
    Object.hasOwn(routeKeys, cluster.service_name) ? [[routeKeys[cluster.service_name], cluster]] : [],
  );
  return { passport: { base_url: getCurrentTenantPassportBaseUrl() }, ...Object.fromEntries(servers) };
}
