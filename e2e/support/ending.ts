import { expect, type Page } from '@playwright/test';
import type { Session } from './session';

/** Tries each way to end the application, reads why the user is asked first, and stays. */
export async function declineEnding(page: Page, session: Session, reason: string): Promise<void> {
  for (const entry of ['Logout', 'Exit']) {
    await page.locator('#account-btn').click();
    await page.getByRole('menuitem', { name: entry }).click();
    const question = page.getByRole('dialog', { name: entry });
    await expect(question).toContainText(reason);
    await question.getByRole('button', { name: 'Cancel' }).click();
    await expect(question).toHaveCount(0);
  }
  const closing = page.waitForEvent('dialog');
  await session.xdotool('key', 'alt+F4');
  await (await closing).dismiss();
}
