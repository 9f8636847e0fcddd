import { test as base, expect } from '@playwright/test';
import { appendFile } from 'node:fs/promises';
import { Session } from './session';
import { Shell, type ShellOptions } from './shell';

interface Fixtures {
  /** Option: give the session a keyring, so that secure storage is available. */
  keyring: boolean;
  /** Console errors that the test provokes; add to it in the test. Any other one fails the test. */
  expectedErrors: RegExp[];
  session: Session;
  /** Starts the shell in the test's session; call it again for a restart on the same data. */
  launch(options?: ShellOptions): Promise<Shell>;
  shell: Shell;
}

export const test = base.extend<Fixtures>({
  keyring: [false, { option: true }],

  // Playwright reads a fixture's needs from this pattern, so it has to be there even when empty.
  // oxlint-disable-next-line no-empty-pattern
  expectedErrors: ({}, use) => use([]),

  async session({ keyring }, use) {
    const session = await Session.start({ keyring });
    await use(session);
    await session.stop();
  },

  async launch({ session, expectedErrors }, use, testInfo) {
    const shells: Shell[] = [];
    await use(async (options) => {
      const shell = await Shell.start(session, options);
      shells.push(shell);
      return shell;
    });

    const errors = shells.flatMap((shell) => shell.pageErrors);
    for (const shell of shells) {
      if (testInfo.status !== testInfo.expectedStatus) {
        await appendFile(testInfo.outputPath('shell.log'), shell.output);
        for (const [index, page] of shell.pages.entries()) {
          await page
            .screenshot({ path: testInfo.outputPath(`window-${index}.png`), timeout: 2000 })
            .catch(() => undefined);
        }
      }
      await shell.stop();
    }
    const unexpected = errors.filter((error) => !expectedErrors.some((pattern) => pattern.test(error)));
    expect(unexpected, 'errors in the pages').toEqual([]);
  },

  shell: async ({ launch }, use) => use(await launch()),
});

export { expect };
