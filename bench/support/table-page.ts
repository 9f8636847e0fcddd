/*
 * Builds the bench page with the Angular command line, opens it in a locally found Chromium
 * browser and returns what the page's own measureSort() reports, with the heap size added.
 */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { angularCommand, root } from '../../scripts/build/paths';
import type { BenchResult } from '../harness';

const source = 'tarvola/table/testing/bench-page';
const output = join(root, '.cache', 'bench', 'table');

/** Builds a page that holds one large table, and measures its sort in a browser. */
export async function measureTableSort(): Promise<BenchResult> {
  const options = ['--browser', `${source}/main.ts`, '--ts-config', `${source}/tsconfig.json`, '--output-path', output];
  // Blocks until the build ends and throws if it fails, so an old page is not measured by mistake.
  execFileSync(process.execPath, [angularCommand, 'build', ...options], { cwd: root });

  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--enable-precise-memory-info'] });
  try {
    const page = await browser.newPage({ viewport: { width: 1600, height: 1000 } });
    // Answers every request from the build's output, so nothing has to listen on localhost. It
    // must stand before goto, which already needs it.
    await page.route('**', (route) =>
      route.fulfill({ path: join(output, 'browser', new URL(route.request().url()).pathname) }),
    );
    await page.goto('http://localhost/index.html');
    const result = await page.evaluate<BenchResult>('measureSort()');
    // Read after the sort, and turned from bytes into megabytes: 52,428,800 gives 50.
    return { ...result, peakMegabytes: await page.evaluate<number>('performance.memory.totalJSHeapSize / 2 ** 20') };
  } finally {
    await browser.close();
  }
}
