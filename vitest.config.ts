import { defineConfig } from 'vitest/config';
import { angularJit } from './scripts/angular-jit-plugin.ts';

export default defineConfig({
  cacheDir: '.cache/vite',
  test: {
    testTimeout: 60_000,
    hookTimeout: 120_000,
    globalSetup: ['tarvola-desktop/migrations/testing/postgres.ts'],
    projects: [
      {
        extends: true,
        test: { name: 'shell', include: ['{common,tarvola-desktop,stand-ins,scripts}/**/*.test.ts'] },
      },
      {
        extends: true,
        plugins: [angularJit()],
        test: {
          name: 'web',
          include: ['tarvola/**/*.test.ts'],
          environment: 'jsdom',
          // Most of these files are short, and a thread starts with half the work of a process.
          pool: 'threads',
          setupFiles: ['tarvola/testing/setup.ts'],
        },
      },
    ],
  },
});
