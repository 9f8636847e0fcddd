import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect } from '@playwright/test';
import { accessibilityFindings } from '../support/accessibility';
import { choose, press, row, rowAction } from '../support/controls';
import { assignNewAnimal } from '../support/deployments';
import { test } from '../support/fixtures';
import { navigate } from '../support/navigate';

test('a selection travels from the dashboard through the lists, whose dialogs change the items', async ({
  mainWindow: page,
  shell,
  session,
}) => {
  const tickBox = (text: string) => row(page, text).getByRole('checkbox').first();
  await page.setViewportSize({ width: 1440, height: 850 });

  await tickBox('41002').check();
  await tickBox('41004').check();
  await press(page, 'Show data');
  await expect(page.getByRole('checkbox', { name: 'Collar 41002' })).toBeChecked();
  await navigate(page, '/dashboard');
  await press(page, 'View details');
  await expect(page).toHaveTitle(/Collars/);
  await expect(page.locator('tr.data-row').first()).toContainText('41002');
  await expect(tickBox('41004')).toBeChecked();
  expect(await accessibilityFindings(page)).toEqual([]);

  await rowAction(page, '41004', 'Assign Animal');
  await assignNewAnimal(page);
  await expect(row(page, '41004')).toContainText('Red deer 41004');

  const path = join(session.home, 'telemetry.json');
  await rowAction(page, '41001', 'Export Telemetry JSON');
  expect((await shell.answerFileDialog(path)).suggestedName).toMatch(/^Telemetry-Collar41001-.+Z\.json$/);
  await expect(() => expect(readFileSync(path, 'utf8')).toContain('"name": "Schedules"')).toPass();

  await navigate(page, '/dropOffs');
  await rowAction(page, '61002', 'Attach');
  await choose(page, 'Select Collar', 'Collar 41004');
  await press(page, 'Submit');
  await expect(row(page, '61002')).toContainText('41004');
  await rowAction(page, '61002', 'Detach');
  await press(page, 'Detach');
  await expect(row(page, '61002')).not.toContainText('41004');
  expect(shell.pageErrors).toEqual([]);
});
