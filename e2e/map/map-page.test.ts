import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { openPositionPopup, paintedPoint, switchClusteringOff } from '../support/map';

test('the map shows the ticked collars, answers clicks, measures and plays the tracks back', async ({
  mainWindow: page,
}) => {
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  await expect(page.locator('.marker-cluster').first()).toBeVisible();

  await press(page, 'Manage Layers');
  await page.getByRole('radio', { name: 'Terrain' }).check();
  await expect(page.locator('.leaflet-tile').first()).toHaveAttribute('src', /terrain/);
  await press(page, 'Manage Layers');
  await switchClusteringOff(page);

  const popup = page.locator('.leaflet-popup-content');
  const dot = await openPositionPopup(page, 'Collar ID: 41001');
  await expect(page.getByRole('region', { name: 'Map details panel' })).toContainText('41001');
  await press(page, 'Close popup');
  await expect(popup).toHaveCount(0);

  await press(page, 'Measure Distance');
  await page.mouse.click(dot.x, dot.y);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await expect(popup).toHaveText(/^Distance: [\d.]+ k?m$/);
  await press(page, 'Close popup');
  await expect(page.getByRole('button', { name: 'Measure Distance' })).not.toHaveAttribute('aria-pressed');

  await press(page, 'Show time slider');
  await expect(page.locator('.leaflet-unifiedCanvas-pane canvas')).toHaveCount(0);
  await press(page, 'Speed up');
  await press(page, 'Speed up');
  await press(page, 'Play/Pause');
  await expect(page.getByRole('button', { name: 'Play/Pause' })).toHaveText('refresh', { timeout: 30_000 });
  await press(page, 'Close time slider');
  await expect.poll(() => paintedPoint(page)).toBeDefined();

  await page.setViewportSize({ width: 1024, height: 600 });
  await page.getByRole('checkbox', { name: 'Collar 41001' }).uncheck();
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  const details = page.getByRole('region', { name: 'Map details panel' });
  await details.getByRole('button', { name: 'Choose colour' }).click({ trial: true });
});
