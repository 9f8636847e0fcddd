/*
 * Takes shared motion files from the download through the charts to a path on the map and then to
 * the calibration tab. The steps form one chain: the charts need the downloaded files, and the map
 * needs the reconstructed path.
 */
import { expect } from '@playwright/test';
import { button, press } from '../support/controls';
import { test } from '../support/fixtures';
import { downloadSharedMotionFiles, reconstructPath, sideTab } from '../support/motion';
import { navigate } from '../support/navigate';

test.use({ project: 'demo' });

test('shared motion files become charts and a reconstructed path', async ({ mainWindow: page, shell }) => {
  test.slow();
  await downloadSharedMotionFiles(page);

  await navigate(page, '/dead-reckoning-sessions');
  await press(page, 'View motion data');
  // Two sessions are ticked from the start, and the same number of offset badges must follow in
  // the scatter view.
  await expect(page.getByRole('row').getByRole('checkbox', { checked: true })).toHaveCount(2);
  await sideTab(page, 'Scatter').click();
  await expect(page.locator('desktop-offset-badge')).toHaveCount(2);
  await expect(page.locator('desktop-motion-scatter canvas').first()).toBeVisible();

  await reconstructPath(page);
  await press(page, 'Show this page on map');
  await expect(page.locator('.leaflet-drPath-pane canvas')).toBeVisible();
  // The slider spans the ten minutes of the path, from its first to its last time.
  await expect(page.locator('desktop-time-slider time')).toHaveText([/00:00:00$/, /00:10:00$/]);

  await sideTab(page, 'Calibration').click();
  await press(page, 'Clear');
  await press(page, 'Confirm');
  await expect(button(page, 'Use full data')).toBeVisible();
  // The content security policy reports here what the 3-D library tries to evaluate.
  expect(shell.pageErrors).toEqual([]);
});
