import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from '../support/fixtures';
import { navigate } from '../support/navigate';

test('a camera template is created, edited, exported and deleted, while the maker’s stay read-only', async ({
  mainWindow: page,
  cloud,
  shell,
  session,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  const row = (name: string) => page.locator('tr[data-row-idx]', { hasText: name });
  const nameField = page.getByLabel('Name', { exact: true });
  const act = async (name: string, action: string) => {
    await row(name).locator('.row-actions button').click();
    await page.getByRole('menuitem', { name: action }).click();
  };

  await page.setViewportSize({ width: 1440, height: 900 });
  await navigate(page, '/preferences');
  await page.getByRole('tab', { name: 'Schedule Templates' }).click();
  await row('Hourly fixes').locator('td').first().click();
  await expect(nameField).toBeDisabled();
  await expect(button('Save Changes')).toBeHidden();

  await button('New Schedule Template').click();
  await page.getByRole('dialog').getByLabel('Name', { exact: true }).fill('Den watch');
  await page.getByRole('combobox', { name: 'Type' }).click();
  await page.getByRole('option', { name: 'Camera' }).click();
  await button('Add Rule').click();
  await page.getByTestId('header-item-Mode').click();
  await page.getByRole('radio', { name: 'Photo' }).click();
  await page.getByTestId('header-item-close-button').click();
  await expect(button('Create')).toBeDisabled();
  await page.getByTestId('header-item-Format').click();
  await page.getByTestId('header-field-3').click();
  await cloud.steer('addFault', { path: 'schedule-templates', method: 'POST', status: 400, times: 1 });
  await button('Create').click();
  await expect(page.getByText('A fault was asked for.')).toBeVisible();
  await button('Create').click();

  // Picking a template to load narrows the shared list for a while, which must not drop the typed name.
  await row('Den watch').locator('td').first().click();
  await nameField.fill('Den watch II');
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  await page.getByRole('dialog', { name: 'Unsaved Changes' }).getByRole('button', { name: 'Cancel' }).click();
  await button('Load Schedule').click();
  await page.getByRole('menuitem', { name: 'Load from Template' }).click();
  await expect(row('Hourly fixes')).toBeHidden();
  await page.getByRole('option', { name: 'Morning video' }).click();
  await button('Save Changes').click();
  await expect(row('Hourly fixes')).toBeVisible();
  await expect(row('Den watch II')).toBeVisible();

  const path = join(session.home, 'template.json');
  await act('Den watch II', 'Export Schedule JSON');
  await shell.answerFileDialog(path);
  await expect(async () => {
    const { schedule } = JSON.parse(await readFile(path, 'utf8'));
    expect(schedule.cameraScheduleRules).toMatchObject([{ cameraFormatId: 86 }, { cameraFormatId: 3 }]);
  }).toPass();

  await act('Den watch II', 'Delete Template');
  await page.getByRole('dialog').getByRole('button').last().click();
  await expect(row('Den watch II')).toBeHidden();
  await expect(nameField).toBeHidden();
});
