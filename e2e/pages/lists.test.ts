import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, type Page } from '@playwright/test';
import { accessibilityFindings } from '../support/accessibility';
import { test } from '../support/fixtures';

function controlsOf(page: Page) {
  const row = (text: string) => page.locator('tr.data-row').filter({ hasText: text }).first();
  return {
    row,
    tickBox: (text: string) => row(text).getByRole('checkbox').first(),
    press: (name: string) => page.getByRole('button', { name, exact: true }).last().click(),
    async open(path: string) {
      await page.evaluate((address) => {
        history.pushState({}, '', address);
        dispatchEvent(new PopStateEvent('popstate'));
      }, path);
    },
    async rowAction(text: string, action: string) {
      await row(text).locator('.row-actions button').click();
      await page.getByRole('menuitem', { name: action }).click();
    },
    async choose(label: string, option: string) {
      await page.getByRole('combobox', { name: label }).click();
      await page.getByRole('option', { name: option }).first().click();
    },
  };
}

test('a selection travels from the dashboard through the lists, whose dialogs change the items', async ({
  mainWindow: page,
  shell,
  session,
}) => {
  const { row, tickBox, press, open, rowAction, choose } = controlsOf(page);
  await page.setViewportSize({ width: 1440, height: 850 });

  await tickBox('41002').check();
  await tickBox('41004').check();
  await press('Show data');
  await expect(page.getByRole('checkbox', { name: 'Collar 41002' })).toBeChecked();
  await open('/dashboard');
  await press('View details');
  await expect(page).toHaveTitle(/Collars/);
  await expect(page.locator('tr.data-row').first()).toContainText('41002');
  await expect(tickBox('41004')).toBeChecked();
  expect(await accessibilityFindings(page)).toEqual([]);

  await rowAction('41004', 'Assign Animal');
  await choose('Select Animal', 'Create new Animal');
  await choose('Species', 'Red deer');
  await page.getByLabel('Start Deployment').focus();
  await page.locator('.mat-calendar-body-today').click();
  await press('Assign Animal');
  await expect(row('41004')).toContainText('Red deer 41004');

  const path = join(session.home, 'telemetry.json');
  await rowAction('41001', 'Export Telemetry JSON');
  expect((await shell.answerFileDialog(path)).suggestedName).toMatch(/^Telemetry-Collar41001-.+Z\.json$/);
  await expect(() => expect(readFileSync(path, 'utf8')).toContain('"name": "Schedules"')).toPass();

  await open('/dropOffs');
  await rowAction('61002', 'Attach');
  await choose('Select Collar', 'Collar 41004');
  await press('Submit');
  await expect(row('61002')).toContainText('41004');
  await rowAction('61002', 'Detach');
  await press('Detach');
  await expect(row('61002')).not.toContainText('41004');
  expect(shell.pageErrors).toEqual([]);
});
