import { expect } from '@playwright/test';
import { test } from '../support/fixtures';
import { navigate } from '../support/navigate';

test.use({ project: 'demo' });

test('shared motion files become charts and a reconstructed path', async ({ mainWindow: page, shell }) => {
  test.slow();
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const tab = (name: string) => page.locator('desktop-side-tabs > nav').getByRole('tab', { name });
  const rows = (hasText: string) => page.getByRole('row').filter({ hasText });

  await navigate(page, '/motion');
  await button(/Shared Motion Files/).click();
  for (const count of [1, 2]) {
    await rows('Available').first().getByRole('button', { name: 'Download' }).click();
    await expect(rows('Downloaded')).toHaveCount(count);
  }
  await page.keyboard.press('Escape');

  await navigate(page, '/dead-reckoning-sessions');
  await button('View motion data').click();
  await expect(page.getByRole('row').getByRole('checkbox', { checked: true })).toHaveCount(2);
  await tab('Scatter').click();
  await expect(page.locator('desktop-offset-badge')).toHaveCount(2);
  await expect(page.locator('desktop-motion-scatter canvas').first()).toBeVisible();

  await navigate(page, '/dead-reckoning-sessions');
  await page.getByRole('cell', { name: '41001' }).click();
  await button('Use full data').click();
  await button('Calibrate').click();
  await expect(tab('Map')).toBeEnabled({ timeout: 240_000 });
  await button('Stop').click();

  await tab('Table').click();
  await expect(rows('EST').first()).toBeVisible();
  await button('Show this page on map').click();
  await expect(page.locator('.leaflet-drPath-pane canvas')).toBeVisible();
  await expect(page.locator('desktop-time-slider time')).toHaveText([/00:00:00$/, /00:10:00$/]);

  await tab('Calibration').click();
  await button('Clear').click();
  await button('Confirm').click();
  await expect(button('Use full data')).toBeVisible();
  // The content security policy reports here what the 3-D library tries to evaluate.
  expect(shell.pageErrors).toEqual([]);
});
