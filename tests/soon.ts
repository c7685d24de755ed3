import { vi } from 'vitest';

/** Tries until it succeeds: other tests may keep the machine busy for seconds. */
export const soon = <Answer>(check: () => Answer | Promise<Answer>, timeoutMs = 25_000) =>
  vi.waitFor(check, { timeout: timeoutMs, interval: 20 });
