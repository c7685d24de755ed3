import { spawnSync } from 'node:child_process';

let locale: { LC_ALL?: string } | undefined;

/**
 * For all programs that read or show names. Where the desktop's language isn't installed they would know none but
 * English letters: the browser ends at a file with a Chinese name, and dialogs don't appear.
 */
export function environment(): NodeJS.ProcessEnv {
  if (!locale) {
    const { stdout } = spawnSync('locale', ['charmap'], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] });
    // Systems without this program know no other letters than UTF-8.
    locale = !stdout || stdout.trim() === 'UTF-8' ? {} : { LC_ALL: 'C.UTF-8' };
  }
  const { MALLOC_ARENA_MAX: _, ...others } = process.env; // it is meant for this program alone
  return { ...others, ...locale };
}
