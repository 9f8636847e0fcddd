import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { walkTour } from '../support/tours';

test('the welcome tour and the tours of the pages run to their ends and leave no dialog open', async ({
  mainWindow: page,
}) => {
  test.slow();
  const open = (name: string) => page.getByRole('link', { name, exact: true }).click();
  const take = async (tour: string, stepCount: number) => {
    await press(page, `${tour} Tour Guide`);
    await walkTour(page, stepCount);
  };

  await press(page, 'Help');
  await page.getByRole('menuitem', { name: 'First Steps' }).click();
  await walkTour(page, 14);
  await take('Dashboard', 4);

  await open('Map');
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  await page.locator('.map-focus-btn').waitFor();
  await take('Map', 9);

  await open('Commands');
  await take('Commands', 7);
  await page.locator('#data-button').hover();
  await open('Positions');
  await take('Positions', 7);
  await open('Animals');
  await expect(page.getByText('Freya').first()).toBeVisible();
  await take('Animals', 7);
  await page.locator('#devices-button').hover();
  await open('Collars');
  await page.locator('#telemetry-tab').waitFor();
  await take('Collars', 8);
});

test('a new user is welcomed once, and is shown around a connected collar', async ({ mainWindow: page, devices }) => {
  test.slow();
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage)) if (key.includes('tour-guide')) localStorage.removeItem(key);
  });
  await page.reload();
  const title = page.locator('.driver-popover-title');
  await expect(title).toHaveText('Welcome');
  await page.getByRole('button', { name: 'Next', exact: true }).click();
  await expect(title).toHaveText('Dashboard page');
  await page.keyboard.press('ArrowLeft');
  await devices.steer('plug', 'bluetoothStick');
  await expect(page.locator('.driver-popover-progress-text')).toHaveText('2 of 15');
  await page.locator('.driver-popover-close-btn').click();
  await devices.steer('unplug', 'bluetoothStick');

  await devices.steer('plug', 'collar');
  await page.getByRole('button', { name: 'Update', exact: true }).waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Device Connection Tour Guide' }).click();
  await walkTour(page, 6);

  await page.locator('#configuration-tab').click();
  await page.getByRole('navigation', { name: 'Categories' }).getByRole('button', { name: 'GPS Schedule' }).click();
  await walkTour(page, 2);
});
