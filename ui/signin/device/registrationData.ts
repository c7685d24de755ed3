import { alertManager } from '../../services/alertManager';
import { type DeviceRegisterInfo, getDeviceRegisterInfo } from '../../services/session';
import type { TextLookup } from '../../texts';

/** Whether the user has to remove another device before this one can be registered. */
export const isDeviceListDue = ({ render_view }: DeviceRegisterInfo) => render_view === 'mdm/unbind';

/**
 * What the user has to fill in to register this machine. Undefined if the server asks for no form, or refuses, which
 * the user is told.
 */
export async function findRegistration(text: TextLookup) {
  try {
    const info = await getDeviceRegisterInfo();
    return info && (isDeviceListDue(info) || info.render_view?.includes('mdm/register')) ? info : undefined;
  } catch (error) {
    alertManager.alert(text('requestError', { message: (error as Error).message }), 'error');
    return undefined;
  }
}
