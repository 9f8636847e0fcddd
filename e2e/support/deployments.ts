import type { Page } from '@playwright/test';
import { choose, press } from './controls';

/** In the open "Assign Animal" dialog: deploys a new red deer from today. Without a name it keeps the suggested one. */
export async function assignNewAnimal(page: Page, name?: string): Promise<void> {
  await choose(page, 'Select Animal', 'Create new Animal');
  if (name) await page.getByLabel('Name', { exact: true }).fill(name);
  await choose(page, 'Species', 'Red deer');
  await page.getByLabel('Start Deployment').click();
  await page.locator('.mat-calendar-body-today').click();
  await press(page, 'Assign Animal');
}
