import { alertManager } from '../../services/alertManager';
import { type DeviceRegisterInfo, getDeviceRegisterInfo } from '../../services/session';
import type { TextLookup } from '../../texts';

/** Whether the user has to remove another device before this one can be registered. */
export const isDeviceListDue = ({ render_view }: DeviceRegisterInfo) => render_view === 'mdm/unbind';

/** What the user has to fill in to register this machine. Without it the user is told why. */
export async function findRegistration(text: TextLookup) {
  try {
    const info = await getDeviceRegisterInfo();
    if (info && (isDeviceListDue(info) || info.render_view?.includes('mdm/register'))) return info;
    alertManager.alert(text('requestFailed'), 'error');
  } catch (error) {
    alertManager.alert(text('requestError', { message: (error as Error).message }), 'error');
  }
  return undefined;
}
