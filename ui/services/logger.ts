import { reportUnreadable } from '../../shared/records';

const SECRETS = /token|passw|pwd|credential|authorization|secret|pass_?code|verify_?code/i;

function write(value: unknown): string {
  if (typeof value === 'string') return value;
  // An error's own words alone: what HTTP and storage clients hang on it carries tokens and keys.
  if (value instanceof Error) return value.stack ?? value.message;
  try {
    return JSON.stringify(value, (name, inner) => (SECRETS.test(name) && inner ? '***' : inner)) ?? String(value);
  } catch {
    return String(value);
  }
}

const line = (values: unknown[]) =>
  values
    .map(write)
    .join(' ')
    .replace(/\b(Bearer|Basic) [\w.~+/=-]+/g, '$1 ***');

/** The page's log is its console; the back end keeps and reports the errors in it. */
export const logger = {
  error: (...values: unknown[]) => console.error(line(values)),
  warn: (...values: unknown[]) => console.warn(line(values)),
  /** Below what the log keeps. */
  info: (..._values: unknown[]) => {},
  log: (..._values: unknown[]) => {},
};
reportUnreadable(logger.warn);
