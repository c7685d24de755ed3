import { readFileSync } from 'node:fs';

/** How many times the least that is needed something takes, and what it takes by itself, with the unit. */
export interface Ratio {
  value: number;
  plain: string;
}

/** A measured ratio, time or count, and the highest allowed value. */
export interface Measure extends Partial<Ratio> {
  name: string;
  value: number;
  bound: number;
}

const makeRatio = (amount: number, bare: number, unit: string): Ratio => ({
  value: amount / bare,
  plain: `${Number(amount.toPrecision(3))} ${unit}`,
});
export const ratioOfMs = (ms: number, bareMs: number) => makeRatio(ms, bareMs, 'ms');
export const ratioOfBytes = (bytes: number, bare: number) => makeRatio(bytes / 2 ** 20, bare / 2 ** 20, 'MB');

/** The fastest run of each counts, since other programs can only slow them down. */
export const ratioOf = (times: readonly number[], bare: readonly number[]) =>
  ratioOfMs(Math.min(...times), Math.min(...bare));

export const lowest = (ratios: Ratio[]) => ratios.reduce((one, other) => (other.value < one.value ? other : one));
export const highest = (ratios: Ratio[]) => ratios.reduce((one, other) => (other.value > one.value ? other : one));

/**
 * The bytes that these processes hold; what several of them share counts once. What lies in files is left out: other
 * programs share it, too, and the more of them run, the less of it would count here.
 */
export const memoryOf = (pids: readonly (number | undefined)[]) =>
  pids
    .flatMap(pid => [...readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8').matchAll(/^Pss_(?:Anon|Shmem):\s+(\d+)/gm)])
    .reduce((sum, [, kilobytes]) => sum + Number(kilobytes) * 1024, 0);
