import { expect, type Page } from '@playwright/test';
import { press } from './controls';
import { openPage } from './navigate';

export const sideTab = (page: Page, name: string) => page.locator('desktop-side-tabs > nav').getByRole('tab', { name });

const rows = (page: Page, hasText: string) => page.getByRole('row').filter({ hasText });

/** Fetches the acceleration and the magnetic field that the demo project shares for collar 41001. */
export async function downloadSharedMotionFiles(page: Page): Promise<void> {
  await openPage(page, '/motion', 'Motion');
  await press(page, /Shared Motion Files/);
  for (const count of [1, 2]) {
    await rows(page, 'Available').first().getByRole('button', { name: 'Download' }).click();
    await expect(rows(page, 'Downloaded')).toHaveCount(count);
  }
  await page.keyboard.press('Escape');
}

/** Calibrates the session of the shared files until it has a first path, and opens that path's table. */
export async function reconstructPath(page: Page): Promise<void> {
  await openPage(page, '/dead-reckoning-sessions', 'Dead Reckoning');
  await page.getByRole('cell', { name: '41001' }).first().click();
  await press(page, 'Use full data');
  await press(page, 'Calibrate');
  await expect(sideTab(page, 'Map')).toBeEnabled({ timeout: 240_000 });
  await press(page, 'Stop');
  await sideTab(page, 'Table').click();
  await expect(rows(page, 'EST').first()).toBeVisible();
}
