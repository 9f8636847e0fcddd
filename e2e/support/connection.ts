import { expect, type Page } from '@playwright/test';
import type { StandInProcess } from '#stand-ins/stand-in-process';

/** Takes the cloud away, and lets the application find that out. */
export async function goOffline(page: Page, cloud: StandInProcess): Promise<void> {
  await cloud.pause();
  await page.locator('#sync-button').click();
  await expect(page.locator('#commands-button')).toHaveAttribute('aria-disabled', 'true');
}

/** Brings the cloud back, and synchronises. */
export async function comeBackOnline(page: Page, cloud: StandInProcess): Promise<void> {
  await cloud.resume();
  // A notice that finds the queue full is dropped, so those of the work offline have to pass first.
  await expect(page.locator('mat-snack-bar-container')).toHaveCount(0);
  await page.locator('#sync-button').click();
  await expect(page.getByText('Synchronized successfully with Tarvola Web.')).toBeVisible();
}
