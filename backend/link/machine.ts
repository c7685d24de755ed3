import { networkInterfaces, uptime } from 'node:os';

const LOOK_MS = 2000;
/** Connections survive shorter sleeps. It also leaves room for clocks that count whole seconds and so differ by one. */
const SHORTEST_SLEEP_MS = 5000;

/**
 * The time that the machine has slept, plus a constant: only one of the two clocks runs during sleep. Setting the time
 * changes neither.
 */
const readSleep = () => uptime() * 1000 - Number(process.hrtime.bigint() / 1_000_000n);

const readAddresses = () =>
  Object.values(networkInterfaces())
    .flatMap(addresses => addresses?.map(({ address }) => address))
    .join();

/** Notices that the machine has slept or is in another network, which systems don't report reliably. */
export function watchMachine(onWake: () => void, onOtherNetwork: () => void) {
  let sleep = readSleep();
  let addresses = readAddresses();
  const look = () => {
    const before = { sleep, addresses };
    sleep = readSleep();
    addresses = readAddresses();
    if (sleep > before.sleep + SHORTEST_SLEEP_MS) onWake();
    else if (addresses !== before.addresses) onOtherNetwork();
  };
  setInterval(look, LOOK_MS).unref();
}
