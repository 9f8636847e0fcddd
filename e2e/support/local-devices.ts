import { expect, type Page } from '@playwright/test';
import { navigate } from './navigate';

export const deviceRow = (page: Page, id: number) =>
  page.locator('.table-container tr[data-row-idx]').filter({ hasText: String(id) });

export const declineFirmwareOffers = (page: Page) =>
  page.evaluate(() => localStorage.setItem('doNotShowFirmwarePopup', 'true'));

/** Waits until the plugged device has been read, and opens its sidebar. */
export async function openDevice(page: Page, id: number): Promise<void> {
  await navigate(page, '/local');
  await expect(deviceRow(page, id)).toContainText('read');
  // A device that was chosen on another page opens by itself.
  const isOpen = await page
    .locator('quillmark-details-top-bar')
    .filter({ hasText: String(id) })
    .count();
  if (!isOpen) await deviceRow(page, id).getByText(String(id), { exact: true }).click();
}

/** On the open device's "Data" tab. */
export const downloadButton = (page: Page, title: string) =>
  page
    .locator('desktop-data-download')
    .filter({ hasText: title })
    .getByRole('button', { name: /^Download$/ });

/** The download history shows itself whenever another device begins. */
export async function closeDownloadHistory(page: Page): Promise<void> {
  await page.getByRole('heading', { name: 'Download history' }).waitFor();
  await page.keyboard.press('Escape');
}
