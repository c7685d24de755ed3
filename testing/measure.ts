/** A measured proportion, or time, and the most that it may be. */
export interface Measure {
  name: string;
  value: number;
  bound: number;
}

/** How much longer something takes than the bare thing. The best of each counts: whatever else the machine does only adds. */
export const ratioOf = (times: readonly number[], bare: readonly number[]) => Math.min(...times) / Math.min(...bare);
