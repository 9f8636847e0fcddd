import { expect, type Page } from '@playwright/test';
import { test } from '../support/fixtures';

/** The window position of a pixel that the positions' canvas has painted solid, if there is one clear of the panels. */
function paintedPoint(page: Page) {
  return page.locator('.leaflet-unifiedCanvas-pane canvas').evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas;
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
    const { left, top } = canvas.getBoundingClientRect();
    const isSolid = (x: number, y: number) => data[(y * width + x) * 4 + 3] === 255;
    for (let y = 2; y < height - 2; y++) {
      for (let x = 300; x < width - 300; x++) {
        if ([-2, 2].every((step) => isSolid(x + step, y) && isSolid(x, y + step))) return { x: left + x, y: top + y };
      }
    }
    return undefined;
  });
}

test('the map shows the ticked collars, answers clicks, measures and plays the tracks back', async ({
  mainWindow: page,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  await expect(page.locator('.marker-cluster').first()).toBeVisible();

  await press('Manage Layers');
  await page.getByRole('radio', { name: 'Terrain' }).check();
  await expect(page.locator('.leaflet-tile').first()).toHaveAttribute('src', /terrain/);
  await page.getByRole('checkbox', { name: 'Clustering' }).uncheck();
  await expect(page.locator('.marker-cluster')).toHaveCount(0);
  await press('Manage Layers');

  const popup = page.locator('.leaflet-popup-content');
  await expect.poll(() => paintedPoint(page)).toBeDefined();
  const dot = (await paintedPoint(page))!;
  await page.mouse.click(dot.x, dot.y);
  await expect(popup).toContainText('Collar ID: 41001');
  await expect(page.getByRole('region', { name: 'Map details panel' })).toContainText('41001');
  await press('Close popup');
  await expect(popup).toHaveCount(0);

  await press('Measure Distance');
  await page.mouse.click(dot.x, dot.y);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await page.mouse.click(dot.x + 40, dot.y + 150);
  await expect(popup).toHaveText(/^Distance: [\d.]+ k?m$/);
  await press('Close popup');
  await expect(page.getByRole('button', { name: 'Measure Distance' })).not.toHaveAttribute('aria-pressed');

  await press('Show time slider');
  await expect(page.locator('.leaflet-unifiedCanvas-pane canvas')).toHaveCount(0);
  await press('Speed up');
  await press('Speed up');
  await press('Play/Pause');
  await expect(page.getByRole('button', { name: 'Play/Pause' })).toHaveText('refresh', { timeout: 30_000 });
  await press('Close time slider');
  await expect.poll(() => paintedPoint(page)).toBeDefined();
});
