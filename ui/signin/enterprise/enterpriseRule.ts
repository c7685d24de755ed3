import type { Enterprise, UserProfile } from '../../../shared/records';
import { LocalStoreManager } from '../../services/stores/localStoreManager';

/**
 * The enterprise that a sign-in enters: the one of the last time, or the only one. Otherwise the user has to choose.
 */
export function checkShowMultiEnterprise({ enterprise, enterprises = [] }: UserProfile): {
  isShowMultiEnterprise: boolean;
  defaultEnterprise?: Enterprise;
} {
  if (enterprises.length < 2) return { isShowMultiEnterprise: false, defaultEnterprise: enterprise ?? enterprises[0] };
  const last = LocalStoreManager.getUserLastSelectedEnterpriseId();
  const defaultEnterprise = enterprises.find(({ id }) => String(id) === String(last));
  return { isShowMultiEnterprise: !defaultEnterprise, defaultEnterprise };
}
