/*
 * Drives the release of drop-offs through the command dialog and its confirmation step, against a
 * cloud whose answers a test can set. Tests open the dialog with a selection, act through the
 * labels on screen, and read the pending releases from DropOffCommandService. Buttons change only
 * after asynchronous checks, so the waiting helpers stand between an action and what is expected
 * of it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { answer, me } from '#web/items/testing/item-test-bed';
import { click, control, eventually, find, openDialog, settle, texts, type } from '#web/shared/testing/screen';
import {
  addCollars,
  collars,
  gsm,
  iridium,
  isEnabled,
  permanentSchedule,
  plain,
  setUpCommandDialog,
  untilEnabled,
  untilShown,
} from '../../testing/command-dialog';
import { DropOffCommandService } from './drop-off-command.service';
import { DropoffConfirmationDialogComponent } from './drop-off-confirmation-dialog/drop-off-confirmation-dialog.component';

const fire = 'Fire Drop Off for selection';
const field = 'quillmark-dropoff-confirmation-dialog input';
/**
 * Reads the list anew on each call, so an index refers to the rows that are left: after rows()[0]
 * is removed, the next rows()[0] is the former second row.
 */
const rows = () => TestBed.inject(DropOffCommandService).selectedDropOffData();
const listed = () => rows().map(({ dropOffId }) => dropOffId);

test('a row without radio control blocks the release, and once removed stays out while its collar is selected', async () => {
  const { cache, open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [gsm, iridium] });
  await click('Drop Off');
  expect(listed()).toEqual([11, 12, 21]);
  expect(texts('quillmark-alert')).toEqual([`${gsm} has no radio control!`]);
  await eventually(() => expect(isEnabled(fire)).toBe(false));

  // Index 2 is drop-off 21, the one that comes and goes with the collar without radio control.
  TestBed.inject(DropOffCommandService).remove(rows()[2]);
  // A changed collar record must not bring the removed row back while the selection stays the
  // same.
  cache.collar.updateOneInCache({ ...collars[1], name: 'Renamed' });
  await untilEnabled(fire);
  expect(listed()).toEqual([11, 12]);

  // Deselecting the collar ends the removal, so selecting it again lists 21 once more.
  await click(`Remove ${gsm}`);
  await addCollars(`${gsm}`);
  expect(listed()).toEqual([11, 12, 21]);
});

test('nothing is released before the cloud has told which releases a further collar takes', async () => {
  const { shell, open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium] });
  await click('Drop Off');
  await untilEnabled(fire);
  // Held open by hand, so that the button can be checked while the answer for the wider selection
  // is still outstanding.
  const offers = Promise.withResolvers<object>();
  shell.serve({ command: { getRemote: () => offers.promise } });
  await addCollars(`${plain}`);
  await settle();
  expect(isEnabled(fire)).toBe(false);
  offers.resolve({ DROP_OFF_RELEASE: [iridium] });
  await untilEnabled(fire);
});

test('a refused release that is no longer wanted does not hold up a command', async () => {
  const { cache, cloud, open } = setUpCommandDialog();
  cache.dropOff.addAllToCache([{ id: 12 }]);
  // Accepts the schedule and refuses whatever carries a device command, so only the releases can
  // block Send.
  cloud.isValid = ({ deviceCommand }) => !deviceCommand;
  await open({ selectedDeviceIds: [iridium], schedules: [permanentSchedule('GPS')] });
  await untilEnabled('Send');
  TestBed.inject(DropOffCommandService).remove(rows()[0]);
  await eventually(() => expect(isEnabled('Send')).toBe(false));
  TestBed.inject(DropOffCommandService).remove(rows()[0]);
  await untilEnabled('Send');
});

test('editing a share shows whose it is, and proposes no role that the user did not choose', async () => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [gsm] });
  await click('Drop Off');
  await click('Edit');
  expect(find('quillmark-add-share-bar input')).toMatchObject({ value: me, disabled: true });
  expect(isEnabled('Share')).toBe(false);
});

test('releases need the exact address, and each is sent once even when another failed', async () => {
  const { cloud, open } = setUpCommandDialog();
  // Only release 11 is refused, which leaves the first round half done: 12 is sent and 11 is not.
  cloud.takes = ({ deviceCommand }) => deviceCommand?.data !== '11';
  const { result } = await open({ selectedDeviceIds: [iridium] });
  await click('Drop Off');
  await untilEnabled(fire);
  await click(fire);
  // Near misses: nothing, another case, and a trailing space. The comparison neither trims nor
  // folds case.
  for (const text of ['', me.toUpperCase(), `${me} `]) {
    await type(field, text);
    expect(isEnabled('Send')).toBe(false);
  }
  await type(field, me);
  // Two clicks with no wait between them; a double click must not send a release twice.
  control('Send').click();
  await click('Send');
  await untilShown('Already sent');

  cloud.takes = () => true;
  await click('Send');
  await untilShown('Drop Off Sent');
  // 12 went out in the first round and 11 in the second. Had the retry repeated 12, there would be
  // a third entry.
  expect(cloud.created.map(({ deviceCommand }) => deviceCommand)).toEqual(
    ['12', '11'].map((data) => ({ data, deviceCommandType: 'DROP_OFF_RELEASE_LONG' })),
  );
  await answer('Close');
  expect(listed()).toEqual([]);
  await click('Close');
  expect(await result()).toHaveLength(2);
});

test('an unknown address is not matched by the empty field', async () => {
  setUpCommandDialog();
  // Without "as const" the pool would widen to string and no longer fit its literal type.
  const commands = [{ deviceClassWithOwnIdPool: 'COLLAR', idDevice: iridium } as const];
  await openDialog(DropoffConfirmationDialogComponent, { commands, selectedDeviceIds: [iridium], email: '' });
  await settle();
  expect(isEnabled('Send')).toBe(false);
});
