import { openTab, press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { declineFirmwareOffers, deviceRow, openDevice } from '../support/local-devices';

// Every device is read in full when it is plugged in, which takes its time on a busy machine.
test.describe.configure({ timeout: 240_000 });

test('edits outlast a declined reload and a second link, and go together with a factory reset', async ({
  mainWindow: page,
  devices,
}) => {
  const held = async () => (await devices.steer('inspect', 'secondCollar')).parameters;
  await declineFirmwareOffers(page);
  await devices.steer('setParameters', { device: 'secondCollar', values: { '132:1': '151000000' } });
  await devices.steer('plug', 'secondCollar');
  await openDevice(page, 41003);
  await devices.steer('plug', 'radioStick');
  await devices.steer('setMagnet', { device: 'secondCollar', isOn: false });
  // The radio link reads it in a window of its own, which takes the focus.
  await expect(deviceRow(page, 41003).filter({ hasText: 'Active' })).toHaveCount(2, { timeout: 60_000 });
  await page.bringToFront();
  await openTab(page, 'Configuration');
  await press(page, /^\s*Beacon\s*\d*\s*$/);
  const parameter = (name: string) => page.locator('.parameter-row').filter({ hasText: name }).first();
  const power = parameter('Beacon Power').getByRole('textbox');
  await power.fill('7');
  await power.press('Tab');
  await expect(page.getByRole('button', { name: 'Submit' })).toBeEnabled();

  for (const ask of [() => page.locator('#sync-button').click(), () => page.keyboard.press('F5')]) {
    await ask();
    const question = page.getByRole('dialog', { name: 'Unsaved Changes' });
    await question.getByRole('button', { name: 'Cancel' }).click();
    await expect(question).toHaveCount(0);
    await expect(power).toHaveValue('7');
  }

  await devices.steer('unplug', 'radioStick');
  await expect(deviceRow(page, 41003)).toHaveCount(1);
  await expect(power).toHaveValue('7');

  await parameter('Beacon Frequency')
    .getByRole('button', { name: /^Reset to factory value: 1/ })
    .click();
  await press(page, 'Submit');
  await press(page, 'Confirm');
  await expect.poll(held).toMatchObject({ '132:2': '7' });
  expect(await held()).not.toHaveProperty('132:1');
});
