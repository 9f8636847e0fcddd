import { unzipSync } from 'fflate';
import { join } from 'node:path';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { comeBackOnline, goOffline } from '../support/connection';
import { choose, openTab, press, tick } from '../support/controls';
import { exportTo } from '../support/export-to';
import { expect, test } from '../support/fixtures';
import { navigate } from '../support/navigate';
import { chooseImportFile, importOffline, positionKpf, positionsCsv } from '../support/import-files';

test.beforeEach(({ mainWindow }) => mainWindow.setViewportSize({ width: 1600, height: 900 }));

test('exported events come back through the import as they were', async ({ mainWindow: page, shell, session }) => {
  await navigate(page, '/events/activities');
  await tick(page, 'Select All');
  const file = join(session.home, 'events.csv');

  for (const [route, type] of [
    ['activities', 'Activity'],
    ['mortality', 'Mortality'],
  ] as const) {
    await navigate(page, `/events/${route}`);
    // Reads the events of all collars as sorted lines of text, so two readings can be compared
    // whatever order the database gives. The time is left out on purpose, because the import below
    // changes the year.
    const stored = (window: { afterUTC?: string; beforeUTC?: string }) =>
      page.evaluate(
        async ([type, window]) => {
          const deviceIds = (await _desktop.item.getAll('collar')).map(({ id }) => id);
          const events = await _desktop.event.getByCollar(type, { ...window, deviceIds });
          return events
            .map((event) => [event.idDevice, event.activity1, event.activity2, event.activity3, event.status].join())
            .sort();
        },
        [type, window] as const,
      );
    const before = await stored({});
    await expect(page.getByText(new RegExp(`of ${before.length}\\s*$`)).first()).toBeVisible();
    const csv = String(await exportTo(page, shell, join(session.home, `${route}.csv`)));
    // One line more than there are events, for the headings.
    expect(csv.split('\n')).toHaveLength(before.length + 1);

    // Without the global flag only the first date is spoilt: ",2024-05-06" becomes ",year-05-06".
    // One unreadable time is enough to have the file refused.
    await chooseImportFile(page, file, csv.replace(/,\d{4}-/, ',year-'));
    await page.getByText(`Failed to import ${type} file. Error: parsing error for Acq. Time [UTC]`).click();

    // Moved into the past, they are events that the database does not hold.
    await chooseImportFile(page, file, csv.replaceAll(/,\d{4}-/g, ',2004-'));
    const dialog = page.getByRole('dialog');
    await expect(dialog.getByText('Data Amount')).toBeVisible();
    const forbidden = dialog.getByRole('row').filter({ hasText: 'Need Data Manager permission' });
    // The ids are read before any row is clicked, because the rows are taken out of the dialog in
    // the next step.
    const skipped = await forbidden.locator('td[data-col-idx="0"]').allInnerTexts();
    for (const id of skipped) await dialog.getByRole('row').filter({ hasText: id }).getByRole('button').click();
    await press(page, 'Import');
    // Each line begins with the collar's id, by which the events of removed collars are left out.
    // With 30 events, 4 of them on such collars, 26 are imported and the table must count 56.
    const expected = before.filter((row) => !skipped.includes(row.split(',')[0]));
    await expect(page.getByText(new RegExp(`of ${before.length + expected.length}\\s*$`)).first()).toBeVisible();
    expect(await stored({ beforeUTC: '2005-01-01T00:00:00Z' })).toEqual(expected);
  }
});

test('a large import is refused whole for one faulty row, and else uploads all its collars', async ({
  mainWindow: page,
  session,
  cloud,
}) => {
  const file = join(session.home, 'positions.csv');
  // The heading line is dropped, since the first file already brings one.
  const others = positionsCsv(41002, 10).split('\n').slice(1);
  const csv = [positionsCsv(41001, 20_000), ...others].join('\n');
  const client = await CloudClient.signIn(cloud.url);
  const window = { deviceIds: [41001, 41002], beforeUTC: '2016-01-01T00:00:00Z' };
  const stored = () => page.evaluate((request) => _desktop.event.countByCollar('Position', request), window);
  await navigate(page, '/positions');

  // The lookahead allows no line break before the end of the text, so the origin is emptied in the
  // last row alone. That is row 20011: one heading, 20,000 rows and 10 more.
  await chooseImportFile(page, file, csv.replace(/Collar(?=[^\n]*$)/, ''));
  await expect(page.getByText('Origin: must not be empty (row 20011 of positions.csv)')).toBeVisible();
  // The faulty row came last, so a count of zero shows that none of the good rows before it were
  // stored.
  expect(await stored()).toBe(0);

  await chooseImportFile(page, file, csv);
  await press(page, 'Import');
  await expect(page.getByText('Position file imported successfully.')).toBeVisible();
  expect(await stored()).toBe(20_010);
  // The same window is counted at the cloud, which shows that the rows of both collars were
  // uploaded as well.
  expect(await client.call('POST /web/events/gps/get-count', window)).toBe(20_010);
});

test('positions imported offline are listed, sorted, exported and uploaded later', async ({
  mainWindow: page,
  shell,
  session,
  cloud,
  expectedErrors,
}) => {
  // Map tiles cannot be loaded while the cloud is away, so their errors are announced beforehand.
  expectedErrors.push(/maps\/tiles/);
  await navigate(page, '/positions');
  await tick(page, 'Collar 41001');
  await goOffline(page, cloud);

  await importOffline(page, join(session.home, 'old.csv'), positionsCsv(41001, 3));
  await chooseImportFile(page, join(session.home, 'old.kpf'), positionKpf());
  await press(page, 'Import');

  await page.getByRole('switch', { name: 'Only Local' }).click();
  await press(page, 'Apply');
  const rows = page.locator('tr[data-row-idx]');
  // Three rows from the CSV file and one from the KPF file.
  await expect(rows).toHaveCount(4);
  await page.getByRole('columnheader', { name: 'Acq. Time [UTC]' }).click();
  await expect(rows.first()).toContainText(/2014-05-06 00:00:00.*52\.50001.*13\.40000/);

  await rows.first().getByRole('button', { name: 'Show on map' }).click();
  await expect(page.getByRole('dialog').locator('.leaflet-container')).toBeVisible();
  await page.keyboard.press('Escape');

  const kml = await exportTo(page, shell, join(session.home, 'track.kml'), () =>
    page.getByRole('tab', { name: 'KML' }).click(),
  );
  expect(String(kml)).toContain('<kml');

  await navigate(page, '/events/trap');
  // The tab shows that the page is there before the import button is looked for in vain.
  await expect(page.getByRole('tab', { name: 'Traps' })).toBeVisible();
  await expect(page.getByRole('button', { name: /^Import from/ })).toHaveCount(0);
  await navigate(page, '/positions');
  // The filter for local rows must survive the visit to another page.
  await expect(rows).toHaveCount(4);

  await comeBackOnline(page, cloud);
  // The client signs in once the cloud answers again, and must find the four positions that were
  // imported offline.
  const client = await CloudClient.signIn(cloud.url);
  expect(
    await client.call('POST /web/events/gps/get-count', { deviceIds: [41001], beforeUTC: '2016-01-01T00:00:00Z' }),
  ).toBe(4);

  await press(page, 'Reset');
  await page.getByRole('tab', { name: 'Animals' }).click();
  await tick(page, 'Select All');
  const zip = await exportTo(page, shell, join(session.home, 'animals.zip'), () =>
    choose(page, 'Files:', 'Multiple Files'),
  );
  // The archive is unpacked in memory, and the name of its first entry must carry the animal.
  expect(Object.keys(unzipSync(zip))[0]).toMatch(/^Positions-Animal101-/);
});

test('a narrow window chooses its collars and animals in a dialog', async ({ mainWindow: page }) => {
  await page.setViewportSize({ width: 1000, height: 900 });
  await navigate(page, '/positions');
  const rows = page.locator('tr[data-row-idx]');
  for (const [kind, item] of [
    ['Animals', 'Freya'],
    ['Collars', 'Collar 41003'],
  ]) {
    await press(page, 'Select Data');
    await openTab(page, kind);
    await tick(page, item);
    await press(page, 'Close');
    // The table shows the bare number of a collar, so "Collar 41003" is looked for as "41003";
    // "Freya" stays as it is.
    await expect(rows.first()).toContainText(item.replace('Collar ', ''));
  }
});
