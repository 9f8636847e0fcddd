import { expect } from '@playwright/test';
import { press } from '../support/controls';
import { test } from '../support/fixtures';

test('ArcGIS layers are added after a sign-in, outlast a token and a reload, and a refused base map gives way', async ({
  mainWindow: page,
  shell,
  cloud,
  expectedErrors,
}) => {
  const openArcGisPanel = async () => {
    await press(page, 'Manage Layers');
    await page.getByRole('radio', { name: 'ArcGIS' }).click();
  };
  // A locator is resolved anew at each use, so this one also serves after the reload.
  const dens = page.locator('.feature-marker');
  test.slow();
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await openArcGisPanel();

  await press(page, 'ArcGIS Login');
  const portal = await shell.window('oauth2/authorize');
  await portal.getByLabel('Username').fill('ranger');
  await portal.getByLabel('Password').fill('demo');
  // The click is not to wait for the navigation that it sets off in the portal window.
  await portal.getByRole('button', { name: 'Sign in' }).click({ noWaitAfter: true });
  await expect(page.getByRole('button', { name: 'Sign out of ArcGIS' })).toBeVisible();

  await press(page, 'Add Layer');
  await page.getByLabel('Search ArcGIS').fill('wildlife');
  await page.keyboard.press('Enter');
  await page.getByRole('radio', { name: 'Wildlife den sites' }).check();
  await press(page, 'Add');
  await expect(dens).toHaveCount(3);

  await press(page, 'Add Layer');
  await page.getByRole('radio', { name: 'URL' }).click();
  await page
    .getByLabel('Feature layer URL')
    .fill(`${cloud.url}/maps/arcgis/rest/services/Protected_Areas/FeatureServer`);
  await press(page, 'Add');
  await expect(page.locator('.leaflet-control-attribution')).toContainText('Forest & Park Authority');

  await page.getByRole('radio', { name: 'Topographic' }).check();
  await expect(page.locator('.leaflet-gl-layer canvas')).toBeAttached();
  // This base map is drawn on a canvas, so any remaining image tile would belong to the previous
  // one.
  await expect(page.locator('.leaflet-tile')).toHaveCount(0);
  await expect(page.locator('.leaflet-control-attribution')).toHaveText('Ranger Service, Forest & Park Authority');

  await press(page, 'Core zones');
  await expect(page.getByRole('slider', { name: 'Transparency' })).toHaveValue('60');
  // The layers are already loaded with the old token, so it takes the next action to run into its
  // expiry. One token request is expected to follow.
  await cloud.steer('expireArcGisTokens');
  await press(page, 'Focus');
  await expect.poll(async () => (await cloud.steer('requests', '/user/esri/token')).length).toBe(1);
  // The map may still be moving, and the layer reloading.
  await expect(async () => {
    await dens.last().click({ timeout: 10_000 });
    await expect(page.locator('.feature-attr-popup')).toContainText(' den', { timeout: 10_000 });
  }).toPass();
  // The renewal has to go unnoticed, without a message to the user.
  await expect(page.locator('mat-snack-bar-container')).toHaveCount(0);

  // Registered before the fault is set, as the refused styles will log errors that the test would
  // otherwise not expect.
  expectedErrors.push(/401/);
  await cloud.steer('addFault', { path: '/arcgis/styles/', status: 401 });
  await page.reload();
  await expect(page.getByText('Switched back to the Tarvola basemap.')).toBeVisible();
  await expect(page.locator('.leaflet-tile').first()).toBeAttached();
  await expect(dens).toHaveCount(3);
  expect(await cloud.steer('requests', '/arcgis/styles/')).toHaveLength(3);
});
