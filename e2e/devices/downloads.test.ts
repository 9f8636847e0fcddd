/*
 * Follows data out of the devices: live motion, downloads from a collar, the contents of a
 * terminal, and several collars handled at once. Each test prepares its devices through
 * `devices.steer`, acts on the page and then checks the page, an exported file or the device.
 * Delays keep a transfer running long enough to interrupt it, and are taken back before the steps
 * that should run at full speed. Steps within a test build on each other and cannot be reordered.
 */
import type { Page } from '@playwright/test';
import { join } from 'node:path';
import type { DeviceName } from '#stand-ins/devices/roster';
import { setBeaconFrequency } from '../support/commands';
import { openTab, press, tick } from '../support/controls';
import { exportTo } from '../support/export-to';
import { declineEnding } from '../support/ending';
import { expect, test } from '../support/fixtures';
import {
  closeDownloadHistory,
  declineFirmwareOffers,
  deviceRow,
  downloadButton,
  openDevice,
} from '../support/local-devices';
import { openPage } from '../support/navigate';

// Every device is read in full when it is plugged in, which takes its time on a busy machine.
test.describe.configure({ timeout: 240_000 });

const sidebarRow = (page: Page, id: number) =>
  page.locator('.sidebar tr[data-row-idx]').filter({ hasText: String(id) });

test('a collar gives its records, its recordings and its live motion', async ({
  mainWindow: page,
  shell,
  session,
  cloud,
  devices,
}) => {
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'collar');
  await openDevice(page, 41001);

  await test.step('live motion is watched, fitted and exported', async () => {
    await openTab(page, 'Live');
    await press(page, 'ACC');
    // Runs in the page and resolves at the 31st motion event, so the table exported later has
    // enough rows.
    await page.evaluate(
      () =>
        new Promise<void>((done) => {
          let count = 0;
          _desktop.connectionCall.onMotionData(() => {
            if (++count > 30) done();
          });
        }),
    );
    await press(page, 'Stop');
    await openTab(page, 'Scatter');
    await press(page, 'Offset');
    // Accepts any R that begins with 0.9 or 1.0, since the fit need not come out the same each
    // time.
    await expect(page.locator('desktop-offset-badge')).toContainText(/R: (0\.9|1\.0)/);
    await openTab(page, 'Table');
    expect(String(await exportTo(page, shell, join(session.home, 'live.csv'))).split('\n').length).toBeGreaterThan(30);
  });

  await test.step('a motion download is cancelled, and resumes by itself after a break', async () => {
    await openTab(page, 'Data');
    // Three seconds per answer leave time to close the history and cancel before the download is
    // done.
    await devices.steer('setDelay', { device: 'collar', milliseconds: 3000 });
    await downloadButton(page, 'Motion Data').click();
    await closeDownloadHistory(page);
    // A disabled reload shows that the download is still running, so there is something to cancel.
    await expect(page.getByRole('button', { name: 'Reload device' })).toBeDisabled();
    await press(page, 'Cancel Download');
    await expect(page.getByRole('button', { name: /^Retry Download/ })).toHaveCount(1);

    await devices.steer('setDelay', { device: 'collar', milliseconds: 0 });
    // The field's one packet passes, and two of the acceleration's three.
    await devices.steer('addFault', { device: 'collar', kind: 'badAcknowledgement', after: 3 });
    await downloadButton(page, 'Motion Data').click();
    await expect(page.getByRole('button', { name: 'view in motion tab' })).toHaveCount(2);
    // The fault interrupts the second download without a further click, so the extra reads come
    // from resuming. The output covers the whole test, and the cancelled attempt is counted too.
    expect(shell.output.match(/invoke: connectionCall.readData/g)?.length).toBeGreaterThan(3);
  });

  await test.step('an upload that the cloud fails is only a warning', async () => {
    // Fails up to 100 uploads, so that repeated attempts do not get through either. The download
    // from the collar must still be called successful.
    await cloud.steer('addFault', { path: 'upload', status: 500, times: 100 });
    await downloadButton(page, 'Position and Event Data').click();
    await expect(page.locator('[data-type=POSITION]').getByLabel(/^Data download successful/)).toBeVisible();
    await expect(downloadButton(page, 'Position and Event Data')).toBeEnabled();
  });
});

test('a terminal is filled and emptied', async ({ mainWindow: page, devices, session }) => {
  const act = (id: number, name: string) => sidebarRow(page, id).getByRole('button', { name }).click();
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'terminal');
  await openDevice(page, 901);

  await test.step('pasted collars are added and given a command', async () => {
    await openTab(page, 'Commands');
    // Dispatches a paste event built in the page, which leaves the system clipboard alone. The ids
    // are separated by a semicolon and by a space to try both.
    await page.getByRole('combobox', { name: 'Add collars to terminal' }).evaluate((field) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text', '41001; 41004 41006');
      field.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
    });
    // Keeps the terminal busy while the end of the session is declined; without the delay the
    // change could be over by then.
    await devices.steer('setDelay', { device: 'terminal', milliseconds: 1000 });
    await press(page, 'Add collar');
    await declineEnding(page, session, 'A terminal is still being changed');
    await devices.steer('setDelay', { device: 'terminal', milliseconds: 0 });
    await expect(sidebarRow(page, 41004)).toBeVisible();
    await act(41001, 'New terminal command');
    await setBeaconFrequency(page, '151.5');
    await press(page, 'Send');
    await press(page, 'Confirm');
    // Given a list, `toHaveText` requires exactly one dialog, hidden ones included, so the
    // confirmation must have gone by now.
    await expect(page.getByRole('dialog', { includeHidden: true })).toHaveText([/Terminal Command Written/]);
    await press(page, 'Close');
    await expect(sidebarRow(page, 41001)).toContainText('Beacon Frequency');
    await act(41001, 'View terminal command');
    await expect(page.getByRole('dialog')).toContainText('151.5');
    await press(page, 'Close');
    await act(41001, 'Remove terminal command');
    await expect(sidebarRow(page, 41001)).not.toContainText('Beacon Frequency');
  });

  await test.step('a drop-off is removed and added', async () => {
    await openTab(page, 'Drop Off');
    await act(61001, 'Remove drop off from terminal');
    await press(page, 'Confirm');
    await expect(page.getByText('No drop offs stored on this terminal')).toBeVisible();
    await page.getByRole('combobox', { name: 'Add drop offs to terminal' }).fill('61001');
    await page.getByRole('option').click();
    // Closes the list of options, which would otherwise stay open over the page.
    await page.keyboard.press('Escape');
    await press(page, 'Add drop off');
    await expect(sidebarRow(page, 61001)).toContainText('Internal');
  });

  await test.step('downloaded positions open in their table', async () => {
    await openTab(page, 'Data');
    await act(41002, 'Download data from terminal');
    // The view button appears with the downloaded data, so waiting for it keeps the next click
    // from coming too early.
    await expect(sidebarRow(page, 41002).getByRole('button', { name: 'View in Log table' })).toBeVisible();
    await act(41002, 'View in Position table');
    await expect(page).toHaveURL(/\/positions$/);
    await expect(page.locator('tr[data-row-idx]').first()).toContainText('41002');
  });
});

test('three collars are compared, written to and downloaded', async ({ mainWindow: page, devices }) => {
  await declineFirmwareOffers(page);
  const ids = [41001, 41002, 41005];
  // Both collars get the same power before they are read, so the shared field can show one value,
  // 7.
  for (const device of ['collar', 'bluetoothCollar'] as const) {
    await devices.steer('setParameters', { device, values: { '132:2': '7' } });
  }
  for (const name of ['collar', 'bluetoothStick'] as const) await devices.steer('plug', name);
  // "read" also matches "read/write", so the check holds for collars with either kind of access.
  for (const id of ids) await expect(deviceRow(page, id)).toContainText('read');
  // The parameter hides the outer `ids`, so only the collars passed in are ticked.
  const openTogether = async (...ids: number[]) => {
    await openPage(page, '/map', 'Map');
    for (const id of ids) await tick(page, `Collar ${id}`);
    await page.getByRole('link', { name: 'Local Devices' }).click();
  };

  await test.step('a written value is what the next edit is compared with', async () => {
    await openTogether(41001, 41002);
    await openTab(page, 'Configuration');
    await press(page, 'Beacon');
    const power = page.locator('.parameter-row', { hasText: 'Beacon Power' }).getByRole('textbox').first();
    await expect(power).toHaveValue('7');
    await power.fill('2');
    await power.blur();
    await press(page, 'Submit');
    await press(page, 'Confirm');
    // An open dialog hides the page's buttons.
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect(page.getByRole('button', { name: 'Discard changes' })).toHaveCount(0);
    await expect(power).toHaveValue('2');
    // The 7 was read at first, but 2 has been written since. Compared with the old reading, 7
    // would be no change and Submit would stay disabled.
    await power.fill('7');
    await power.blur();
    await expect(page.getByRole('button', { name: 'Submit' })).toBeEnabled();
    // Leaves no edit behind that the later Submit would write as well.
    await press(page, 'Discard changes');
    await openTab(page, 'Telemetry');
  });

  // The first two are still ticked, so this adds the third to the comparison.
  await openTogether(41005);
  await expect(page.getByText('Device 41005')).toBeVisible();
  // A parameter that is equal in all three collars, and therefore hidden until "All" is chosen.
  const equalRow = page.getByRole('tabpanel').getByText('Beacon in Mortality', { exact: true });
  await expect(equalRow).toHaveCount(0);
  await page.getByRole('radio', { name: 'All' }).click();
  await expect(equalRow).toBeVisible();

  await openTab(page, 'Configuration');
  await setBeaconFrequency(page, '151.5');
  await press(page, 'Submit');
  await press(page, 'Confirm');
  const frequencyOf = async (name: DeviceName) => (await devices.steer('inspect', name)).parameters['132:1'];
  // The closing dialog hides the page's buttons, so only the devices can tell that the writes have happened.
  for (const name of ['collar', 'bluetoothCollar'] as const) {
    await expect.poll(() => frequencyOf(name)).toBe('151500000');
  }
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Discard changes' })).toHaveCount(0);
  // The third collar is open as well, but the same Submit must leave its frequency alone. It is
  // read after both writes have been seen.
  expect(await frequencyOf('colleaguesCollar')).not.toBe('151500000');

  await openTab(page, 'Data');
  await press(page, 'Download All');
  await closeDownloadHistory(page);
  // Each of the three rows must report its fixes as done, the one that was not written to
  // included.
  for (const id of ids) await expect(sidebarRow(page, id)).toContainText(/fixes\s*check/);
});
