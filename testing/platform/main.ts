/*
 * Starts the platform as a program of its own, with options from the command line, and prints the
 * resulting facts as one line of JSON.
 */
import { parseArgs } from 'node:util';
import { startPlatform } from '.';

// Ends with the program that has started it, and so removes its files.
for (const event of ['disconnect', 'SIGINT', 'SIGTERM']) process.on(event, () => process.exit());
const {
  values: { quiet, unkind, ...values },
} = parseArgs({
  options: {
    people: { type: 'string' },
    conversations: { type: 'string' },
    seed: { type: 'string' },
    port: { type: 'string' },
    quiet: { type: 'boolean' },
    unkind: { type: 'boolean' },
  },
});
/**
 * Options that weren't given are absent here, so none of them becomes NaN.
 */
const numbers = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, Number(value)]));
const {
  control: _,
  close: __,
  ...facts
} = await startPlatform({ ...numbers, isUnkind: unkind, hasColleagues: !quiet, log: line => console.error(line) });
process.stdout.write(`${JSON.stringify(facts)}\n`);
