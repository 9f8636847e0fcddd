/*
 * Drives the map page in the running app with real mouse input, once through the whole range of
 * its tools and once in a 1024 by 600 window. Both tests switch clustering off before they touch
 * single positions, because a click has to land on a painted dot and not on a cluster. The dots
 * lie on a canvas and are no elements, so the support helpers supply their screen coordinates.
 * Each step builds on the state left by the one before, which is why popups, tools and the time
 * slider are closed again along the way.
 */
import type { Locator } from '@playwright/test';
import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { openPositionPopup, paintedPoint, switchClusteringOff } from '../support/map';

test('the map shows the ticked collars, answers clicks, measures and plays the tracks back', async ({
  mainWindow: page,
}) => {
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  // Waiting for a cluster shows that the positions have arrived before the layers are changed.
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
  // The coordinates found for the popup serve again as the start of the measurement, so the view
  // must not move in between. The last point is clicked twice, and after that the popup has to
  // show a total such as "350 m" or "1.2 km".
  await page.mouse.click(dot.x, dot.y);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await expect(popup).toHaveText(/^Distance: [\d.]+ k?m$/);
  await press(page, 'Close popup');
  await expect(page.getByRole('button', { name: 'Measure Distance' })).not.toHaveAttribute('aria-pressed');

  await press(page, 'Show time slider');
  // The slider takes the painted positions off the map. They have to come back once it is closed,
  // which the poll for a painted point checks.
  await expect(page.locator('.leaflet-unifiedCanvas-pane canvas')).toHaveCount(0);
  await press(page, 'Speed up');
  await press(page, 'Speed up');
  await press(page, 'Play/Pause');
  await expect(page.getByRole('button', { name: 'Play/Pause' })).toHaveText('refresh');
  await press(page, 'Close time slider');
  await expect.poll(() => paintedPoint(page)).toBeDefined();

  await page.setViewportSize({ width: 1024, height: 600 });
  await page.getByRole('checkbox', { name: 'Collar 41001' }).uncheck();
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  const details = page.getByRole('region', { name: 'Map details panel' });
  // A trial click runs the checks of a real click without pressing, so it fails if something
  // covers the button in the small window.
  await details.getByRole('button', { name: 'Choose colour' }).click({ trial: true });
});

/** Whether a click on any of its corners would reach the element. */
const isUncovered = (element: Locator) =>
  element.evaluate((box) => {
    const { left, top, right, bottom } = box.getBoundingClientRect();
    // The corners are taken 8 pixels inside the box: one from x 100 to 300 is probed at 108 and
    // 292. For a point outside the window elementFromPoint gives null, which the box does not
    // contain, so a box that is cut off counts as covered.
    const corners = [left + 8, right - 8].flatMap((x) => [top + 8, bottom - 8].map((y) => [x, y] as const));
    return corners.every(([x, y]) => box.contains(document.elementFromPoint(x, y)));
  });

test('in a small window nothing covers a popup or the details panel', async ({ mainWindow: page }) => {
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await page.setViewportSize({ width: 1024, height: 600 });
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  await switchClusteringOff(page);
  const details = page.getByRole('region', { name: 'Map details panel' });
  const popup = page.locator('.leaflet-popup');

  // Window coordinates to which the dot is dragged, each near a different neighbour that could
  // cover the popup.
  const places = { besideTree: [280, 300], belowDetails: [800, 500], besideTools: [960, 300] };
  for (const [x, y] of Object.values(places)) {
    await press(page, 'Reset View');
    await expect.poll(() => paintedPoint(page)).toBeDefined();
    // The poll only waits and hands back no value, so the point is read again after it.
    const dot = (await paintedPoint(page))!;
    await page.mouse.move(dot.x, dot.y);
    await page.mouse.down();
    await page.mouse.move(x, y, { steps: 10 });
    // Otherwise the map goes on moving.
    await page.waitForTimeout(200);
    await page.mouse.up();
    await page.mouse.click(x, y);
    await expect(details).toBeVisible();
    await expect.poll(() => isUncovered(popup)).toBe(true);

    await press(page, 'Close popup');
    // This click on the map hides the details panel, so the next round starts without it.
    await page.mouse.click(300, 80);
    await expect(details).toBeHidden();
  }

  await press(page, 'Show time slider');
  await page.getByText('Collar 41001', { exact: true }).click();
  await expect.poll(() => isUncovered(details)).toBe(true);
});
