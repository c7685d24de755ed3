import { networkInterfaces, uptime } from 'node:os';

const LOOK_MS = 2000;
/** No connection is lost by a shorter sleep; where only whole seconds are told, the two clocks differ by one. */
const SHORTEST_SLEEP_MS = 5000;

/** Grows while the machine sleeps: one of the clocks runs on. Neither heeds what the user sets. */
const readSleep = () => uptime() * 1000 - Number(process.hrtime.bigint() / 1_000_000n);

const readAddresses = () =>
  Object.values(networkInterfaces())
    .flatMap(addresses => addresses?.map(({ address }) => address))
    .join();

/** Notices what systems keep to themselves: that the machine has slept, and that it is in another network. */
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
