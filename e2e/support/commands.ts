import { expect, type Page } from '@playwright/test';
import { press } from './controls';

/** From the commands page: opens the editor of a command to these collars. */
export async function beginRemoteCommand(page: Page, ...collarIds: number[]): Promise<void> {
  await press(page, 'New Remote Command');
  await page.getByPlaceholder('Add collar').fill(collarIds.join(', '));
  await page.keyboard.press('Enter');
}

/** In the editor of a command, or of a connected device. */
export async function setBeaconFrequency(page: Page, megahertz: string): Promise<void> {
  await press(page, 'Beacon');
  const field = page.locator('.parameter-row', { hasText: 'Beacon Frequency' }).getByRole('spinbutton').first();
  await field.fill('');
  await field.pressSequentially(megahertz);
  await field.blur();
}

/** Sends the edited command, whose summary has to hold the text, and returns to the commands page. */
export async function sendRemoteCommand(page: Page, summary: string): Promise<void> {
  await press(page, 'Send');
  const confirmation = page.getByRole('dialog', { name: 'Confirmation' });
  await expect(confirmation).toContainText(summary);
  await confirmation.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Remote Command Sent')).toBeVisible();
  await press(page, 'Close');
}
