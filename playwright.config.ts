import { defineConfig } from '@playwright/test';
import { TEST_LIMIT, WAIT_LIMIT } from './common/testing/limits';

// Every test starts a shell, a browser and a display of its own, so tests can run side by side.
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  globalSetup: './e2e/support/global-setup.ts',
  fullyParallel: true,
  workers: '40%',
  timeout: TEST_LIMIT,
  expect: { timeout: WAIT_LIMIT, toPass: { timeout: WAIT_LIMIT } },
  forbidOnly: Boolean(process.env['CI']),
  // A test that passes only on its second try is reported as flaky: a fault whose cause has to be found.
  retries: process.env['CI'] ? 1 : 0,
  reporter: 'list',
  // The browser and phone builds are made only for a run that holds tests of them.
  projects: [
    { name: 'desktop', testIgnore: '**/e2e/web/**' },
    { name: 'web builds', testMatch: '**/e2e/web/builds.setup.ts' },
    { name: 'web', testMatch: '**/e2e/web/**/*.test.ts', dependencies: ['web builds'] },
  ],
});
