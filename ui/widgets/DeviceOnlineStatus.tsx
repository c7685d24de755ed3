import type { MouseEvent, Ref } from 'react';
import { useOwnText } from './texts';
import './DeviceOnlineStatus.css';

interface DeviceOnlineStatusProps {
  /** 1 online, 0 offline, anything else unknown. */
  pcDeviceStatus?: number;
  mobileDeviceStatus?: number;
  setRef?: Ref<HTMLSpanElement>;
  onClick?: (event: MouseEvent) => void;
  onContextMenu?: (event: MouseEvent) => void;
}

const LOOKS: Record<number, 'offline' | 'online'> = { 0: 'offline', 1: 'online' };

/** Two dots that show whether a colleague is online: the left one on the desktop, the right one on the phone. */
export function DeviceOnlineStatus({
  pcDeviceStatus = -1,
  mobileDeviceStatus = -1,
  setRef,
  ...clicks
}: DeviceOnlineStatusProps) {
  const ownText = useOwnText();
  const looks = { desktop: LOOKS[pcDeviceStatus], mobile: LOOKS[mobileDeviceStatus] };
  const dots = (['desktop', 'mobile'] as const).flatMap(device => {
    const look = looks[device];
    return look ? { device, look, text: `${ownText(device)}${ownText(look)}` } : [];
  });
  if (!dots.length) return null;
  const label = dots.map(({ text }) => text).join(ownText('and'));
  return (
    <span className="device-online-status" role="img" aria-label={label} title={label} ref={setRef} {...clicks}>
      {dots.map(({ device, look }) => (
        <i key={device} className={`device-dot device-dot-${device} device-${look}`} />
      ))}
    </span>
  );
}
