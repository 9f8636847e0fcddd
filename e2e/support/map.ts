import { expect, type Page } from '@playwright/test';
import { press } from './controls';

/** The window position of a pixel that the pane's canvas has painted solid, if there is one clear of the panels. */
export function paintedPoint(page: Page, pane: 'unifiedCanvas' | 'overlay' = 'unifiedCanvas') {
  return page.locator(`.leaflet-${pane}-pane canvas`).evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas;
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
    const { left, top } = canvas.getBoundingClientRect();
    // The canvas of a pane reaches beyond the map.
    const map = canvas.closest('.leaflet-container')!.getBoundingClientRect();
    const [first, last] = [map.top - top, map.bottom - top].map(Math.round);
    const isSolid = (x: number, y: number) => data[(y * width + x) * 4 + 3] === 255;
    for (let y = Math.max(first, 0) + 2; y < Math.min(last, height) - 2; y++) {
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
    await expect(page.locator('.leaflet-popup-content')).toContainText(text, { timeout: 10_000 });
  }).toPass();
  return clicked;
}

/** Puts the protected areas on every map, as an ArcGIS layer that the user has added before. Loads the page anew. */
export async function showProtectedAreas(page: Page, cloudUrl: string): Promise<void> {
  const serviceUrl = `${cloudUrl}/maps/arcgis/rest/services/Protected_Areas/FeatureServer`;
  const featureLayers = [{ serviceUrl, layerId: 0, label: 'Core zones', checked: true, public: true }];
  await page.evaluate((state) => localStorage.setItem('esri-map-layers', state), JSON.stringify({ featureLayers }));
  await page.reload();
  await page.locator('#account-btn').waitFor();
}
