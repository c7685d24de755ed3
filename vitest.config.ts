import { defineConfig } from 'vitest/config';

/** The tests use a real database, platform and desktop, which are slow while other tests run on the same machine. */
const patience = { testTimeout: 60_000, hookTimeout: 60_000, expect: { poll: { timeout: 50_000 } } };

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'node',
          ...patience,
          include: ['{shared,desktop,backend,testing,tools}/**/*.test.ts'],
          globalSetup: 'testing/build.ts',
        },
      },
      {
        test: {
          name: 'pages',
          ...patience,
          include: ['ui/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: ['desktop/page/memory.fixture.ts', 'testing/pages.ts'],
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'testing/build.ts',
          ...patience,
          // Runs after the others, with few whole programs at once.
          sequence: { groupOrder: 1 },
          maxWorkers: 3,
        },
      },
    ],
  },
});
