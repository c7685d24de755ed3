import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { kitStyles } from './tools/kitStyles.ts';

/** The pages: one bundle for every window, and the page of widget examples. */
export default defineConfig({
  root: 'ui',
  cacheDir: '../dist/cache',
  plugins: [react(), kitStyles()],
  server: { fs: { allow: ['..'] } },
  build: {
    outDir: '../dist/build',
    emptyOutDir: true,
    target: 'chrome120',
    chunkSizeWarningLimit: 4000,
  },
});
