/*
 * Walks through one long session with a single shell, cloud and set of devices, where each step
 * builds on what the earlier ones left behind. The name given to an animal while offline is looked
 * for again in the cloud, the reconstructed path, the map and the exported positions. Two checks
 * span the whole run: requests caused by that name are collected from the sign-in on, and the
 * secrets are searched for after the shell has stopped. The steps therefore can't be reordered or
 * run alone.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { beginRemoteCommand, sendRemoteCommand, setBeaconFrequency } from './support/commands';
import { comeBackOnline, goOffline } from './support/connection';
import { openTab, press, row, rowAction, tick } from './support/controls';
import { assignNewAnimal } from './support/deployments';
import { exportTo } from './support/export-to';
import { expect, test } from './support/fixtures';
import { importOffline, positionsCsv } from './support/import-files';
import {
  closeDownloadHistory,
  declineFirmwareOffers,
  deviceRow,
  downloadButton,
  openDevice,
} from './support/local-devices';
import { openPositionPopup, switchClusteringOff } from './support/map';
import { markupName, watchForMarkup } from './support/markup';
import { downloadSharedMotionFiles, reconstructPath } from './support/motion';
import { openPage } from './support/navigate';
import { distinctiveSecrets, filesHolding } from './support/secrets';
import { signIn } from './support/sign-in';

// With a keyring the sign-in is remembered, so there is a stored password to look for.
test.use({ project: 'demo', keyring: true });

test('a day in the field, from the sign-in to the export', async ({ shell, cloud, devices, session }) => {
  // Fifteen minutes for all steps together, since they share one test.
  test.setTimeout(900_000);
  // Fetched before the sign-in, because the last step searches the files and the output for
  // exactly these strings.
  const { password, tokenStart } = await distinctiveSecrets(cloud);
  const page = await test.step('sign in', () => signIn(shell, DEMO_EMAIL, password));
  // Has to listen before the name is first typed, or a request caused by an early rendering of it
  // would be missed.
  const markupRequests = watchForMarkup(page.context());
  await page.setViewportSize({ width: 1600, height: 900 });

  await test.step('see the dashboard', async () => {
    await expect(page).toHaveTitle('Dashboard');
    await expect(page.getByText('1 – 25 of 25')).toBeVisible();
    await expect(page.locator('.leaflet-unifiedCanvas-pane canvas')).toBeVisible();
  });

  await test.step('deploy a collar', async () => {
    await openPage(page, '/collars', 'Collars');
    await rowAction(page, '41004', 'Assign Animal');
    await assignNewAnimal(page, 'Sif');
    await expect(row(page, '41004')).toContainText('Sif');
  });

  await test.step('go offline, rename an animal and import positions', async () => {
    // The rename and the import below are made while the cloud is out of reach, so they have to be
    // kept locally until the next step reconnects.
    await goOffline(page, cloud);
    await openPage(page, '/animals', 'Animals');
    await rowAction(page, 'Freya', 'Edit');
    await page.getByLabel('Name', { exact: true }).fill(markupName);
    await press(page, 'Save');
    await expect(row(page, markupName)).toContainText('41001');

    await openPage(page, '/positions', 'Positions');
    await tick(page, 'Collar 41001');
    await importOffline(page, join(session.home, 'old.csv'), positionsCsv(41001, 3));
  });

  await test.step('come back, and find it all in the cloud', async () => {
    await comeBackOnline(page, cloud);
    const { deployments, items } = await cloud.steer('state');
    const animalsOn = (id: number) =>
      deployments.filter(({ collarId }) => collarId === id).map(({ animalId }) => items.animal[animalId].record.name);
    // Comparing whole lists also catches a deployment that reached the cloud twice, which would
    // give the name two times.
    expect(animalsOn(41004)).toEqual(['Sif']);
    expect(animalsOn(41001)).toEqual([markupName]);
    const client = await CloudClient.signIn(cloud.url, DEMO_EMAIL, password);
    // The time limit restricts the count to old positions. The expected 3 is the number of rows
    // asked of positionsCsv, so a lost row or a second upload would change it.
    const imported = { deviceIds: [41001], beforeUTC: '2016-01-01T00:00:00Z' };
    expect(await client.call('POST /web/events/gps/get-count', imported)).toBe(3);
  });

  await test.step('read a collar', async () => {
    await declineFirmwareOffers(page);
    await devices.steer('plug', 'collar');
    await openDevice(page, 41001);
    await openTab(page, 'Data');
    await downloadButton(page, 'Position and Event Data').click();
    await closeDownloadHistory(page);
    const success = page.locator('[data-type=POSITION]').getByLabel('Downloaded');
    await expect(success).toBeVisible();
    // The button being usable again is awaited before the collar is unplugged, so that the plug
    // isn't pulled on a download that is still running.
    await expect(downloadButton(page, 'Position and Event Data')).toBeEnabled();
    await devices.steer('unplug', 'collar');
    await expect(deviceRow(page, 41001)).toHaveCount(0);
  });

  await test.step('send a command', async () => {
    await openPage(page, '/commands', 'Commands');
    await beginRemoteCommand(page, 41001);
    await setBeaconFrequency(page, '150.125');
    await sendRemoteCommand(page, '150.125 MHz');
    const sent = await cloud.steer('requests', 'commands/remote$');
    // The frequency is typed in MHz and sent in Hz, as text: 150.125 becomes 150125000. The array
    // must match in length too, so a command sent twice fails here. A request without a body makes
    // JSON.parse throw.
    expect(sent.map(({ body }) => JSON.parse(body ?? ''))).toMatchObject([
      { idDevice: 41001, parameterDataList: [{ data: '150125000' }] },
    ]);
  });

  await test.step('reconstruct a path and export it', async () => {
    await downloadSharedMotionFiles(page);
    await reconstructPath(page);
    await expect(row(page, '41001')).toContainText(markupName);
    const path = join(session.home, 'path.csv');
    await exportTo(page, shell, path);
    // The shell writes this file piece by piece, and logs the request when it has ended.
    await expect.poll(() => shell.output).toContain('invoke: deadReckoning.csvExport');
    // The s flag lets the dot match line breaks, so the GPS row and the EST row may be any number
    // of lines apart, but in this order.
    expect(await readFile(path, 'utf8')).toMatch(/,GPS,.*,EST,/s);
  });

  await test.step('find the animal on the map and export its positions', async () => {
    await openPage(page, '/map', 'Map');
    await openTab(page, 'Animals');
    await tick(page, markupName);
    await switchClusteringOff(page);
    await openPositionPopup(page, `Name: ${markupName}`);

    await openPage(page, '/positions', 'Positions');
    await expect(row(page, '41001')).toContainText(markupName);
    expect(String(await exportTo(page, shell, join(session.home, 'positions.csv')))).toContain(markupName);
    // Checked only now, when the name has been through the tables, the map popup and the exports,
    // each a place where it could have been rendered as markup.
    expect(markupRequests).toEqual([]);
  });

  await test.step('quit, and leave no secret in the clear', async () => {
    // The shell is stopped first, so that the search sees the files as they stay on the disk.
    await shell.stop();
    // The address must be found. This proves that the search can find text in these files, without
    // which the empty result for the secrets would mean nothing.
    expect(await filesHolding(session.home, DEMO_EMAIL)).not.toEqual([]);
    expect(await filesHolding(session.home, password, tokenStart)).toEqual([]);
    for (const secret of [password, tokenStart]) expect(shell.output).not.toContain(secret);
  });
});
