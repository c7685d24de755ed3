import { lightAppCenter } from '../../shared/records';
import { database } from './database';
import { logger } from './logger';
import { AppCenterApi, type CommonAppRef } from './servers';

/** The tenant's light apps, from the server or as they were stored last. */
export const AppCenterService = {
  async getAppCenterData() {
    const data = await AppCenterApi.getAppCenterData();
    await database
      .execute('saveLightAppCenterData', data)
      .catch(error => logger.error('the apps are not stored', error));
    return data;
  },
  /** Perhaps an earlier version has stored it. */
  getLocalAppCenterData: async () => lightAppCenter(await database.execute('findLightAppCenterData')),

  /** The user's own choice, in their order. */
  async getCommonAppList(): Promise<CommonAppRef[]> {
    const [stored] = await AppCenterApi.getCommonAppList();
    return stored?.value ?? [];
  },
  updateCommonAppList: AppCenterApi.updateCommonAppList,
};
