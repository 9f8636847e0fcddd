/*
 * Splits the test run by folder into two Vitest projects, of which only `web` gets jsdom, the
 * Angular plugin and a setup file.
 */
import { defineConfig } from 'vitest/config';
import { TEST_LIMIT, WAIT_LIMIT } from './common/testing/limits.ts';
import { angularJit } from './scripts/angular-jit-plugin.ts';

/**
 * `extends: true` hands the root timeouts to both projects, which otherwise would not inherit
 * them. A test in a new top-level folder matches neither `include`, so it never runs until a glob
 * names that folder.
 */
export default defineConfig({
  cacheDir: '.cache/vite',
  test: {
    testTimeout: TEST_LIMIT,
    hookTimeout: TEST_LIMIT,
    expect: { poll: { timeout: WAIT_LIMIT } },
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
