/*
 * Checks that configuration edits and half-finished commands survive whatever interrupts them:
 * reloads, unplugging, running writes, synchronisation and changes of page. Each test works the
 * page as a user would and uses `devices.steer` to plug, slow down or inspect the devices. What
 * matters is compared on both sides, in the field on the page and in the parameters that the
 * device reports. Delays are set just before a write, so that the next steps happen while it is
 * still running.
 */
import type { Page } from '@playwright/test';
import { beginRemoteCommand, setBeaconFrequency } from '../support/commands';
import { button, openTab, press, tick } from '../support/controls';
import { declineEnding } from '../support/ending';
import { expect, test } from '../support/fixtures';
import { declineFirmwareOffers, deviceRow, openDevice } from '../support/local-devices';
import { openPage } from '../support/navigate';

// Every device is read in full when it is plugged in, which takes its time on a busy machine.
test.describe.configure({ timeout: 240_000 });

/**
 * The pattern allows digits after the word but rejects longer names such as "Beacon Power".
 */
const openBeacon = (page: Page) => press(page, /^\s*Beacon\s*\d*\s*$/);
const parameter = (page: Page, name: string) => page.locator('.parameter-row').filter({ hasText: name }).first();

test('edits outlast a reload, a declined logout or closing and a second link, go together with a factory reset, and end with one of all', async ({
  mainWindow: page,
  devices,
  session,
}) => {
  // Asks the device itself, so a value that is merely shown on the page cannot satisfy the test.
  const held = async () => (await devices.steer('inspect', 'secondCollar')).parameters;
  await declineFirmwareOffers(page);
  // Set before plugging in, so that the collar is read with a frequency of its own, which the test
  // can later reset to the factory value.
  await devices.steer('setParameters', { device: 'secondCollar', values: { '132:1': '151000000' } });
  await devices.steer('plug', 'secondCollar');
  await openDevice(page, 41003);
  await devices.steer('plug', 'radioStick');
  // The same collar is now reachable by cable and by radio, hence two rows with one id below.
  await devices.steer('setMagnet', { device: 'secondCollar', isOn: false });
  // The radio link reads it in a window of its own, which takes the focus.
  await expect(deviceRow(page, 41003).filter({ hasText: 'Active' })).toHaveCount(2);
  await page.bringToFront();
  await openTab(page, 'Configuration');
  await openBeacon(page);
  const power = parameter(page, 'Beacon Power').getByRole('textbox');
  await power.fill('7');
  await power.press('Tab');
  await expect(page.getByRole('button', { name: 'Submit' })).toBeEnabled();

  // Submit was enabled first, which shows that the page had taken the edit before the reload.
  // `power` is a locator and is looked up at each use, so it also finds the field of the reloaded
  // page.
  await page.keyboard.press('F5');
  await declineEnding(page, session, 'Unsaved changes in the configuration');
  await expect(power).toHaveValue('7');

  // Only the second link goes; the collar stays on its cable, and the edit must stay with it.
  await devices.steer('unplug', 'radioStick');
  await expect(deviceRow(page, 41003)).toHaveCount(1);
  await expect(power).toHaveValue('7');

  // The reset waits beside the edited power until Submit, so one write carries both.
  await parameter(page, 'Beacon Frequency')
    .getByRole('button', { name: /^Reset to factory value: 1/ })
    .click();
  await press(page, 'Submit');
  await press(page, 'Confirm');
  await expect.poll(held).toMatchObject({ '132:2': '7' });
  // A reset parameter disappears from what the collar holds; no factory value is stored in its
  // place. One look is enough, as the poll has already seen the write arrive.
  expect(await held()).not.toHaveProperty('132:1');

  await deviceRow(page, 41003).getByRole('button').last().click();
  await page.getByRole('menuitem', { name: 'Reset Parameter to Factory' }).click();
  await press(page, 'Yes');
  // The page shows 10 although the collar has no entry for the power any more.
  await expect(power).toHaveValue('10');
  expect(await held()).not.toHaveProperty('132:2');
});

test('edits of two collars outlast their absence, a running write and another tab', async ({
  mainWindow: page,
  devices,
}) => {
  const names = ['collar', 'secondCollar'] as const;
  // Waits for both rows to say "read/write", because a collar that is still being read cannot be
  // configured yet.
  const plugBoth = async () => {
    for (const name of names) await devices.steer('plug', name);
    for (const id of [41001, 41003]) {
      await expect(deviceRow(page, id)).toContainText('read/write');
    }
  };
  const power = parameter(page, 'Beacon Power').getByRole('textbox');
  const frequency = parameter(page, 'Beacon Frequency').getByRole('spinbutton');
  const submit = button(page, 'Submit');

  await declineFirmwareOffers(page);
  await plugBoth();
  await openPage(page, '/map', 'Map');
  // Ticking both collars on the map makes the configuration page edit them together.
  for (const id of [41001, 41003]) await tick(page, `Collar ${id}`);
  await page.getByRole('link', { name: 'Local Devices' }).click();
  await openTab(page, 'Configuration');
  await openBeacon(page);
  await power.fill('7');
  await power.press('Tab');

  for (const name of names) await devices.steer('unplug', name);
  // Without this wait the collars could be back before the page had noticed that they were gone,
  // and the test would prove nothing.
  await expect(page.getByText('No devices connected')).toBeVisible();
  await plugBoth();
  await openBeacon(page);
  await expect(power).toHaveValue('7');

  // Slows both writes so that the frequency can be typed while the power is still being written.
  for (const device of names) await devices.steer('setDelay', { device, milliseconds: 1500 });
  await press(page, 'Submit');
  await press(page, 'Confirm');
  await frequency.fill('151.5');
  await frequency.press('Tab');
  // Disabled and then enabled, in this order, marks the write as running and then finished. That
  // Submit comes back shows that the frequency typed meanwhile is still waiting.
  await expect(submit).toBeDisabled();
  await expect(submit).toBeEnabled();
  await expect(power).toHaveValue('7');

  await openTab(page, 'Telemetry');
  await openTab(page, 'Configuration');
  await openBeacon(page);
  await expect(frequency).toHaveValue('151.5');
  await press(page, 'Submit');
  await press(page, 'Confirm');
  // The power comes from the first write and the frequency from the second, and both collars must
  // hold both.
  for (const name of names) {
    await expect
      .poll(async () => (await devices.steer('inspect', name)).parameters)
      .toMatchObject({ '132:1': '151500000', '132:2': '7' });
  }
});

test('a remote command keeps what was typed when the user goes back, or a collar that is plugged in brings its page', async ({
  mainWindow: page,
  devices,
}) => {
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'collar');
  await openDevice(page, 41001);
  await openPage(page, '/map', 'Map');
  await tick(page, 'Collar 41001');
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  await beginRemoteCommand(page, 41001);
  await setBeaconFrequency(page, '151.3');
  await page.goBack();
  await expect(page).toHaveURL(/commands$/);

  // Plugging in a collar moves the user to the local page while the command is still unsent. The
  // confirmation must then show the 151.3 typed before both changes of page.
  await devices.steer('plug', 'secondCollar');
  await expect(page).toHaveURL(/local$/);
  await press(page, 'Send');
  const confirmation = page.getByRole('dialog', { name: 'Confirmation' });
  await expect(confirmation).toContainText('151.300 MHz');
  // Cancelling leaves the command unsent, which is why closing it afterwards asks once more.
  await confirmation.getByRole('button', { name: 'Cancel' }).click();
  await press(page, 'Close');
  await page.getByRole('dialog', { name: 'Unsent Command' }).getByRole('button', { name: 'Confirm' }).click();
  // The collar that was ticked opens now that the editors are free.
  await expect(page.locator('desktop-local-sidebar-layout')).toBeVisible();
});

test('a fence begun during a write is kept, a synchronisation that brings other settings changes neither edits nor what the collar holds, and a write goes on beneath another page', async ({
  mainWindow: page,
  devices,
  cloud,
  session,
}) => {
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'collar');
  await openDevice(page, 41001);
  await openTab(page, 'Configuration');
  await openBeacon(page);
  const power = parameter(page, 'Beacon Power').getByRole('textbox');
  await power.fill('7');
  await power.press('Tab');
  await press(page, 'Virtual Fence Map');
  await devices.steer('setDelay', { device: 'collar', milliseconds: 1500 });
  await press(page, 'Submit');
  await press(page, 'Confirm');

  await press(page, 'Draw');
  const map = page.locator('.leaflet-container');
  const click = (x: number, y: number) => map.click({ position: { x, y } });
  // Only the first corner is set while the write runs. The success message must appear with the
  // fence half drawn.
  await click(500, 100);
  await expect(page.getByText('Parameter written successfully to device 41001.')).toBeVisible();
  // The power is written and an unfinished fence is not yet an edit, so there is nothing to
  // submit.
  await expect(button(page, 'Submit')).toHaveCount(0);
  // The last click returns to the first corner and closes the outline.
  for (const [x, y] of [
    [560, 100],
    [560, 160],
    [500, 160],
    [500, 100],
  ])
    await click(x, y);
  await expect(button(page, 'Edit Fence 2')).toBeVisible();

  const { record } = (await cloud.steer('state')).items.collar[41001];
  // Gives the cloud a 9 where the collar holds the 7 that was just written, so the synchronisation
  // really brings a different value.
  const parameterDataList = record.parameterDataList?.map((entry) =>
    entry.isUserData && entry.data === '7' ? { ...entry, data: '9' } : entry,
  );
  // Guards the test itself: if no entry had matched, the synchronisation would bring nothing new
  // and the checks below would pass for no reason.
  expect(parameterDataList).not.toEqual(record.parameterDataList);
  await cloud.steer('putItem', { kind: 'collar', record: { id: 41001, parameterDataList } });
  await page.locator('desktop-online-offline-toggle').getByRole('button').click();
  await expect(page.getByText('Synchronized successfully with Tarvola Web.')).toBeVisible();
  for (const name of ['Fence 1', 'Fence 2']) await expect(button(page, `Edit ${name}`)).toBeVisible();
  await openBeacon(page);
  await expect(power).toHaveValue('7');
  // Long enough for the write to be still running after the move to the map, where ending the
  // session must be declined. The two fences in the collar then show that it finished there.
  await devices.steer('setDelay', { device: 'collar', milliseconds: 12_000 });
  await press(page, 'Submit');
  await press(page, 'Confirm');
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await expect(page).toHaveURL(/map$/);
  await declineEnding(page, session, 'A device is still being changed');
  await expect.poll(async () => (await devices.steer('inspect', 'collar')).fence).toHaveLength(2);
});
