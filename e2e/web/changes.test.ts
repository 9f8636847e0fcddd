/*
 * Checks that saving an animal does not overwrite data the page never had or no longer has up to
 * date. It compares the cloud's stored records before and after two edits: one made while the full
 * list fails to load, one made after a colleague's change.
 */
import { press, row, rowAction } from '../support/controls';
import { openPage } from '../support/navigate';
import { expect, signInAt, test } from '../support/web-fixtures';

test('an edit keeps what the page has not been able to load, and what a colleague has changed since', async ({
  page,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/503/);
  const stored = async (id: number) => (await cloud.steer('state')).items.animal[id].record;
  const [freya, baldur] = [await stored(101), await stored(103)];
  // Without a date of birth in both records, the later comparisons could not show that it was
  // kept.
  expect([freya.dateOfBirth, baldur.dateOfBirth]).not.toContain(undefined);
  // The path is a pattern, hence the escaped question mark; only the list with the additional
  // fields fails.
  await cloud.steer('addFault', { method: 'GET', path: '/web/animals\\?withAdditionalFields=true', status: 503 });

  await signInAt(page, '/dashboard');
  await page.getByRole('tab', { name: 'Animals' }).click();
  await row(page, 'Freya').getByRole('button', { name: 'Choose colour' }).click();
  await page.getByLabel('Hex Code').fill('#123456');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Animal updated successfully.')).toBeVisible();
  // Nothing but the time stamp may differ in the animal's record.
  expect(await stored(101)).toEqual({ ...freya, updateTimestamp: expect.any(String) });

  await openPage(page, '/animals', 'Animals');
  await rowAction(page, 'Baldur', 'Edit');
  // The form is already open here, so it still holds the old description when it is saved.
  await cloud.steer('putItem', { kind: 'animal', record: { id: 103, description: 'Hers' } });
  await page.getByLabel('Personal Notes').fill('Limps');
  await press(page, 'Save');
  await expect(row(page, 'Baldur')).toContainText('Limps');
  expect(await stored(103)).toMatchObject({ ...baldur, description: 'Hers', updateTimestamp: expect.any(String) });
});
