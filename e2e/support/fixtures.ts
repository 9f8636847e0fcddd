import { test as base, expect, type Page } from '@playwright/test';
import { appendFile } from 'node:fs/promises';
import type { ProjectName } from '#stand-ins/demo/project/project-sizes';
import { SimulatedDevices } from '#stand-ins/devices/launch';
import type { DeviceName } from '#stand-ins/devices/roster';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { freePort } from '../../scripts/launch/free-port';
import { Session } from './session';
import { Shell, type ShellOptions } from './shell';
import { signIn } from './sign-in';

interface Fixtures {
  /** Option: give the session a keyring, so that secure storage is available. */
  keyring: boolean;
  /** Console errors that the test provokes; add to it in the test. Any other one fails the test. */
  expectedErrors: RegExp[];
  /** Option: what the cloud holds at first. */
  project: ProjectName;
  /** The stand-ins that the test's shells talk to. */
  cloud: StandInProcess;
  /** Option: the simulated devices that are on their cables when a shell starts. */
  plugged: DeviceName[];
  /** Steers the simulated devices of the running shell. They keep their memories over a restart. */
  devices: SimulatedDevices;
  session: Session;
  /** Starts the shell in the test's session; call it again for a restart on the same data. */
  launch(options?: ShellOptions): Promise<Shell>;
  shell: Shell;
  /** The main window of `shell`, with the demo account signed in and synchronised. */
  mainWindow: Page;
}

/** The stand-ins also serve the map, so a test that stops them cuts off whatever tiles the start page is loading. */
const unreachableTile = /net::ERR_\w+ \(.*\/maps\/tiles\//;

export const test = base.extend<Fixtures>({
  keyring: [false, { option: true }],
  project: ['small', { option: true }],
  plugged: [[], { option: true }],

  devices: async ({ project, plugged }, use) => use(new SimulatedDevices({ port: await freePort(), project, plugged })),

  async cloud({ project }, use) {
    const cloud = await StandInProcess.start({ project });
    await use(cloud);
    await cloud.stop();
  },

  // Playwright reads a fixture's needs from this pattern, so it has to be there even when empty.
  // oxlint-disable-next-line no-empty-pattern
  expectedErrors: ({}, use) => use([unreachableTile]),

  async session({ keyring }, use) {
    const session = await Session.start({ keyring });
    await use(session);
    await session.stop();
  },

  async launch({ session, cloud, devices, expectedErrors }, use, testInfo) {
    const shells: Shell[] = [];
    await use(async (options) => {
      const environment = { ...shellEnvironment(cloud.url), ...devices.environment, ...options?.environment };
      const shell = await Shell.start(session, { ...options, environment });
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

  mainWindow: async ({ shell }, use) => use(await signIn(shell)),
});

export { expect };
