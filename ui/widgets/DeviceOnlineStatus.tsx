import type { MouseEvent, Ref } from 'react';
import './DeviceOnlineStatus.css';

interface DeviceOnlineStatusProps {
  /** 1 online, 0 offline, anything else unknown. */
  pcDeviceStatus?: number;
  mobileDeviceStatus?: number;
  setRef?: Ref<HTMLSpanElement>;
  onClick?: (event: MouseEvent) => void;
  onContextMenu?: (event: MouseEvent) => void;
}

const LOOKS: Record<number, string> = { 0: 'offline', 1: 'online' };

/** Two dots, the left one for a colleague's desktop, the right one for the phone. */
export function DeviceOnlineStatus({
  pcDeviceStatus = -1,
  mobileDeviceStatus = -1,
  setRef,
  ...clicks
}: DeviceOnlineStatusProps) {
  const dots = Object.entries({ desktop: LOOKS[pcDeviceStatus], mobile: LOOKS[mobileDeviceStatus] });
  if (!dots.some(([, look]) => look)) return null;
  return (
    <span className="device-online-status" ref={setRef} {...clicks}>
      {dots.map(
        ([device, look]) => look && <i key={device} className={`device-dot device-dot-${device} device-${look}`} />,
      )}
    </span>
  );
}
