// Runs the practice platform alone and says whom to sign in as. `--people 100000` makes a larger
// organisation, `--conversations 10000` more groups for the first of them, `--quiet` silences the colleagues,
// `--unkind` has the servers give numbers for ids, nulls for names, and refuse with status 200.
import { printAccounts, startPractice } from './practice.mjs';
import { setUp } from './setup.mjs';

await setUp({});
const { build } = await import('vite');
await build({ configFile: 'vite.backend.config.ts', logLevel: 'warn' });
const { child, facts } = await startPractice(process.argv.slice(2));
child.on('exit', code => process.exit(code ?? 0));
printAccounts(facts);
