import { vi } from 'vitest';

/** Repeats a check until it succeeds. The time is long, because other tests may keep the machine busy for seconds. */
export const soon = <Answer>(check: () => Answer | Promise<Answer>, interval = 20) =>
  vi.waitFor(check, { timeout: 50_000, interval });
