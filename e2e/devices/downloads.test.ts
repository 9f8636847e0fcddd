import type { Page } from '@playwright/test';
import { join } from 'node:path';
import type { DeviceName } from '#stand-ins/devices/roster';
import { exportTo } from '../support/export-to';
import { expect, test } from '../support/fixtures';
import { navigate } from '../support/navigate';

// Every device is read in full when it is plugged in, which takes its time on a busy machine.
test.describe.configure({ timeout: 240_000 });

function screen(page: Page) {
  const rows = (within: string, id: number) =>
    page.locator(`${within} tr[data-row-idx]`).filter({ hasText: String(id) });
  const device = (id: number) => rows('.table-container', id);
  return {
    device,
    sidebarRow: (id: number) => rows('.sidebar', id),
    press: (name: string) => page.getByRole('button', { name, exact: true }).last().click(),
    openTab: (name: string) => page.getByRole('tab', { name, exact: true }).click(),
    declineFirmwareOffers: () => page.evaluate(() => localStorage.setItem('doNotShowFirmwarePopup', 'true')),
    async openDevice(id: number) {
      await navigate(page, '/local');
      await expect(device(id)).toContainText('read');
      // A device that was chosen on another page opens by itself.
      const isOpen = await page
        .locator('quillmark-details-top-bar')
        .filter({ hasText: String(id) })
        .count();
      if (!isOpen) await device(id).getByText(String(id), { exact: true }).click();
    },
    /** The download history shows itself whenever another device begins. */
    async closeHistory() {
      await page.getByRole('heading', { name: 'Download history' }).waitFor();
      await page.keyboard.press('Escape');
    },
    async setBeaconFrequency(megahertz: string) {
      await page.getByRole('button', { name: 'Beacon', exact: true }).click();
      const field = page.locator('.parameter-row').filter({ hasText: 'Beacon Frequency' }).getByRole('spinbutton');
      await field.first().fill(megahertz);
      await field.first().blur();
    },
  };
}

test('a collar gives its records, its recordings and its live motion', async ({
  mainWindow: page,
  shell,
  session,
  cloud,
  devices,
}) => {
  const { press, openTab, openDevice, closeHistory, declineFirmwareOffers } = screen(page);
  const download = (title: string) =>
    page
      .locator('desktop-data-download')
      .filter({ hasText: title })
      .getByRole('button', { name: /^Download$/ });
  await declineFirmwareOffers();
  await devices.steer('plug', 'collar');
  await openDevice(41001);

  await test.step('live motion is watched, fitted and exported', async () => {
    await openTab('Live');
    await press('ACC');
    await page.evaluate(
      () =>
        new Promise<void>((done) => {
          let count = 0;
          _desktop.connectionCall.onMotionData(() => {
            if (++count > 30) done();
          });
        }),
    );
    await press('Stop');
    await openTab('Scatter');
    await press('Offset');
    await expect(page.locator('desktop-offset-badge')).toContainText(/R: (0\.9|1\.0)/);
    await openTab('Table');
    expect(String(await exportTo(page, shell, join(session.home, 'live.csv'))).split('\n').length).toBeGreaterThan(30);
  });

  await test.step('a motion download is cancelled, and resumes by itself after a break', async () => {
    await openTab('Data');
    await devices.steer('setDelay', { device: 'collar', milliseconds: 700 });
    await download('Motion Data').click();
    await closeHistory();
    await press('Cancel Download');
    await expect(page.getByRole('button', { name: /^Retry Download/ })).toHaveCount(1);

    await devices.steer('setDelay', { device: 'collar', milliseconds: 0 });
    // The field's one packet passes, and two of the acceleration's three.
    await devices.steer('addFault', { device: 'collar', kind: 'badAcknowledgement', after: 3 });
    await download('Motion Data').click();
    await expect(page.getByRole('button', { name: 'view in motion tab' })).toHaveCount(2, { timeout: 60_000 });
    expect(shell.output.match(/invoke: connectionCall.readData/g)?.length).toBeGreaterThan(3);
  });

  await test.step('an upload that the cloud fails is only a warning', async () => {
    await cloud.steer('addFault', { path: 'upload', status: 500, times: 100 });
    await download('Position and Event Data').click();
    await expect(page.locator('[data-type=POSITION]').getByLabel(/^Data download successful/)).toBeVisible();
    await expect(download('Position and Event Data')).toBeEnabled({ timeout: 60_000 });
  });
});

test('a terminal is filled and emptied', async ({ mainWindow: page, devices }) => {
  const { sidebarRow, press, openTab, openDevice, ...controls } = screen(page);
  const act = (id: number, name: string) => sidebarRow(id).getByRole('button', { name }).click();
  await controls.declineFirmwareOffers();
  await devices.steer('plug', 'terminal');
  await openDevice(901);

  await test.step('pasted collars are added and given a command', async () => {
    await openTab('Commands');
    await page.getByRole('combobox', { name: 'Add collars to terminal' }).evaluate((field) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text', '41001; 41004 41006');
      field.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
    });
    await press('Add collar');
    await expect(sidebarRow(41004)).toBeVisible();
    await act(41001, 'New terminal command');
    await controls.setBeaconFrequency('151.5');
    await press('Send');
    await press('Confirm');
    await expect(page.getByRole('dialog', { includeHidden: true })).toHaveText([/Terminal Command Written/]);
    await press('Close');
    await expect(sidebarRow(41001)).toContainText('Beacon Frequency');
    await act(41001, 'View terminal command');
    await expect(page.getByRole('dialog')).toContainText('151.5');
    await press('Close');
    await act(41001, 'Remove terminal command');
    await expect(sidebarRow(41001)).not.toContainText('Beacon Frequency');
  });

  await test.step('a drop-off is removed and added', async () => {
    await openTab('Drop Off');
    await act(61001, 'Remove drop off from terminal');
    await press('Confirm');
    await expect(page.getByText('No drop offs stored on this terminal')).toBeVisible();
    await page.getByRole('combobox', { name: 'Add drop offs to terminal' }).fill('61001');
    await page.getByRole('option').click();
    await page.keyboard.press('Escape');
    await press('Add drop off');
    await expect(sidebarRow(61001)).toContainText('Internal');
  });

  await test.step('downloaded positions open in their table', async () => {
    await openTab('Data');
    await act(41002, 'Download data from terminal');
    await expect(sidebarRow(41002).getByRole('button', { name: 'View in Log table' })).toBeVisible();
    await act(41002, 'View in Position table');
    await expect(page).toHaveURL(/\/positions$/);
    await expect(page.locator('tr[data-row-idx]').first()).toContainText('41002');
  });
});

test('three collars are compared, written to and downloaded', async ({ mainWindow: page, devices }) => {
  const { device, sidebarRow, press, openTab, closeHistory, ...controls } = screen(page);
  await controls.declineFirmwareOffers();
  const ids = [41001, 41002, 41005];
  for (const name of ['collar', 'bluetoothStick'] as const) await devices.steer('plug', name);
  for (const id of ids) await expect(device(id)).toContainText('read', { timeout: 60_000 });
  await navigate(page, '/events/mortality');
  await expect(page.locator('desktop-local-page')).toHaveCount(0);
  await page.evaluate((ids) => {
    sessionStorage.setItem('DeviceIds', JSON.stringify(ids.map((id) => ({ id, checked: true }))));
  }, ids);
  await navigate(page, '/local');
  await expect(page.getByText('Device 41005')).toBeVisible();
  const equalRow = page.getByRole('tabpanel').getByText('Beacon Power', { exact: true });
  await expect(equalRow).toHaveCount(0);
  await page.getByRole('radio', { name: 'All' }).click();
  await expect(equalRow).toBeVisible();

  await openTab('Configuration');
  await controls.setBeaconFrequency('151.5');
  await press('Submit');
  await press('Confirm');
  const frequencyOf = async (name: DeviceName) => (await devices.steer('inspect', name)).parameters['132:1'];
  // The closing dialog hides the page's buttons, so only the devices can tell that the writes have happened.
  for (const name of ['collar', 'bluetoothCollar'] as const) {
    await expect.poll(() => frequencyOf(name), { timeout: 60_000 }).toBe('151500000');
  }
  await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 60_000 });
  await expect(page.getByRole('button', { name: 'Discard changes' })).toHaveCount(0, { timeout: 60_000 });
  expect(await frequencyOf('colleaguesCollar')).not.toBe('151500000');

  await openTab('Data');
  await press('Download All');
  await closeHistory();
  for (const id of ids) await expect(sidebarRow(id)).toContainText(/fixes\s*check/, { timeout: 60_000 });
});
