/*
 * Drives the desktop application through periods without the cloud and checks that offline edits
 * survive the synchronisation that follows. The tests go offline, change animals or groups through
 * the pages or the _desktop bridge, bring the cloud back, and compare what the pages show with the
 * state that the cloud reports. Faults added with cloud.steer make a run break at a chosen
 * request. The error messages that a test will provoke have to be registered in expectedErrors
 * first.
 */
import type { Page } from '@playwright/test';
import { comeBackOnline, goOffline } from '../support/connection';
import { press, row, rowAction } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { navigate, openPage } from '../support/navigate';
import { signIn } from '../support/sign-in';

/** Adds an animal as the pages do, which list it after their next reload. */
const addNova = (page: Page) =>
  page.evaluate(async () => {
    const [{ id: animalSpeciesId }] = await _desktop.item.getAnimalSpecies();
    const deployments = [{ collarId: 41004, startDate: '2026-01-01T00:00:00.000Z' }];
    // The record goes in without an id, and the result carries the one it was given, which a test
    // can use to put the animal into a group.
    return _desktop.item.add('animal', { id: null, name: 'Nova', animalSpeciesId, deployments });
  });

test('an animal made offline can be edited in the list after a synchronisation that failed late', async ({
  mainWindow: page,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/web\/events|need to be online|Failed to load resource/);
  await navigate(page, '/animals');
  await goOffline(page, cloud);
  await addNova(page);
  await cloud.resume();
  // Only paths that begin with /web/events/ are cut, so requests to other paths still get through
  // and the run fails part way, not at its start.
  await cloud.steer('addFault', { path: '^/web/events/', cut: true });
  await page.locator('#sync-button').click();
  await expect(page.getByText(/^Synchronization failed/)).toBeVisible();

  // Nothing navigates between the failed run and this edit, so the row must lead to the right
  // animal even if the run has already given it a new number.
  await rowAction(page, 'Nova', 'Edit');
  await page.getByLabel('Name', { exact: true }).fill('Nova II');
  await press(page, 'Save');
  await expect(row(page, 'Nova II')).toBeVisible();
  await cloud.steer('clearFaults');
  await page.evaluate(() => _desktop.app.sync());
  const { items } = await cloud.steer('state');
  // The id that the cloud gave Nova is not known here, so the search goes through the names of all
  // its animals.
  expect(Object.values(items.animal).map(({ record }) => record.name)).toContain('Nova II');
});

test('what was made offline stays ticked, selected and open when the cloud has numbered it', async ({
  mainWindow: page,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/need to be online|Failed to load resource/);
  await navigate(page, '/dashboard');
  await goOffline(page, cloud);
  const { id } = await addNova(page);
  await page.evaluate((id) => _desktop.item.add('animalGroup', { id: null, name: 'Zebra', membersIds: [id] }), id);
  // The animal and the group were added through the bridge and not by a page, so the pages need a
  // reload to list them.
  await page.keyboard.press('F5');
  await openPage(page, '/animals/groups', 'Animal Groups');
  await row(page, 'Zebra').getByRole('checkbox').check();
  await openPage(page, '/animals', 'Animals');
  // A locator is looked up again at each use, so the check after the synchronisation finds the row
  // that shows Nova then, even if the list was rendered anew.
  const ticked = row(page, 'Nova').getByRole('checkbox');
  await ticked.check();
  const details = page.locator('quillmark-animal-details-layout');
  await expect(details).toContainText('Nova');

  await comeBackOnline(page, cloud);
  await expect(ticked).toBeChecked();
  await expect(details).toContainText('Nova');
  await openPage(page, '/animals/groups', 'Animal Groups');
  // No row is ticked again before this, so Edit opens Zebra only if the earlier tick has outlasted
  // the renumbering.
  await press(page, 'Edit');
  await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Zebra');
  await press(page, 'Cancel');
  // As going back does.
  await navigate(page, `/animals/${id}`);
  // The address holds the id from before the synchronisation, which must still lead to Nova.
  await expect(details).toContainText('Nova');
});

test('what a colleague changes while the user edits the same animal offline stays', async ({
  mainWindow: page,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/need to be online|Failed to load resource/);
  await navigate(page, '/animals');
  await goOffline(page, cloud);
  await rowAction(page, 'Freya', 'Edit');
  await page.getByLabel('Name', { exact: true }).fill('Freya II');
  await press(page, 'Save');
  await expect(row(page, 'Freya II')).toBeVisible();

  await cloud.resume();
  const hers = { description: 'Hers', animalSex: 'MALE', dateOfBirth: '2020-01-01T00:00:00.000Z' } as const;
  // The colleague's record must be in the cloud before the user's waiting edit is sent. The two
  // touch different fields, so the merged animal has the name Freya II together with her
  // description, sex and date of birth.
  await cloud.steer('putItem', { kind: 'animal', record: { id: 101, ...hers } });
  await comeBackOnline(page, cloud);
  const { items } = await cloud.steer('state');
  expect(items.animal[101].record).toMatchObject({ name: 'Freya II', ...hers });
  await expect(row(page, 'Freya II')).toContainText('Hers');
});

test('what a broken run was refused is read after the next login', async ({
  mainWindow: page,
  shell,
  cloud,
  expectedErrors,
}) => {
  expectedErrors.push(/web\/events|need to be online|Failed to load resource/);
  await navigate(page, '/animals');
  await goOffline(page, cloud);
  await rowAction(page, 'Freya', 'Edit');
  await page.getByLabel('Name', { exact: true }).fill('Freya II');
  await press(page, 'Save');
  await expect(row(page, 'Freya II')).toBeVisible();
  await cloud.resume();
  // Two faults work together: the change to animal 101 is refused with a message, and the cut then
  // breaks the run, so the refusal has to be kept for later.
  await cloud.steer('addFault', { path: 'animals/101', method: 'PUT', status: 403, message: 'You only read it.' });
  await cloud.steer('addFault', { path: '^/web/events/', cut: true });
  // The run is meant to fail, and without the catch its rejection would end the test here.
  await page.evaluate(() => _desktop.app.sync().catch(() => {}));
  await page.evaluate(() => void _desktop.auth.logout());
  await cloud.steer('clearFaults');

  const again = await signIn(shell);
  const dialog = again.locator('desktop-work-notices-dialog');
  // The s flag lets the dots cross line breaks. The pattern also fixes the order: the animal under
  // its old name, the reason, then the value that was refused.
  await expect(dialog).toContainText(/Animal Freya.*You only read it.*Name: Freya II/s);
  await press(again, 'Ok');
  await expect(dialog).toHaveCount(0);
  // Ok must empty the stored list too, not just close the dialog.
  expect(await again.evaluate(() => _desktop.app.getWorkNotices())).toEqual([]);
});
