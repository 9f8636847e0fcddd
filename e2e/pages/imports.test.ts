import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { rowCounts } from '../interruptions/stored';
import { comeBackOnline } from '../support/connection';
import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { chooseImportFile, positionsCsv } from '../support/import-files';
import { navigate } from '../support/navigate';
import { hasEnded } from '../support/processes';
import { signIn } from '../support/sign-in';

const beforeUTC = '2018-01-01T00:00:00Z';

test('a large import is whole after a logout, and after the end of the browser', async ({
  mainWindow,
  shell,
  session,
}) => {
  test.slow();
  const count = 45_000;
  const stored = (page: Page, id: number) =>
    page.evaluate((request) => _desktop.event.countByCollar('Position', request), { deviceIds: [id], beforeUTC });
  /** Answers as soon as the dialog has gone. */
  const startImport = async (page: Page, id: number) => {
    await page.setViewportSize({ width: 1600, height: 900 });
    // The next sign-in would wait for the upload.
    await page.evaluate((collar) => _desktop.item.disableCollarSync(collar), id);
    await navigate(page, '/positions');
    await chooseImportFile(page, join(session.home, 'positions.csv'), positionsCsv(id, count));
    await press(page, 'Import');
    await expect(page.getByRole('dialog')).toBeHidden();
    expect(await stored(page, id)).toBeLessThan(count);
  };

  await startImport(mainWindow, 41001);
  await mainWindow.evaluate(() => void _desktop.auth.logout());
  const page = await signIn(shell);
  expect(await stored(page, 41001)).toBe(count);

  const positions = () => Number(rowCounts(join(session.home, 'tarvola')).position_entity);
  const before = positions();
  await startImport(page, 41002);
  shell.killBrowser();
  await expect.poll(() => hasEnded(shell.process), { timeout: 120_000 }).toBe(true);
  expect(positions()).toBe(before + count);
});

test('an import that meets an outage tells that it is stored, and is uploaded later', async ({
  mainWindow: page,
  session,
  cloud,
}) => {
  await page.setViewportSize({ width: 1600, height: 900 });
  await navigate(page, '/positions');
  await cloud.steer('addFault', { path: 'event-upload', cut: true });
  await chooseImportFile(page, join(session.home, 'positions.csv'), positionsCsv(41001, 3));
  await press(page, 'Import');
  await expect(page.getByText(/^Position file imported successfully\. No data upload to Tarvola Web\./)).toBeVisible();

  await cloud.steer('clearFaults');
  await comeBackOnline(page, cloud);
  const client = await CloudClient.signIn(cloud.url);
  expect(await client.call('POST /web/events/gps/get-count', { deviceIds: [41001], beforeUTC })).toBe(3);
});
