import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { comeBackOnline, goOffline } from '../support/connection';
import { press, row, rowAction, tick } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { navigate, openPage } from '../support/navigate';
import { signIn } from '../support/sign-in';

test('a group that has lost a deleted animal can still be edited', async ({ mainWindow: page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await openPage(page, '/animals', 'Animals');
  await rowAction(page, 'Baldur', 'Delete');
  await press(page, 'Delete');
  await expect(row(page, 'Baldur')).toBeHidden();
  await navigate(page, '/animals/groups');
  await row(page, 'Rachel herd').getByText('Rachel herd').click();
  await press(page, 'Edit');
  await page.getByLabel('Personal Notes').fill('Without Baldur');
  await press(page, 'Apply');
  await expect(page.getByText('Without Baldur').last()).toBeVisible();
});

test('the collars of a group show its new user, and the group goes with its last member', async ({
  mainWindow: page,
  cloud,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  // A locator is looked up anew at each use, so it can be defined before the page is open and
  // serves both before and after the sharing.
  const users = row(page, '41004').getByText('2', { exact: true });
  await openPage(page, '/collars', 'Collars');
  await expect(users).toBeHidden();
  await navigate(page, '/collars/groups');
  await row(page, 'In stock').getByText('In stock').click();
  await press(page, 'Add a new user');
  await page.getByLabel('Add User to Share').fill(COLLEAGUE_EMAIL);
  // Leaving the field with Tab comes before the role is chosen for the new entry.
  await page.keyboard.press('Tab');
  await page.getByRole('combobox', { name: 'Role' }).last().click();
  await page.getByRole('option', { name: 'Reader' }).click();
  await press(page, 'Share');
  await openPage(page, '/collars', 'Collars');
  await expect(users).toBeVisible();

  // The group is deleted without a connection, so the deletion has to survive the later
  // synchronisation.
  await goOffline(page, cloud);
  await navigate(page, '/collars/groups');
  await row(page, 'In stock').getByText('In stock').click();
  await press(page, 'Remove Member');
  await press(page, 'Delete');
  await expect(row(page, 'In stock')).toBeHidden();
  await comeBackOnline(page, cloud);
  // The other group shows that the list is filled; only then does the absence of the deleted one
  // mean anything.
  await expect(row(page, 'Winter captures')).toBeVisible();
  await expect(row(page, 'In stock')).toBeHidden();
});

test('collars that the user gives up through "Manage Permission" leave the lists', async ({ cloud, launch }) => {
  const shares = [
    { email: COLLEAGUE_EMAIL, role: 'OWNER' as const },
    { email: DEMO_EMAIL, role: 'DATA_MANAGER' as const },
  ];
  // Another account becomes the owner of both collars, and the demo user keeps a lesser role that
  // can be given up.
  for (const id of [41002, 41004]) await cloud.steer('putItem', { kind: 'collar', record: { id }, shares });
  const page = await signIn(await launch());
  await page.setViewportSize({ width: 1440, height: 900 });
  await openPage(page, '/collars', 'Collars');
  for (const id of ['41002', '41004']) await row(page, id).getByRole('checkbox').first().check();
  await press(page, 'Manage Permission');
  const dialog = page.getByRole('dialog');
  // The dialog lists one row for each user, and the address picks out the signed-in user's own.
  const ownRow = dialog.locator('tr.data-row').filter({ hasText: DEMO_EMAIL });
  await ownRow.getByRole('button', { name: 'Remove from all selected' }).click();
  await press(page, 'Delete');
  await expect(ownRow).toBeHidden();
  await press(page, 'Close');
  await expect(row(page, '41002')).toBeHidden();
  await expect(row(page, '41004')).toBeHidden();
});

test('a synchronisation brings a new fix onto the map', async ({ mainWindow: page, cloud }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await openPage(page, '/map', 'Map');
  await tick(page, 'Collar 41001');
  await expect(page.locator('.marker-cluster').first()).toBeVisible();
  // The new fix lies far outside of the view, which is the user's.
  const scale = page.locator('.leaflet-control-scale');
  // The scale tells how far the view is zoomed out: "10 km" or "300 km" match the pattern, "5 km"
  // and "500 m" do not.
  await expect(scale).not.toContainText(/\d0 km/);
  const acquisitionTime = new Date().toISOString();
  const fix = { acquisitionTime, latitude: 53, longitude: 13.5, originCode: 'IRIDIUM', isValid: true } as const;
  await cloud.steer('addEvents', { type: 'Position', events: [{ idDevice: 41001, ...fix }] });
  await press(page, 'Synchronize');
  await expect(page.getByText('Synchronized successfully with Tarvola Web.')).toBeVisible();
  // Each poll presses the button again before it reads the scale, because a single reset might
  // come before the new fix is on the map.
  const resetView = () => press(page, 'Reset View').then(() => scale.innerText());
  await expect.poll(resetView).toMatch(/\d0 km/);
});

test('a collar that nobody holds is added by its numbers, and the list shows it', async ({ cloud, launch }) => {
  const comId = '300234000041002';
  // The empty list of shares leaves the collar without a holder, and the Com ID set here is the
  // one typed into the form later.
  await cloud.steer('putItem', { kind: 'collar', record: { id: 41002, comId }, shares: [] });
  const page = await signIn(await launch());
  await page.setViewportSize({ width: 1440, height: 900 });
  await openPage(page, '/collars', 'Collars');
  await expect(row(page, '41001')).toBeVisible();
  await expect(row(page, '41002')).toBeHidden();
  await press(page, 'Import collars');
  await page.getByPlaceholder('40101').fill('41002');
  await page.getByLabel('Com ID').fill(comId);
  await press(page, 'Add');
  await expect(row(page, '41002')).toBeVisible();
});
