/*
 * Opens the detail pages of collars and a trap and checks them against the data the app itself
 * holds. Expected values are read in the page through the _desktop bridge, so the tests need not
 * repeat the demo data's latitudes or counts. Several tests also cross the width at which the
 * layout changes, 1023 pixels against 1024, to see that content and unfinished edits carry over.
 * The last test covers the limits of a user with few rights. All start at 1440 by 900.
 */
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { openTab, press, row } from '../support/controls';
import { assignNewAnimal } from '../support/deployments';
import { expect, test } from '../support/fixtures';
import { navigate } from '../support/navigate';

test.beforeEach(({ mainWindow }) => mainWindow.setViewportSize({ width: 1440, height: 900 }));

test('a collar shows its positions, events and telemetry, and follows the window width', async ({
  mainWindow: page,
}) => {
  await navigate(page, '/collars/41001');
  // Asks for the newest position alone and for the event counts, which the top bar, the positions
  // table and the events tab must then show.
  const { newest, details } = await page.evaluate(async () => ({
    newest: (await _desktop.event.getByCollar('Position', { deviceIds: [41001], lastX: 1 }))[0],
    details: await _desktop.event.getEventDetails('collar', 41001),
  }));
  // The page shows five decimals, so 52.5 is looked for as "52.50000".
  const latitude = newest.latitude!.toFixed(5);
  await expect(page.locator('quillmark-collar-details-top-bar')).toContainText(latitude);
  await page.getByRole('button', { name: '61001' }).click();
  await expect(page.getByRole('dialog')).toContainText('Internal Drop Off for Collar 41001');
  await page.keyboard.press('Escape');

  await page.locator('#map-tab').click();
  await expect(page.locator('quillmark-positions-table tr[data-row-idx]').first()).toContainText(latitude);

  await page.locator('#event-tab').click();
  await page.getByRole('tab', { name: `Separation Events ${details.separationCount}` }).click();
  await expect(page.locator('quillmark-events-table')).toContainText(`of ${details.separationCount}`);

  await page.locator('#telemetry-tab').click();
  await expect(page.locator('quillmark-parameter-view')).toContainText('Schedules');

  // The edit is begun in one layout and ends in the other.
  await page.locator('#overview-tab').click();
  await page.locator('quillmark-card', { hasText: 'Collar Details' }).getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Name').fill('Renamed');
  // One pixel below the limit the mobile layout takes over, while the name typed before is not yet
  // applied. Apply in the new layout must still save it.
  await page.setViewportSize({ width: 1023, height: 900 });
  await expect(page.locator('quillmark-collar-details-layout-mobile')).toBeAttached();
  await press(page, 'Apply');
  await expect(page.locator('quillmark-collar-details')).toContainText('Renamed');
  await page.getByRole('tab', { name: 'Positions' }).click();
  await expect(page.locator('.leaflet-container')).toBeVisible();
  // At 1024 pixels the wide layout with its own tabs returns.
  await page.setViewportSize({ width: 1024, height: 900 });
  await expect(page.locator('#overview-tab')).toBeVisible();
});

test('a new animal is deployed on a collar, and taken off it again', async ({ mainWindow: page }) => {
  await navigate(page, '/collars/41004');
  const topBar = page.locator('quillmark-collar-details-top-bar');
  await page.getByRole('button', { name: 'Assign animal to this collar.' }).click();
  await assignNewAnimal(page, 'Sif');
  await expect(topBar).toContainText(/Assigned Animal\s*Sif/);

  // The button with the animal's caption leads from the collar to the animal's page, where the
  // deployment can be edited.
  await page.locator('quillmark-deployments-timeline').getByRole('button', { name: 'Animal' }).click();
  await expect(page.getByRole('heading', { name: 'Recent Collar' })).toBeVisible();
  await page.locator('quillmark-deployments-timeline').getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Weight (kg)').fill('87');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('quillmark-recent-deployment-details')).toContainText('87');

  await page.getByRole('button', { name: 'Delete' }).click();
  // The dialog is named because the page behind it has a Delete button too. A second question,
  // answered with Proceed, follows before the app goes to the animal list.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await press(page, 'Proceed');
  await expect(page).toHaveURL(/\/animals$/);
  // Freya shows that the list has loaded, so that the missing Sif is not just a list still empty.
  await expect(row(page, 'Freya')).toBeVisible();
  await expect(row(page, 'Sif')).toBeHidden();
});

test('a trap shows its last event and its new name, and a narrow window shows it in tabs', async ({
  mainWindow: page,
}) => {
  await navigate(page, '/traps/51001');
  const lastEvent = await page.evaluate(
    async () => (await _desktop.event.getByCollar('Trap', { deviceIds: [51001], lastX: 1 }))[0],
  );
  const status = page.locator('quillmark-trap-status');
  // The word is derived from the stored event, so the check holds whether or not the trap was
  // triggered.
  await expect(status).toContainText(`Triggered ${lastEvent.triggered ? 'Yes' : 'No'}`);
  await press(page, 'Edit');
  await page.getByLabel('Name').fill('Mill creek');
  await press(page, 'Apply');
  await expect(page.locator('quillmark-trap-details-top-bar')).toContainText(/51001\s*Mill creek/);

  // Below the limit the name and the users are found in tab panels, and the name saved in the wide
  // layout must be there.
  await page.setViewportSize({ width: 1023, height: 900 });
  await expect(page.getByRole('tabpanel')).toContainText('Mill creek');
  await openTab(page, 'Users');
  await expect(page.getByRole('tabpanel')).toContainText(DEMO_EMAIL);
});

test('a reader changes nothing but may ask for more, and a stranger is sent to the list', async ({
  mainWindow: page,
  expectedErrors,
}) => {
  await navigate(page, '/collars/41005');
  await expect(page.getByRole('switch', { name: 'Auto forward new data to Movebank' })).toBeDisabled();
  await expect(page.getByRole('heading', { name: 'Notifications' })).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Assign animal to this collar.' })).toHaveCount(0);

  // The order counts: the withdrawal in the second round needs the request made in the first.
  for (const [link, question] of [
    [/Request/, 'Request Permission Upgrade'],
    [/Withdraw/, 'Withdraw Permission Request'],
  ] as const) {
    await page.getByRole('combobox', { name: 'Role' }).click();
    // The link sits inside an option. The event goes straight to the innermost match, without
    // Playwright's checks on whether a mouse could reach it.
    await page.getByRole('option', { name: 'Data Manager' }).getByText(link).last().dispatchEvent('click');
    const dialog = page.getByRole('dialog').filter({ hasText: question });
    await dialog.getByRole('button').last().click();
    await expect(dialog).toBeHidden();
  }

  // Entered before the navigation, because opening a collar without access causes the error.
  expectedErrors.push(/41006/);
  await navigate(page, '/collars/41006');
  // The address is accepted with or without the query that names the refused collar.
  await expect(page).toHaveURL(/\/collars(\?noAccessToCollarId=41006)?$/);
});
