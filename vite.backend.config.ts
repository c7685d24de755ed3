import { defineConfig } from 'vite';

/** What runs on Node: the back end, its database threads, the practice platform. */
export default defineConfig({
  build: {
    ssr: true,
    outDir: 'dist',
    emptyOutDir: false,
    target: 'node20',
    sourcemap: true,
    rollupOptions: {
      input: { main: 'backend/main.ts', database: 'backend/store/thread.ts', platform: 'testing/platform/main.ts' },
      output: { entryFileNames: '[name].js', chunkFileNames: 'chunks/[name].js' },
    },
  },
});
