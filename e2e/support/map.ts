import { expect, type Page } from '@playwright/test';
import { press } from './controls';

/** The window position of a pixel that the positions' canvas has painted solid, if there is one clear of the panels. */
export function paintedPoint(page: Page) {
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

/** Draws every position as a dot of its own. */
export async function switchClusteringOff(page: Page): Promise<void> {
  await press(page, 'Manage Layers');
  await page.getByRole('checkbox', { name: 'Clustering' }).uncheck();
  await expect(page.locator('.marker-cluster')).toHaveCount(0);
  await press(page, 'Manage Layers');
}

/** Clicks one of the dots until its popup holds the text, for the map may still be moving. Answers where it clicked. */
export async function openPositionPopup(page: Page, text: string): Promise<{ x: number; y: number }> {
  let clicked = { x: 0, y: 0 };
  await expect(async () => {
    const dot = await paintedPoint(page);
    if (!dot) throw new Error('No position is painted.');
    clicked = dot;
    await page.mouse.click(dot.x, dot.y);
    await expect(page.locator('.leaflet-popup-content')).toContainText(text, { timeout: 5000 });
  }).toPass({ timeout: 60_000 });
  return clicked;
}
