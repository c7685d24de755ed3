import { useEffect } from 'react';
import { forEnterprise } from '../here';
import { Live, useLive } from '../live';
import { logger } from '../logger';
import { ChannelApi, type DeviceOnlineStatus } from '../servers';

/** On which devices somebody is online: 1 yes, 0 no, -1 not known. */
export interface Presence {
  mobileDeviceStatus: number;
  pcDeviceStatus: number;
}

const presence = new Live<Presence>();
/** At most this many people go into one request. */
const BATCH = 50;
/** An answer is good for this long: only then is the server asked about the same person again. */
const FRESH_MS = 60_000;
const askedAt = new Map<string, number>();
let waiting: string[] = [];
forEnterprise(() => {
  waiting = [];
  askedAt.clear();
  presence.clear();
});

function toPresence(devices: DeviceOnlineStatus['deviceStatus']): Presence {
  const statusOf = (type: 'MOBILE' | 'PC') => {
    const status = devices.findLast(({ deviceType }) => deviceType === type)?.onLineStatus;
    return status === 0 || status === 1 ? status : -1;
  };
  return { mobileDeviceStatus: statusOf('MOBILE'), pcDeviceStatus: statusOf('PC') };
}

async function ask() {
  const ids = waiting;
  waiting = [];
  for (let start = 0; start < ids.length; start += BATCH)
    try {
      const answers = await ChannelApi.getUserDeviceOnlineStatus(ids.slice(start, start + BATCH));
      for (const { userId, deviceStatus } of answers) presence.set(userId, toPresence(deviceStatus));
    } catch (error) {
      logger.error('contacts getUsersDeviceOnlineStatus error', error);
    }
}

function load(id: string) {
  if (performance.now() - (askedAt.get(id) ?? Number.NEGATIVE_INFINITY) < FRESH_MS) return;
  askedAt.set(id, performance.now());
  // All rows that are drawn together are asked about together.
  if (waiting.push(id) === 1) queueMicrotask(() => void ask());
}

/**
 * On which devices somebody is online. Without an id nothing is asked; callers give none where the tenant has switched
 * this off.
 */
export function usePresence(id = ''): Presence | undefined {
  useEffect(() => {
    if (id) load(id);
  }, [id]);
  return useLive(presence, id);
}
