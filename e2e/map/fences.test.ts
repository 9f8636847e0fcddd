/*
 * Draws a fence by clicking on the map, reads the command that reached the cloud, and turns its
 * coordinates back into pixels to compare them with the clicks.
 */
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { beginRemoteCommand, sendRemoteCommand } from '../support/commands';
import { press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { paintedPoint, showProtectedAreas } from '../support/map';

test('a fence is sent with each corner that was clicked, also over an area on the map', async ({
  mainWindow: page,
  cloud,
}) => {
  test.slow();
  await showProtectedAreas(page, cloud.url);
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  await beginRemoteCommand(page, 41001);
  await press(page, 'Virtual Fence Map');
  await expect(page.locator('.marker-cluster').first()).toBeVisible();
  await press(page, 'Reset View');
  await expect.poll(() => paintedPoint(page, 'overlay')).toBeDefined();
  const area = await paintedPoint(page, 'overlay');
  if (!area) throw new Error('No area is painted.');

  // In pixels to the east and south. The first two lie within the area, and all clear of the panels.
  const corners = [
    [30, 30],
    [60, 30],
    [90, 80],
    [80, 140],
    [40, 150],
    [0, 90],
  ];
  await press(page, 'Draw');
  // The first corner is clicked again to close the shape, so seven clicks have to give six points.
  for (const [east, south] of [...corners, corners[0]]) await page.mouse.click(area.x + east, area.y + south);
  await sendRemoteCommand(page, 'Fence 1');

  const [{ body }] = await cloud.steer('requests', 'commands/remote$');
  const { virtualFenceConstructionRules: fences }: CustomerNewRemoteCommandDto = JSON.parse(body ?? '');
  const [{ latitude, longitude }, second] = fences?.[0].fencePoints ?? [];
  // The first two corners differ by 30 pixels to the east and none to the south, which gives the
  // scale.
  const degreesEast = (second.longitude - longitude) / 30;
  // In the Mercator projection a pixel spans fewer degrees of latitude away from the equator: half
  // as many at 60°. Latitude falls towards the south, hence the minus.
  const degreesSouth = -degreesEast * Math.cos((latitude / 180) * Math.PI);
  // Offsets are measured from the first corner, which itself lies at 30, 30. Rounding absorbs the
  // small error of this local scale.
  const sent = fences?.[0].fencePoints.map((corner) => [
    30 + Math.round((corner.longitude - longitude) / degreesEast),
    30 + Math.round((corner.latitude - latitude) / degreesSouth),
  ]);
  expect(sent).toEqual(corners);
});
