import { join } from 'node:path';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { beginRemoteCommand, sendRemoteCommand, setBeaconFrequency } from '../support/commands';
import { button, press } from '../support/controls';
import { exportTo } from '../support/export-to';
import { expect, test } from '../support/fixtures';

test('commands and releases are sent once, and the commands page lists, cancels and exports them', async ({
  mainWindow: page,
  cloud,
  shell,
  session,
}) => {
  const rows = page.locator('quillmark-commands-page tr[data-row-idx]');
  const posted = async (path: string): Promise<CustomerNewRemoteCommandDto[]> =>
    (await cloud.steer('requests', `${path}$`)).map(({ body }) => JSON.parse(body ?? ''));

  await page.setViewportSize({ width: 1600, height: 900 });
  await page.getByRole('link', { name: 'Commands', exact: true }).click();
  for (const id of [41001, 41004]) await page.getByRole('checkbox', { name: `Collar ${id}` }).check();

  await beginRemoteCommand(page, 41001, 41004);

  // The shell must not repeat a release by itself: the cloud may have taken it although its answer was a failure.
  await press(page, 'Drop Off');
  await press(page, 'Fire Drop Off for selection');
  await expect(page.getByLabel('E-Mail address')).toBeVisible();
  await expect(button(page, 'Send')).toBeDisabled();
  await page.getByLabel('E-Mail address').fill('demo@example.org');
  // The fault holds for one request, so the first press fails and the second goes through.
  await cloud.steer('addFault', { path: 'commands/remote$', status: 503, times: 1 });
  await press(page, 'Send');
  await expect(button(page, 'Send')).toBeEnabled();
  // An array pattern must also match in length, so a second request sent without the user would
  // fail here.
  await expect.poll(() => posted('commands/remote')).toMatchObject([{ deviceCommand: { data: '61001' } }]);
  await press(page, 'Send');
  await expect(page.getByText('Drop Off Sent')).toBeVisible();
  await press(page, 'Close');
  await expect(page.locator('rc-dropoff-schedule')).not.toContainText('61001');

  // The releases are dropped from the record, so that the next look at the sent commands finds the
  // new ones alone.
  await cloud.steer('clearRequests');
  // The line breaks for a moment, and the dialog covers the header's way back online.
  await cloud.steer('addFault', { path: 'remote/validate', cut: true });
  await setBeaconFrequency(page, '150.125');
  await expect(page.getByText('The app is offline.')).toBeVisible();
  await cloud.steer('clearFaults');
  await press(page, 'Synchronize to go online');
  await expect(button(page, 'Send')).toBeEnabled();
  await press(page, 'GPS Schedule');
  await press(page, 'Add GPS Schedule');
  await sendRemoteCommand(page, '150.125 MHz');
  // Sorted by collar, 41001 comes first and 41004 second, whatever order they were sent in. The
  // expected end times below rely on this: 2050 for the first, 2038 for the second.
  const sent = (await posted('commands/remote')).toSorted((first, second) => first.idDevice - second.idDevice);
  expect(sent).toMatchObject(
    ['2050-01-01', '2038-01-01'].map((endTime) => ({
      schedules: [{ rules: [{ endTime }] }],
      parameterDataList: [{ data: '150125000' }],
    })),
  );
  // Earlier validations belong to unfinished input. The last two must equal what was sent, in
  // either order.
  expect((await posted('remote/validate')).slice(-2)).toEqual(expect.arrayContaining(sent));

  await expect(rows.nth(1)).toContainText('41004');
  await expect(rows.nth(2)).toContainText('Drop Off Release: 61001');
  await rows.first().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Cancel retry' }).click();
  await press(page, 'Confirm');
  await expect(rows.first()).toContainText('Canceled');

  await rows.first().locator('td').first().click();
  await expect(page.locator('rc-command-time-line')).toContainText('Canceled');
  await expect(page.locator('quillmark-command-details-sidebar')).toContainText('150.125 MHz');
  await press(page, 'Close');

  // A copy that stayed out of the table would look unsent, and be sent again.
  const listed = await rows.count();
  await rows.first().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Copy as new command' }).click();
  await sendRemoteCommand(page, '150.125 MHz');
  await expect(rows).toHaveCount(listed + 1);

  // The second click on the header turns the order round, which puts the higher number 41004 on
  // top.
  await page.getByRole('columnheader', { name: 'Collar ID' }).click();
  await page.getByRole('columnheader', { name: 'Collar ID' }).click();
  await expect(rows.first()).toContainText('41004');
  const csv = await exportTo(page, shell, join(session.home, 'commands.csv'));
  // The file has one heading line more than the table has rows; trimming drops a line break at the
  // end.
  expect(csv.toString().trim().split('\n')).toHaveLength((await rows.count()) + 1);
  expect(csv.toString()).toContain('GPS Schedule  Transmitter Beacon Frequency');
});
