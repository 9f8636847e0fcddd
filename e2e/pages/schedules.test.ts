import type { Locator, Page } from '@playwright/test';
import { beginRemoteCommand, setBeaconFrequency } from '../support/commands';
import { button, openTab, press } from '../support/controls';
import { expect, test } from '../support/fixtures';
import { declineFirmwareOffers, openDevice } from '../support/local-devices';

/** Opens a setting of the schedule on the screen, which shows its value, and leaves it: by Enter, if a field was filled. */
async function set(page: Page, setting: RegExp, fields: Record<string, string>, choice?: string): Promise<void> {
  await page.getByRole('button', { name: setting }).first().click();
  if (choice) await page.getByRole('radio', { name: choice }).check();
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).last().fill(text);
  const close = page.getByTestId('header-item-close-button');
  if (Object.keys(fields).length > 0) await page.keyboard.press('Enter');
  else await close.click();
  await expect(close).toHaveCount(0);
}

async function expectRefused(send: Locator, objection: RegExp): Promise<void> {
  await expect(send).toBeDisabled();
  // Where the disabled button takes no pointer events, what surrounds it has the tooltip.
  await send.locator('xpath=ancestor-or-self::*[contains(@class, "mat-mdc-tooltip-trigger")][1]').hover();
  await expect(send.page().locator('mat-tooltip-component').filter({ hasText: objection })).toBeVisible();
}

test('a remote command waits until each of its schedules is sound', async ({ mainWindow: page, cloud }) => {
  const send = button(page, 'Send');
  await page.setViewportSize({ width: 1600, height: 900 });
  await page.getByRole('link', { name: 'Commands', exact: true }).click();

  await beginRemoteCommand(page, 41001);
  await setBeaconFrequency(page, '150,125');
  await press(page, 'GPS Schedule');
  await press(page, 'Add GPS Schedule');
  await page.getByRole('button', { name: 'Value: 2h' }).click();
  await expect(page.getByLabel('Hour', { exact: true }).last()).toBeFocused();
  await page.keyboard.type('0,5');
  await page.keyboard.press('Enter');
  await set(page, /^Value: 30m/, { Hour: '4', Minute: '' });
  await expectRefused(send, /GPS Schedule: Fix rate/);
  await set(page, /^Value: /, { Hour: '4', Minute: '0' });
  await set(page, /^Skip Position/, { Count: '300' }, 'Count');
  await expectRefused(send, /GPS Schedule: Skip count/);
  await set(page, /^Skip Position/, { Count: '3' });
  await expect(send).toBeEnabled();

  await page.getByRole('slider', { name: 'Schedule start' }).press('ArrowRight');
  await press(page, 'Add Sequence');
  await expect(page.getByRole('button', { name: 'Value: 00:15' })).toBeVisible();
  await expect(send).toBeEnabled();
  await press(page, 'Send');
  await press(page, 'Confirm');
  await expect(page.getByText('Remote Command Sent')).toBeVisible();
  const [{ body }] = await cloud.steer('requests', 'commands/remote$');
  expect(JSON.parse(body ?? '')).toMatchObject({
    parameterDataList: [{ data: '150125000' }],
    schedules: [
      {
        rules: [
          {
            skipCount: 3,
            sequences: [
              { offset: 15, duration: 1425, fixRate: 14_400 },
              { offset: 0, duration: 1440, fixRate: 7200 },
            ],
          },
        ],
      },
    ],
  });
  await press(page, 'Close');

  // The schedule of a past summer, copied without a look at its tab.
  await page.getByRole('checkbox', { name: 'Collar 41001' }).check();
  const oldSchedule = page
    .locator('quillmark-commands-page tr[data-row-idx]', { hasText: /Acknowledged\s*GPS Schedule/ })
    .filter({ hasNotText: '+1' });
  await oldSchedule.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Copy as new command' }).click();
  await expectRefused(send, /GPS Schedule: There should be always a rule/);
  await press(page, /^GPS Schedule/);
  await press(page, 'Remove Rule');

  await press(page, 'Camera Schedule');
  await press(page, 'Add Rule');
  await set(page, /^Mode/, {}, 'Photo');
  await page.getByRole('button', { name: /^Format/ }).click();
  await press(page, /^10MP/);
  await expect(send).toBeEnabled();
  await set(page, /^Mode/, {}, 'Video');
  await expectRefused(send, /Camera Schedule: Please select a format/);
  await page.getByRole('button', { name: /^Format/ }).click();
  await press(page, /^1080p 30Hz/);
  await expect(send).toBeEnabled();
});

test('a terminal command keeps what it cannot replace', async ({ mainWindow: page, devices }) => {
  const row = page.locator('tr[data-row-idx]').filter({ hasText: '41004' });
  const send = button(page, 'Send');
  await page.setViewportSize({ width: 1600, height: 900 });
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'terminal');
  await openDevice(page, 901);
  await openTab(page, 'Commands');
  await page.getByRole('combobox', { name: 'Add collars to terminal' }).fill('41004');
  await page.keyboard.press('Enter');
  await press(page, 'Add collar');
  await row.last().getByRole('button', { name: 'New terminal command' }).click();

  await press(page, 'Communication');
  const number = page.locator('.parameter-row', { hasText: 'Destination Number' }).getByRole('textbox').first();
  await number.fill('+49 (0) 151 / 234 567 89');
  await number.blur();
  await expectRefused(send, /Destination Number: text is longer than 20 bytes/);
  await number.fill('+4915123456780');
  await number.blur();
  await press(page, 'GPS Schedule');
  await press(page, 'Add GPS Schedule');
  await press(page, 'Send');
  await press(page, 'Confirm');
  await expect(page.getByText('Terminal Command Written')).toBeVisible();
  await press(page, 'Close');

  await row.last().getByRole('button', { name: 'Edit terminal command' }).click();
  await press(page, /^GPS Schedule/);
  await set(page, /^Repeat Interval/, {}, 'Weekly');
  await expectRefused(send, /GPS Schedule: A rule is not complete/);
  await press(page, 'Add Sequence');
  await expect(send).toBeEnabled();

  // The terminal could only take back its own command, not what the collar holds.
  await press(page, 'Proximity Schedule');
  await expect(button(page, 'Add Proximity Schedule')).toBeVisible();
  await expect(button(page, 'Remove schedule')).toHaveCount(0);
});

test('a connected collar is not written an unsound schedule', async ({ mainWindow: page, devices }) => {
  await page.setViewportSize({ width: 1600, height: 900 });
  await declineFirmwareOffers(page);
  await devices.steer('plug', 'collar');
  await openDevice(page, 41001);
  await openTab(page, 'Configuration');
  await press(page, 'GPS Schedule');
  await set(page, /^Value: \d+h/, { Minute: '' });
  await expectRefused(button(page, 'Submit'), /GPS Schedule: Fix rate/);
});
