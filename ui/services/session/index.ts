import * as configs from './configs';
import * as devices from './devices';
import * as enterprise from './enterprise';
import * as identity from './identity';
import * as passport from './passport';
import * as renewal from './renewal';
import * as route from './route';
import * as signOut from './signOut';
import * as start from './start';
import { session, setSession } from './state';
import * as tenant from './tenant';
import * as tokens from './tokens';

export type { TenantConfig, UserConfig } from './configs';
export type { DeviceRegisterForm } from './devices';
export type {
  ClientConfig,
  ContactServiceCategory,
  DeviceRegisterInfo,
  DeviceState,
  QrLoginState,
  UpgradeCheckResult,
} from './endpoints';
export { PCErorr } from './enterprise';
export type { BoundEnterpriseInfo } from './state';
export type { LoginType, TokenRequestError } from './tokens';
export { type SessionView, useSession } from './useSession';

/** All that a page knows and does about the signed-in user: the fields of `session`, and every operation on them. */
export const AouthorizationManager = Object.assign(session, {
  setSession,
  ...identity,
  ...configs,
  ...route,
  ...tokens,
  ...renewal,
  ...passport,
  ...tenant,
  ...devices,
  ...enterprise,
  ...signOut,
  ...start,
});
