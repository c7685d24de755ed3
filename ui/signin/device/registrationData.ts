import { alertManager } from '../../services/alertManager';
import { type DeviceRegisterInfo, getDeviceRegisterInfo } from '../../services/session';
import type { TextLookup } from '../../texts';

/** The user has to give up another device before this one can be registered. */
export const isDeviceListDue = ({ render_view }: DeviceRegisterInfo) => render_view === 'mdm/unbind';

/** What registering this machine takes; nothing where the server asks for no page, or says why it can't. */
export async function findRegistration(text: TextLookup) {
  try {
    const info = await getDeviceRegisterInfo();
    return info && (isDeviceListDue(info) || info.render_view?.includes('mdm/register')) ? info : undefined;
  } catch (error) {
    alertManager.alert(text('requestError', { message: (error as Error).message }), 'error');
    return undefined;
  }
}
