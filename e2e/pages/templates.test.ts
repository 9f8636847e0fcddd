import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { button, choose, openTab, press, row, rowAction } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { navigate } from '../support/navigate';

test('a camera template is created, edited, exported and deleted, while the maker’s stay read-only', async ({
  mainWindow: page,
  cloud,
  shell,
  session,
}) => {
  const nameField = page.getByLabel('Name', { exact: true });

  await page.setViewportSize({ width: 1440, height: 900 });
  await navigate(page, '/preferences');
  await openTab(page, 'Schedule Templates');
  await row(page, 'Hourly fixes').locator('td').first().click();
  await expect(nameField).toBeDisabled();
  await expect(button(page, 'Save Changes')).toBeHidden();

  await press(page, 'New Schedule Template');
  await page.getByRole('dialog').getByLabel('Name', { exact: true }).fill('Den watch');
  await choose(page, 'Type', 'Camera');
  await press(page, 'Add Rule');
  await page.getByTestId('header-item-Mode').click();
  await page.getByRole('radio', { name: 'Photo' }).click();
  await page.getByTestId('header-item-close-button').click();
  await expect(button(page, 'Create')).toBeDisabled();
  await page.getByTestId('header-item-Format').click();
  await page.getByTestId('header-field-3').click();
  await cloud.steer('addFault', { path: 'schedule-templates', method: 'POST', status: 400, times: 1 });
  await press(page, 'Create');
  await expect(page.getByText('A fault was asked for.')).toBeVisible();
  await press(page, 'Create');

  // Another tab must not drop the typed name, nor must picking a template to load, which narrows the shared list for a while.
  await row(page, 'Den watch').locator('td').first().click();
  await nameField.fill('Den watch II');
  for (const tab of ['API Keys', 'Schedule Templates']) await openTab(page, tab);
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  await page.getByRole('dialog', { name: 'Unsaved Changes' }).getByRole('button', { name: 'Cancel' }).click();
  await press(page, 'Load Schedule');
  await page.getByRole('menuitem', { name: 'Load from Template' }).click();
  await expect(row(page, 'Hourly fixes')).toBeHidden();
  await page.getByRole('option', { name: 'Morning video' }).click();
  await press(page, 'Save Changes');
  await expect(row(page, 'Hourly fixes')).toBeVisible();
  await expect(row(page, 'Den watch II')).toBeVisible();

  const path = join(session.home, 'template.json');
  await rowAction(page, 'Den watch II', 'Export Schedule JSON');
  await shell.answerFileDialog(path);
  await expect(async () => {
    const { schedule } = JSON.parse(await readFile(path, 'utf8'));
    expect(schedule.cameraScheduleRules).toMatchObject([{ cameraFormatId: 86 }, { cameraFormatId: 3 }]);
  }).toPass();

  await rowAction(page, 'Den watch II', 'Delete Template');
  await page.getByRole('dialog').getByRole('button').last().click();
  await expect(row(page, 'Den watch II')).toBeHidden();
  await expect(nameField).toBeHidden();
});
