import { comeBackOnline } from '../support/connection';
import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { signIn } from '../support/sign-in';

test("the provider's script draws the four base maps, also on a map that was opened before the cloud could be reached", async ({
  launch,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/need to be online|Failed to load resource/);
  const environment = { TARVOLA_PAGE_SETTINGS: JSON.stringify({ mapScriptHost: cloud.url }) };
  const first = await launch({ environment });
  await signIn(first);
  await first.stop();

  await cloud.pause();
  const page = await signIn(await launch({ environment }));
  await page.getByRole('link', { name: 'Map', exact: true }).click();
  await press(page, 'Manage Layers');
  const tiles = page.locator('.leaflet-tile-pane img');
  await expect(tiles).toHaveCount(0);

  await comeBackOnline(page, cloud);
  await expect(tiles.first()).toHaveAttribute('src', /satellite/);
  for (const name of ['Terrain', 'Road Map', 'Hybrid', 'Satellite']) {
    await page.getByRole('radio', { name }).check();
    // The space is dropped and case ignored, so "Road Map" matches "roadmap" in the tile's
    // address.
    await expect(tiles.first()).toHaveAttribute('src', new RegExp(name.replace(' ', ''), 'i'));
    await expect(page.locator('.leaflet-google-mutant')).toHaveCount(1);
  }

  const tileFiles = '**/maps/tiles/**';
  // A failed image counts as complete too, but has a natural width of 0.
  const isLoaded = () => tiles.first().evaluate((tile: HTMLImageElement) => tile.complete && tile.naturalWidth > 0);
  await page.route(tileFiles, (route) => route.abort());
  await press(page, 'Zoom In');
  await expect.poll(isLoaded).toBe(false);
  await page.unroute(tileFiles);
  await expect.poll(isLoaded, { timeout: 20_000 }).toBe(true);
});
