import type { AppBadgeData, LightAppCenterData } from '../../../shared/records';
import { get, path, post } from '../http/requests';
import { asks, changes } from './api';

export interface CommonAppRef {
  appID: string;
}

/** The light apps of the tenant, and which of them the user has chosen. */
export const AppCenterApi = {
  ...asks({
    getApplicationBadge: () => get<AppBadgeData>('chat', '/rest/v1/unread-count'),
    /** An address at which the user is signed in already. */
    getSSOUrl: (id: string) => get<{ uri: string }>('tilo', path`/api/mam/v3.0/vexo_sso/app_uri?id=${id}`),
    getAppCenterData: () => post<LightAppCenterData>('tilo', '/api/mam/v3.1/quon_app/appCenterList?version=v3'),
    getCommonAppList: () =>
      get<{ value?: CommonAppRef[] | null }[]>('tilo', '/api/sys/v6.0/config/array?key=DeskSelectedFunctions'),
  }),
  ...changes({
    updateCommonAppList: (apps: readonly CommonAppRef[]) =>
      post('tilo', '/api/sys/v6.0/config/DeskSelectedFunctions', { json: apps, isRepeatable: true }),
  }),
};
