import { readFileSync } from 'node:fs';

/** A measured ratio or time, and the highest allowed value. */
export interface Measure {
  name: string;
  value: number;
  bound: number;
}

/**
 * How many times longer something takes than the least that is needed for it. The fastest run of each counts, since
 * other programs can only slow them down.
 */
export const ratioOf = (times: readonly number[], bare: readonly number[]) => Math.min(...times) / Math.min(...bare);

/** What these processes hold; what several of them share counts once. */
export const memoryOf = (pids: readonly (number | undefined)[]) =>
  pids
    .map(pid => Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/smaps_rollup`, 'utf8'))?.[1]))
    .reduce((sum, size) => sum + size, 0);
