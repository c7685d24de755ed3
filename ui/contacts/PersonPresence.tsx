import { usePresence } from '../services/people';
import { useAppState } from '../store';
import { DeviceOnlineStatus } from '../widgets/DeviceOnlineStatus';

/** The devices on which a person is online, if the enterprise shows that. */
export function PersonPresence({ id }: { id: string }) {
  const isAllowed = useAppState(({ chat }) => chat.configInfo?.EnableUserDeviceStatus);
  return <DeviceOnlineStatus {...usePresence(isAllowed ? id : undefined)} />;
}
