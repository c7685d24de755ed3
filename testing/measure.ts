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
