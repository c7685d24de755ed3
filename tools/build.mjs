// Builds the pages and the back end into dist/, with the configuration beside the back end's scripts.
import { cpSync } from 'node:fs';
import { build } from 'vite';

await Promise.all(
  ['vite.config.ts', 'vite.backend.config.ts'].map(configFile => build({ configFile, logLevel: 'warn' })),
);
cpSync('config', 'dist', { recursive: true });
