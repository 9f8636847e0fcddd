import { expect, type Page } from '@playwright/test';

/** Opens a route through the router: the main window refuses to load another address. */
export async function navigate(page: Page, path: string): Promise<void> {
  await page.locator('#account-btn').waitFor();
  await page.evaluate((path) => {
    history.pushState(null, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);
}

/** Also waits until the new page has replaced the old one, whose table may hold the same rows. */
export async function openPage(page: Page, path: string, title: string): Promise<void> {
  await navigate(page, path);
  await expect(page).toHaveTitle(title);
}
