// Measures the program's speed, each time compared with the least that is needed: `npm run bench`, or
// `npm run bench desktop` for one file.
import { readdirSync } from 'node:fs';
import { forTests, setUp } from './setup.mjs';

await setUp(forTests);
const { build } = await import('vite');
await import('./build.mjs');

const wanted = process.argv.slice(2);
const names = readdirSync('benchmarks')
  .map(file => file.replace(/\.ts$/, ''))
  .filter(name => !wanted.length || wanted.includes(name));
await build({
  configFile: false,
  logLevel: 'warn',
  build: {
    ssr: true,
    outDir: 'dist/benchmarks',
    target: 'node20',
    rollupOptions: {
      preserveEntrySignatures: 'strict', // each export is a measurement
      input: Object.fromEntries(names.map(name => [name, `benchmarks/${name}.ts`])),
      output: { entryFileNames: '[name].js', chunkFileNames: 'chunks/[name]-[hash].js' },
    },
  },
});

/** Ends a measurement that waits for something that never comes. */
const LONGEST_MS = 5 * 60_000;

let isOver = false;
for (const name of names)
  for (const measure of Object.values(await import(`../dist/benchmarks/${name}.js`))) {
    const end = setTimeout(() => {
      console.error(`${name}: ${measure.name} doesn't come to an end`);
      process.exit(1);
    }, LONGEST_MS);
    for (const { name, value, bound, plain } of await measure()) {
      console.log(`${name} ${value.toFixed(2)} ${bound}${plain ? ` (${plain})` : ''}`);
      isOver ||= !(value <= bound);
    }
    clearTimeout(end);
  }
process.exit(isOver ? 1 : 0);
