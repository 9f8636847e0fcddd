/*
 * Bundles a map page, opens it in a headless browser and lets the page time its own drawing. One
 * measurement with 100,000 positions gives the repaint and its floor, and also the floor for the
 * second measurement, the first drawing of a million.
 */
import { join } from 'node:path';
import { type Browser, chromium } from '@playwright/test';
import { build } from 'esbuild';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { root } from '../../scripts/build/paths';
import type { BenchCase } from '../harness';

const script = join(root, '.cache', 'bench', 'map', 'page.js');

async function measure(browser: Browser, positionCount: number, withRepaint: boolean) {
  const page = await browser.newPage({ viewport: { width: 1600, height: 1000 } });
  // No server is needed: the routes answer the start page and the assets from here, so they must
  // be in place before the page is opened.
  await page.route('**/', (route) => route.fulfill({ contentType: 'text/html', body: '<body style="margin: 0">' }));
  await page.route('**/assets/**', (route) =>
    route.fulfill({ path: join(root, 'tarvola', new URL(route.request().url()).pathname) }),
  );
  await page.goto('http://localhost/');
  await page.addStyleTag({ path: join(root, 'node_modules/leaflet/dist/leaflet.css') });
  await page.addScriptTag({ path: script });
  // `measureMap` exists only inside the page, which is why the call is passed as text and why the
  // bundle has to be loaded first.
  const times = await page.evaluate<Record<'firstDrawing' | 'repaint' | 'floor', number>>(
    `measureMap(${positionCount}, ${withRepaint})`,
  );
  // Chromium gives only coarse heap figures unless it is launched with the switch for precise
  // memory information, as it is below.
  const peakMegabytes = await page.evaluate<number>('performance.memory.totalJSHeapSize / 2 ** 20');
  await page.close();
  return { ...times, peakMegabytes };
}

const mapRepaint: BenchCase = async () => {
  const entry = join(root, 'tarvola/map/testing/bench-page.ts');
  await build({ entryPoints: [entry], outfile: script, bundle: true });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--enable-precise-memory-info'] });
  try {
    const usual = await measure(browser, 100_000, true);
    // Only the first drawing of this size is reported, so the repaint is left out.
    const tenfold = await measure(browser, 1_000_000, false);
    return [
      { ours: usual.repaint, floor: usual.floor, peakMegabytes: usual.peakMegabytes },
      // The floor of the first drawing is that of a tenth of the positions.
      {
        name: 'map-first-drawing',
        ours: tenfold.firstDrawing,
        floor: usual.firstDrawing,
        peakMegabytes: tenfold.peakMegabytes,
      },
    ];
  } finally {
    await browser.close();
  }
};

export default mapRepaint;
