import { execFileSync } from 'node:child_process';

/** Tests that start threads or the whole program run what was built. */
export const setup = () => void execFileSync(process.execPath, ['tools/build.mjs'], { stdio: 'inherit' });
