import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'node',
          // A real database, platform and desktop take their time while other tests use the machine too.
          testTimeout: 30_000,
          hookTimeout: 30_000,
          include: ['{shared,desktop,backend,testing,tools}/**/*.test.ts'],
          globalSetup: 'testing/build.ts',
        },
      },
      {
        test: {
          name: 'pages',
          include: ['ui/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: ['desktop/page/memory.ts'],
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'testing/build.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
