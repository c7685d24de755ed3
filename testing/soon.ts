import { vi } from 'vitest';

/** Tries until it succeeds: other tests may keep the machine busy for seconds. */
export const soon = <Answer>(check: () => Answer | Promise<Answer>) =>
  vi.waitFor(check, { timeout: 50_000, interval: 20 });
