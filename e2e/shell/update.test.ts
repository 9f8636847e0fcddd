/*
 * Runs a copy of the built shell against an update feed in the test cloud and checks three
 * courses: the user closes the update window, the checksum does not fit, and the update is
 * installed. The installer is a small shell script that writes its first argument to a receipt
 * file, so the file shows whether it ran.
 */
import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { join, relative } from 'node:path';
import { shellEnvironment } from '#stand-ins/settings';
import { shellFolder } from '../../scripts/build/paths';
import { expect, test } from '../support/fixtures';
import { hasEnded, waitFor } from '../support/processes';
import { Shell } from '../support/shell';

// A packaged build opens no debugging port, so its windows are known only to the window manager.
test('a packaged build installs a newer version, quits when told to, and starts when the update is bad', async ({
  cloud,
  session,
}) => {
  // The copy gets its own feed file, which leaves the shared build as it was.
  const program = await mkdtemp(`${shellFolder}-packaged-`);
  await cp(shellFolder, program, { recursive: true });
  await writeFile(join(program, 'update-feed.txt'), `${cloud.url}/updates/latest.json\n`);
  const receipt = join(session.home, 'installed');
  const update = { version: '99.0.0', installer: `#!/bin/sh\necho "$1" > "${receipt}"\n` };
  const shells: Shell[] = [];
  const start = () => {
    const script = relative(shellFolder, join(program, 'main.js'));
    // The newest shell goes to the front, so the clean-up stops shells from newest to oldest.
    shells.unshift(
      new Shell(session, { script, environment: { ...shellEnvironment(cloud.url), TARVOLA_UPDATE_URL: '' } }),
    );
    return shells[0];
  };
  const ended = (shell: Shell) => waitFor('the end of the shell', () => hasEnded(shell.process) || undefined);
  const windowNamed = (name: string) =>
    waitFor(`the window ${name}`, () =>
      session.xdotool('search', '--onlyvisible', '--name', name).catch(() => undefined),
    );

  try {
    await cloud.steer('publishUpdate', update);
    // One stalled download keeps the update window open until the test can close it.
    await cloud.steer('addFault', { path: 'installer', stall: true, times: 1 });
    const cancelled = start();
    await session.xdotool('windowactivate', '--sync', await windowNamed('Updating App'), 'key', 'alt+F4');
    await ended(cancelled);
    expect(cancelled.output).toContain('autoUpdater: update-cancelled');

    await cloud.steer('publishUpdate', { ...update, sha256: '0'.repeat(64) });
    const refused = start();
    await windowNamed('Login');
    expect(refused.output).toContain("does not match the feed's checksum");
    await refused.stop();
    // A missing receipt shows that the refused installer was not run.
    await expect(readFile(receipt)).rejects.toThrow('ENOENT');

    await cloud.steer('publishUpdate', update);
    await ended(start());
    // The installer may still be writing after the shell has ended, so the receipt is polled.
    await expect.poll(() => readFile(receipt, 'utf8').catch(String)).toBe('--start-application\n');
  } finally {
    for (const shell of shells) {
      await shell.stop();
      // The output is attached even when the test fails, for every shell that was started.
      await test.info().attach('shell.log', { body: shell.output });
    }
    await rm(program, { recursive: true, force: true });
  }
});
