import type { Page } from '@playwright/test';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { accessibilityFindings } from '../support/accessibility';
import { comeBackOnline } from '../support/connection';
import { button, openTab, press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { signIn } from '../support/sign-in';

/**
 * Captions whose page bears a different title; for others the caption itself is expected.
 */
const titles: Record<string, string> = { 'Local Devices': 'Local' };

async function openPreferences(page: Page, tab: string): Promise<void> {
  await page.locator('#account-btn').click();
  await page.getByRole('menuitem', { name: 'Preferences' }).click();
  await openTab(page, tab);
}

test('every entry of the header opens its page, and a narrow window has the drawer', async ({ mainWindow: page }) => {
  // The narrowest width that still has the full header; at 1123, further down, the drawer takes
  // its place.
  await page.setViewportSize({ width: 1124, height: 800 });
  const navigation = page.getByRole('navigation', { name: 'Main' });
  // The list taken in the loop does not wait for links to appear. The count does, and it keeps the
  // loop from passing over a missing entry.
  await expect(navigation.locator('a[href]')).toHaveCount(18);
  for (const link of await navigation.locator('a[href]').all()) {
    // Matches come in document order and a span follows the link around it, so the last one is the
    // span if there is one, and else the link itself.
    const caption = (await link.locator('span').or(link).last().textContent())?.trim() ?? '';
    // The event is sent to the element directly, so the link need not be visible.
    await link.dispatchEvent('click');
    await expect(page).toHaveTitle(titles[caption] ?? caption);
  }
  await expect(page.locator('#devices-button svg')).toBeVisible();
  await expect(page.locator('#account-btn')).toBeInViewport({ ratio: 1 });

  await page.locator('#account-btn').click();
  await page.getByRole('menuitem', { name: 'Profile' }).click();
  await expect(page.getByLabel('Email')).toHaveValue(DEMO_EMAIL);
  await expect(page.getByLabel('Email')).not.toBeEditable();

  await page.evaluate(() => {
    // Changing the history tells the router nothing by itself, so the event is raised by hand. An
    // unknown address must end at the dashboard.
    history.pushState(null, '', '/nowhere');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect(page).toHaveURL(/\/dashboard$/);

  await page.setViewportSize({ width: 1123, height: 800 });
  await expect(navigation).toBeHidden();
  await page.locator('#sidenav-toggle-btn').click();
  const drawer = page.getByRole('navigation', { name: 'Side menu' });
  await drawer.getByRole('button', { name: 'DATA' }).click();
  await drawer.getByRole('link', { name: 'Dead Reckoning' }).click();
  await expect(page).toHaveTitle('Dead Reckoning');
  await expect(drawer).toBeHidden();
});

test('the bell grants a share, F5 leaves the page where it is, and a report carries the logs', async ({
  mainWindow: page,
  cloud,
}) => {
  // Without a badge the list of texts is empty, joins to an empty string and counts as 0; a badge
  // "3" gives 3. Reading the text of a single element would wait for the badge instead.
  const count = async () => Number((await page.locator('#notifications-count').allTextContents()).join());
  await page.locator('#notifications-btn').click();
  await expect(page.getByText('Permission Request')).toBeVisible();
  const countBefore = await count();
  await press(page, 'Accept');
  const sharedWith = async () => {
    const { shares } = await page.evaluate(() => _desktop.item.get('collar', 41002));
    return shares?.map(({ email }) => email);
  };
  await expect.poll(sharedWith).toContain(COLLEAGUE_EMAIL);
  await expect.poll(count).toBe(countBefore - 1);

  await openPreferences(page, 'Details');
  // A mark on the window is lost when a new document loads. Finding it after F5 shows that the
  // page was not reloaded.
  await page.evaluate(() => Reflect.set(window, 'isSameDocument', true));
  await page.keyboard.press('F5');
  await expect(page.getByRole('tab', { name: 'Details' })).toHaveAttribute('aria-selected', 'true');
  await expect(page).toHaveURL(/\/preferences$/);
  expect(await page.evaluate(() => 'isSameDocument' in window)).toBe(true);

  await page.locator('#help-btn').click();
  await page.getByRole('menuitem', { name: 'Report Issue' }).click();
  await page.getByLabel('Subject').fill('Tracks');
  await page.getByLabel('Leave a comment').fill('The tracks are gone.');
  await page.getByLabel('Include Logs').check();
  await press(page, 'Send');
  await expect(page.getByRole('dialog')).toBeHidden();
  // The letter must hold the subject and, after it, the name of an attached log or archive.
  expect(JSON.stringify(await cloud.steer('letters'))).toMatch(/Tracks.*\.(log|zip)/s);
});

test('preferences saved offline reach the cloud with the sync button', async ({ mainWindow: page, cloud }) => {
  // With the cloud paused, saving still has to succeed locally, while commands and API keys are
  // refused.
  await cloud.pause();
  await openPreferences(page, 'Map');
  await page.getByLabel('Number of records').fill('500');
  await page.getByRole('switch', { name: 'Show Light Conditions' }).click();
  await press(page, 'Apply');
  await expect(page.getByText('Updated preferences successfully.')).toBeVisible();
  await expect(page.locator('#commands-button')).toHaveAttribute('aria-disabled', 'true');
  await page.locator('#commands-button').hover();
  await expect(page.locator('.mat-mdc-tooltip')).toHaveText('Only available in online mode.');
  await openTab(page, 'API Keys');
  await expect(page.getByText('Failed to load API tokens. Only available in online mode.')).toBeVisible();

  await cloud.resume();
  // A separate session knows nothing of the app's local data, so the 500 it reads must have come
  // through the cloud.
  const otherComputer = await CloudClient.signIn(cloud.url);
  await comeBackOnline(page, cloud);
  await expect(page.locator('#commands-button')).toHaveAttribute('href', '/commands');
  expect(await otherComputer.call('GET /user/account/userpreferences')).toMatchObject({ mapMostRecentAmount: 500 });

  await openTab(page, 'Map');
  // The synchronisation must not replace the switch set offline with the cloud's older value.
  await expect(page.getByRole('switch', { name: 'Show Light Conditions' })).toBeChecked();
});

test('the last permission request is denied at a cloud that leaves out what is empty', async ({ shell, cloud }) => {
  // Set before the sign-in, so that the app's first answers already lack their empty members.
  // Denying the last request then leaves a list that is absent instead of empty, and the app must
  // still open other pages.
  await cloud.steer('writeEmptyMembersAs', 'absent');
  const page = await signIn(shell);
  await page.locator('#notifications-btn').click();
  await press(page, 'Deny');
  await expect(page.locator('#notifications-count')).toBeHidden();
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  await expect(page).toHaveTitle('Commands');
});

test('forwarding targets and API keys are set and removed', async ({ mainWindow: page }) => {
  const address = 'https://velocity.arcgis.com/a/b/receiver/c';
  await openPreferences(page, 'Map');
  await page.getByLabel('Number of records').fill('50');
  // The check runs on a form with a change that has not been applied.
  expect(await accessibilityFindings(page)).toEqual([]);

  await openTab(page, 'Data Forwarding');
  await page.getByLabel('Esri Url').fill(address);
  await press(page, 'Edit Movebank Username');
  await page.getByLabel('Username', { exact: true }).fill('lynx');
  await press(page, 'Apply');
  await expect(page.getByRole('textbox', { name: 'Movebank Username' })).toHaveValue('lynx');
  for (const setting of ['Esri Url', 'Movebank Username']) {
    // The question that follows has a button named just Delete, apart from the one that names the
    // setting.
    await press(page, `Delete ${setting}`);
    await press(page, 'Delete');
    await expect(button(page, `Delete ${setting}`)).toBeHidden();
  }

  await openTab(page, 'API Keys');
  await press(page, 'New API Key');
  await page.getByLabel('Token Name', { exact: true }).fill('Field laptop');
  await page.keyboard.press('Enter');
  // The new key is masked at first, by at least 24 asterisks.
  await expect(page.locator('code')).toHaveText(/^\*{24,}$/);
  await press(page, 'Show token');
  await expect(page.locator('code')).not.toContainText('*');
  const key = await page.locator('code').innerText();
  // Neither storage of the browser may hold the key in plain text.
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain(key);

  // Leaving the tab and coming back must end the display of the full key; the list then shows its
  // last four characters.
  await openTab(page, 'Details');
  await openTab(page, 'API Keys');
  const row = page.getByRole('row', { name: /Field laptop/ });
  await expect(row).toContainText(key.slice(-4));
  await expect(page.locator('code')).toHaveCount(0);
  await row.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(row).toBeHidden();
});
