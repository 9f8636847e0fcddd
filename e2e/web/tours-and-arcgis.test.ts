/*
 * Follows one tab through the welcome tour and then through an ArcGIS sign-in, checking that the
 * tour stays away after a reload and that the sign-in holds back on the map.
 */
import { walkTour } from '../support/tours';
import { expect, test } from '../support/web-fixtures';

test.use({ welcomeTours: true });

test('a tab is welcomed once, and the ArcGIS sign-in returns to the page that it left', async ({
  signedInPage: page,
}) => {
  await walkTour(page, 11);
  await page.reload();
  // Waiting for this button first matters, because a page still loading would show no popover
  // either.
  await page.getByRole('button', { name: 'Dashboard Tour Guide' }).waitFor();
  await expect(page.locator('.driver-popover')).toHaveCount(0);

  const openArcGisPanel = async () => {
    await page.getByRole('button', { name: 'Manage Layers' }).click();
    await page.getByRole('radio', { name: 'ArcGIS' }).click();
  };
  await page.goto('/map');
  await openArcGisPanel();
  await page.getByRole('button', { name: 'ArcGIS Login' }).click();
  await page.getByLabel('Username').fill('ranger');
  await page.getByLabel('Password').fill('demo');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL(/\/map$/);
  await openArcGisPanel();
  await expect(page.getByRole('button', { name: 'Sign out of ArcGIS' })).toBeVisible();
});
