/*
 * Takes collar 41003 through its sharing life in a real browser: the demo account shares it, hands
 * over the ownership and then drops the access that it has left. Each step relies on the state
 * that the step before left on the server, so the order is fixed.
 */
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { accessibilityFindings } from '../support/accessibility';
import { choose, press, row, rowAction } from '../support/controls';
import { navigate } from '../support/navigate';
import { expect, signInAt, test } from '../support/web-fixtures';

test.use({ viewport: { width: 1440, height: 900 } });

test('a collar is shared, passed to the other account and given up', async ({ page, browser }) => {
  await signInAt(page, '/collars');
  await rowAction(page, '41003', 'Share');
  await page.getByLabel('Add User to Share').fill(COLLEAGUE_EMAIL);
  await page.keyboard.press('Tab');
  await choose(page, 'Role', 'Reader');
  await press(page, 'Share');
  await expect(page.getByText('Shared collar successfully.')).toBeVisible();

  // `browser.newPage` opens a context of its own, so the colleague's sign-in does not replace the
  // session of `page`.
  const colleague = await browser.newPage();
  await signInAt(colleague, '/collars/41003', COLLEAGUE_EMAIL);
  await expect(row(colleague, COLLEAGUE_EMAIL)).toContainText('Reader');
  await colleague.close();

  await rowAction(page, '41003', 'Change Owner');
  await page.getByLabel('New Owner Email').fill(COLLEAGUE_EMAIL);
  await press(page, 'Change Owner');
  await expect(page.getByRole('dialog')).toBeHidden();
  await navigate(page, '/collars/41003');
  await expect(row(page, DEMO_EMAIL)).toContainText('Device Manager');

  await row(page, DEMO_EMAIL).getByRole('button', { name: 'Stop sharing' }).click();
  await press(page, 'Delete');
  // Seeing 41001 first proves that the list has loaded; on a page still empty, 41003 would count
  // as hidden too.
  await expect(row(page, '41001')).toBeVisible();
  await expect(row(page, '41003')).toBeHidden();

  await navigate(page, '/commands');
  await page.getByRole('button', { name: 'Collar 41001', exact: true }).press('Enter');
  await expect(page.getByRole('checkbox', { name: 'Collar 41001' })).toBeChecked();
  await expect(page.getByRole('checkbox', { name: 'Collar 41003' })).toBeHidden();
  // Only this one rule is checked, so other findings do not fail the test.
  expect((await accessibilityFindings(page)).join()).not.toContain('nested-interactive');
});
