/*
 * Follows one user through a single long session, in which each step builds on the one before: the
 * animal deployed in the second step is the one exported in the fourth. The animal's name is a
 * piece of markup, so every page that shows it also proves that it is treated as text. The secrets
 * made at the start are searched for in the browser's storage at the end.
 */
import { readFile } from 'node:fs/promises';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { beginRemoteCommand, sendRemoteCommand, setBeaconFrequency } from '../support/commands';
import { row, rowAction } from '../support/controls';
import { assignNewAnimal } from '../support/deployments';
import { confirmExport } from '../support/export-to';
import { markupName, watchForMarkup } from '../support/markup';
import { openPage } from '../support/navigate';
import { distinctiveSecrets } from '../support/secrets';
import { expect, signInAt, test } from '../support/web-fixtures';

test.use({ viewport: { width: 1600, height: 900 } });

test('a day at the desk, from the sign-in to the export', async ({ page, context, cloud }) => {
  // The password changes here, so this has to come before the sign-in that uses it.
  const { password, tokenStart } = await distinctiveSecrets(cloud);
  // Watching starts before any page is open, so that no request is missed.
  const markupRequests = watchForMarkup(context);

  await test.step('sign in and see the dashboard', async () => {
    await signInAt(page, '/', DEMO_EMAIL, password);
    await expect(page).toHaveTitle('Dashboard');
    await expect(row(page, '41001')).toContainText('Alive');
  });

  await test.step('deploy a collar', async () => {
    await openPage(page, '/collars', 'Collars');
    await rowAction(page, '41004', 'Assign Animal');
    await assignNewAnimal(page, markupName);
    await expect(row(page, '41004')).toContainText(markupName);
    expect((await cloud.steer('state')).deployments.filter(({ collarId }) => collarId === 41004)).toHaveLength(1);
  });

  await test.step('send a command', async () => {
    await openPage(page, '/commands', 'Commands');
    await beginRemoteCommand(page, 41004);
    await setBeaconFrequency(page, '150.125');
    await sendRemoteCommand(page, '150.125 MHz');
    const sent = await cloud.steer('requests', 'commands/remote$');
    // The form takes megahertz and the command carries hertz: 150.125 becomes "150125000".
    // Matching against a list of one also proves that the command was sent just once.
    expect(sent.filter(({ method }) => method === 'POST').map(({ body }) => JSON.parse(body ?? ''))).toMatchObject([
      { idDevice: 41004, parameterDataList: [{ data: '150125000' }] },
    ]);
  });

  await test.step('export the animals', async () => {
    await openPage(page, '/animals', 'Animals');
    await expect(row(page, markupName)).toContainText('41004');
    await row(page, markupName).getByRole('checkbox').first().check();
    // The wait for the download starts before the export is confirmed, otherwise a quick download
    // could be over before anyone listens.
    const [download] = await Promise.all([page.waitForEvent('download'), confirmExport(page)]);
    expect(await readFile(await download.path(), 'utf8')).toContain(markupName);
    expect(markupRequests).toEqual([]);
  });

  await test.step('leave no secret in the browser', async () => {
    // `storageState` covers cookies, local storage and, when asked, IndexedDB, but not the session
    // storage, which is therefore read in the page.
    const stored = JSON.stringify([
      await context.storageState({ indexedDB: true }),
      await page.evaluate(() => ({ ...sessionStorage })),
    ]);
    // Finding the address proves that the snapshot holds the user's data; an empty one would pass
    // the search for secrets without meaning anything.
    expect(stored).toContain(DEMO_EMAIL);
    for (const secret of [password, tokenStart]) expect(stored).not.toContain(secret);
  });
});
