/*
 * Drives the command dialog through its screen against a simulated cloud, to pin down what gets
 * sent, when Send is enabled and when closing asks first. A test typically opens the dialog with
 * collars and edits, waits for the verdict that enables Send, then clicks and answers the
 * confirmation. Edits made behind the screen go through the injected services that the dialog
 * itself reads. The cloud's answers are swapped midway, so the order of swaps, edits and waits
 * decides what a test proves.
 */
import { TestBed } from '@angular/core/testing';
import { from, of, throwError } from 'rxjs';
import { beforeAll, expect, test, vi } from 'vitest';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { answer, refuse } from '#web/items/testing/item-test-bed';
import { supportMaps } from '#web/map/testing/test-map';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { click, control, eventually, mayWindowClose, press, settle, texts } from '#web/shared/testing/screen';
import { RemoteCommandsService } from '../command/remote-commands.service';
import { ScheduleServices } from '../schedules/schedule-services';
import {
  addCollars,
  cloudFailure,
  delay,
  foreign,
  globalstar,
  gsm,
  iridium,
  isEnabled,
  openDialogCount,
  permanentSchedule,
  plain,
  setUpCommandDialog,
  untilEnabled,
  untilShown,
} from '../testing/command-dialog';
import { cameraRuleWith } from '../testing/schedule-fixtures';

const content = { schedules: [permanentSchedule('GPS')], parameterDataList: [delay] };
/**
 * Asks the builder anew at each call, so an earlier result can be kept and compared with the state
 * after a step.
 */
const pending = () => TestBed.inject(RemoteCommandsService).commands();
/**
 * The corners are (0, 0), (1, 1) and (0, 2) as latitude and longitude, a triangle that contains
 * the inside point (0.5, 1) of the fence below.
 */
const corners = [0, 1, 2].map((corner) => ({ latitude: corner % 2, longitude: corner }));
const fence = [{ insidePoint: { latitude: 0.5, longitude: 1 }, fencePoints: corners }];

// A dialog with a fence opens a map as soon as that has loaded.
beforeAll(supportMaps);

// Covers the way from Send to the result: cancelling changes nothing, and confirming sends exactly
// what was shown.
test('what was confirmed is sent once, each collar with its own permanent end', async () => {
  const { cloud, open } = setUpCommandDialog();
  const { result } = await open({ selectedDeviceIds: [gsm, iridium], ...content });
  await untilEnabled('Send');
  const before = pending();
  await click('Send');
  await answer('Cancel');
  expect(pending()).toEqual(before);

  // This click is not awaited, so the next one follows before the dialog has settled. Two open
  // dialogs, the command and one confirmation, show that the second click did not open another.
  control('Send').click();
  await click('Send');
  expect(openDialogCount()).toBe(2);
  // The value changes while the confirmation is open. The commands that arrive must still hold the
  // delay that was confirmed, not 9.
  TestBed.inject(ParameterDataService).record({ ...delay, data: '9' });
  await answer('Confirm');
  await untilShown('Remote Command Sent');

  // Both collars were given the same permanent schedule, yet each command carries the end date
  // that belongs to its own collar.
  expect(cloud.created.map(({ idDevice, schedules }) => [idDevice, schedules?.[0].rules?.[0].endTime])).toEqual([
    [gsm, '2038-01-01'],
    [iridium, '2050-01-01'],
  ]);
  expect(cloud.created.map(({ parameterDataList }) => parameterDataList)).toEqual([[delay], [delay]]);
  // Escape has to close the dialog with its result, the same as the Close button would, or the
  // caller would never hear of the two created commands.
  await press('Escape');
  expect(await result()).toMatchObject([{ idCommand: 1 }, { idCommand: 2 }]);
});

test('after a send that partly failed, a second one goes only to the collars that were left out', async () => {
  const { cloud, open } = setUpCommandDialog();
  // Only the Iridium collar is refused, though it is the first one selected, so the failure must
  // not hold back the one after it.
  cloud.takes = ({ idDevice }) => idDevice !== iridium;
  const { result } = await open({ selectedDeviceIds: [iridium, gsm], ...content });
  await untilEnabled('Send');
  await click('Send');
  await answer('Confirm');
  await untilShown(`already been sent to ${gsm}`);
  expect(texts('h2')).toContain('New Remote Command');
  // Closing now raises a question, because one collar is still without its command. Cancel keeps
  // the dialog open for the second attempt.
  await click('Close');
  await answer('Cancel');

  cloud.takes = () => true;
  await click('Send');
  await answer('Confirm');
  await untilShown('Remote Command Sent');
  await click('Close');
  // The result spans both attempts in the order in which the commands were taken: the GSM collar
  // comes first although it was selected last. Exactly two created commands show that it was not
  // sent the same one again.
  expect(await result()).toMatchObject([{ idDevice: gsm }, { idDevice: iridium }]);
  expect(cloud.created).toHaveLength(2);
});

// Both ways of sending share one promise that stays pending until the test rejects it, which holds
// the dialog in the middle of sending while Escape is pressed.
test.each([false, true])(
  'Escape costs nothing while a command is sent that is then refused; to a terminal: %s',
  async (isTerminal) => {
    const { shell, open } = setUpCommandDialog();
    const refusal = Promise.withResolvers<never>();
    shell.serve({ command: { addRemoteCommand: () => refusal.promise } });
    const onWriteTerminalCommand = isTerminal ? () => from(refusal.promise) : undefined;
    await open({ selectedDeviceIds: [iridium], ...content, isTerminal, remote: !isTerminal, onWriteTerminalCommand });
    await untilEnabled('Send');
    await click('Send');
    await click('Confirm');
    await press('Escape');
    // Neither the confirmation nor the command dialog may go away while the outcome is open. After
    // the refusal only the command dialog remains, with its edits intact and ready to be sent
    // again.
    expect(openDialogCount()).toBe(2);

    refusal.reject(new Error('No airtime'));
    await eventually(() => expect(openDialogCount()).toBe(1));
    await untilEnabled('Send');
    expect(pending()).toMatchObject([{ parameterDataList: [delay] }]);
  },
);

test('a collar that has taken another command since gets the first one again', async () => {
  const { cloud, open } = setUpCommandDialog();
  cloud.takes = ({ idDevice }) => idDevice !== iridium;
  await open({ selectedDeviceIds: [iridium, gsm], parameterDataList: [delay] });
  // The third value equals the first. Remembering every command that a collar ever took would skip
  // it, but the collar holds 9 by then, so 5 has to go out again. The Iridium collar refuses each
  // time, which keeps the dialog open for the next round.
  for (const data of ['5', '9', '5']) {
    TestBed.inject(ParameterDataService).record({ ...delay, data });
    await settle();
    await untilEnabled('Send');
    await click('Send');
    await answer('Confirm');
    await untilShown(`already been sent to ${gsm}`);
  }
  expect(cloud.created.map(({ parameterDataList }) => parameterDataList?.[0].data)).toEqual(['5', '9', '5']);
});

test('a collar with old firmware takes one schedule in a command, and no second', async () => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [plain], schedules: [permanentSchedule('VHF')] });
  await untilEnabled('Send');
  // The GPS rules join the beacon schedule that the dialog was opened with, which makes two
  // schedules in one command.
  TestBed.inject(ScheduleServices).GPS.loadRules(permanentSchedule('GPS').rules);
  await settle();
  // The cloud still calls the command valid, so it is the dialog's own rule for this collar that
  // keeps Send disabled.
  await eventually(() => expect(texts('[aria-label="Valid command"]')).toHaveLength(1));
  expect(isEnabled('Send')).toBe(false);
});

test('a verdict counts only for the command and the dialog that it was given on, and a refusal until it is asked for again', async () => {
  const { cloud, notices, open } = setUpCommandDialog();
  const data = { selectedDeviceIds: [iridium], ...content };
  await open(data);
  await untilEnabled('Send');
  await answer('Close');
  await open(data);
  // The same data is opened a second time, so a verdict left over from the first dialog would
  // enable Send at once. It must wait for a new one.
  expect(isEnabled('Send')).toBe(false);
  await untilEnabled('Send');

  cloud.isValid = () => false;
  TestBed.inject(ParameterDataService).record({ ...delay, data: '9' });
  await settle();
  // Checked twice on purpose: here the verdict on the changed value is still awaited, and below it
  // has come back as a refusal. Send has to be disabled in both cases.
  expect(isEnabled('Send')).toBe(false);
  await eventually(() => expect(texts('[aria-label="Invalid command"]')).toHaveLength(1));
  expect(isEnabled('Send')).toBe(false);
  await eventually(() => expect(notices).toEqual(['Out of range']));

  cloud.isValid = () => true;
  // The refused value 9 is left for 8 and then entered again. The cloud accepts by now, so Send is
  // enabled only if 9 is asked about anew and its old refusal is not reused.
  for (const value of ['8', '9']) {
    TestBed.inject(ParameterDataService).record({ ...delay, data: value });
    await settle();
  }
  await untilEnabled('Send');
  expect(notices).toEqual([]);
});

test('a verdict that the cloud failed to give is asked for again', async () => {
  const { shell, notices, open } = setUpCommandDialog();
  shell.serve({ command: { validateRemoteCommand: () => refuse(cloudFailure(500, 'Out of order')) } });
  await open({ selectedDeviceIds: [iridium], ...content });
  await eventually(() => expect(notices).toEqual(['Out of order']));
  expect(isEnabled('Send')).toBe(false);
  // Nothing is edited after this point. Send can be enabled only because the dialog repeats its
  // question after an error, and the notice of the failure goes away with it.
  shell.serve({ command: { validateRemoteCommand: () => undefined } });
  await untilEnabled('Send');
  expect(notices).toEqual([]);
});

// The Iridium collar alone could be sent to; the second collar is what blocks the dialog.
test.each([
  { id: globalstar, notice: 'Globalstar does not provide Remote Commands.' },
  { id: foreign, notice: 'require Device Manager permission' },
])('collar $id keeps a valid command from being sent: $notice', async ({ id, notice }) => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium, id], ...content });
  await untilShown(notice);
  // Waiting for the valid verdict matters, since Send is also disabled while a verdict is pending
  // and the check after it would then prove nothing.
  await eventually(() => expect(texts('[aria-label="Valid command"]')).toHaveLength(1));
  expect(isEnabled('Send')).toBe(false);
});

test('a further collar drops just the edits that it does not take, and the last chip takes all with it', async () => {
  const { notices, open } = setUpCommandDialog();
  const schedules = [permanentSchedule('GPS'), permanentSchedule('VHF')];
  await open({ selectedDeviceIds: [iridium], ...content, schedules, virtualFenceConstructionRules: fence });
  expect(pending()).toMatchObject([{ schedules: [{}, {}], virtualFenceConstructionRules: fence }]);

  // The typed text repeats a collar that is already selected and adds things that are no known
  // collar. Only one new collar may come out of it.
  await addCollars(`${iridium}; ${plain} 99 word`);
  await untilShown(`Please note that for [${plain}]`);
  const beaconOnly = {
    deviceClassWithOwnIdPool: 'COLLAR',
    schedules: [expect.objectContaining({ scheduleType: 'VHF' })],
  };
  // Of the delay, two schedules and a fence, only the beacon schedule is left, and for both
  // collars: the edits are common to the selection, so what one collar does not take is dropped
  // for all.
  expect(pending()).toEqual([iridium, plain].map((idDevice) => ({ ...beaconOnly, idDevice })));
  expect(notices.join()).toMatch(/: Delay.*: GPS Schedule, Virtual Fence Map/);

  await click(`Remove ${iridium}`);
  await click(`Remove ${plain}`);
  await addCollars(`${iridium}`);
  // Adding the first collar again brings nothing back. The edits went with the last chip, so there
  // is nothing to lose and the window may close freely.
  expect(pending()).toEqual([]);
  expect(mayWindowClose()).toBe(true);
});

// In the offline case the dialog is told of the return by an event. In the other case no event
// comes, so it has to try again of its own accord.
test.each([true, false])(
  'the dialog asks by itself again when the cloud has failed; offline: %s',
  async (isOffline) => {
    const { shell, open } = setUpCommandDialog();
    const { isOnline } = TestBed.inject(DesktopService);
    const fail = () => refuse('Unavailable');
    await open({ selectedDeviceIds: [iridium], schedules: content.schedules });
    await untilShown('Beacon Schedule');

    shell.serve({ command: { getRemoteSchedules: fail, validateRemoteCommand: fail } });
    isOnline.set(!isOffline);
    await addCollars(`${gsm}`);
    // Without an answer for the new selection the beacon schedule is no longer offered. The GPS
    // schedule stays visible because it holds rules that would otherwise vanish from the user's
    // sight.
    await eventually(() => expect(document.body.textContent).not.toContain('Beacon Schedule'));
    expect(document.body.textContent).toContain('GPS Schedule');

    shell.serve({
      command: { getRemoteSchedules: (ids) => ({ GPS: ids, VHF: ids }), validateRemoteCommand: () => undefined },
    });
    isOnline.set(true);
    if (isOffline) shell.emit('app', 'onSwitchToOnline');
    await untilShown('Beacon Schedule');
    await untilEnabled('Send');
  },
);

test('a cleared fence is a command of its own, which only an answer gives up, and does not outlive its dialog', async () => {
  const { open } = setUpCommandDialog();
  const cleared = { deviceClassWithOwnIdPool: 'COLLAR', idDevice: iridium, virtualFenceConstructionRules: [] };
  // An empty list is not the same as no list: it tells the collar to remove its fences, so it
  // makes a command even without any other edit.
  await open({ selectedDeviceIds: [iridium], virtualFenceConstructionRules: [] });
  expect(pending()).toEqual([cleared]);
  await answer('Close');
  await open({ selectedDeviceIds: [iridium] });
  const fences = TestBed.inject(ScheduleServices).VIRTUAL_FENCE_MAP;
  // Clearing the fence inside the dialog must lead to the same command as being opened with an
  // empty list.
  fences.onSetEmptyVirtualFence();
  expect(pending()).toEqual([cleared]);
  await click('Close');
  await answer('Cancel');
  expect(fences.isVirtualFenceChanged()).toBe(true);
  await click('Close');
  // The fence is still marked as cleared while the question is open, and only Confirm resets it.
  // The service outlives the dialog, so a flag left behind would turn up in the next one.
  expect(fences.hasEmptyVirtualFence()).toBe(true);
  await answer('Confirm');
  expect([fences.isVirtualFenceChanged(), fences.hasEmptyVirtualFence()]).toEqual([false, false]);
});

test('a schedule that cannot be sent yet is not given up without a question', async () => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium] });
  expect(mayWindowClose()).toBe(true);
  const { CAMERA } = TestBed.inject(ScheduleServices);
  // The added rule is not complete enough to make a command, so a check of the pending commands
  // alone would let the window close and lose it.
  CAMERA.onClickAddRule();
  expect(mayWindowClose()).toBe(false);
  await click('Close');
  await answer('Cancel');
  expect(CAMERA.ruleList()).toHaveLength(2);
});

test('nothing is sent before the cloud has told what a further collar takes', async () => {
  const { shell, open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium], schedules: content.schedules });
  await untilEnabled('Send');
  const offers = Promise.withResolvers<object>();
  // The first request for the offers fails, and the repeated one stays open until the test
  // resolves it. That gives two separate moments at which Send must be disabled.
  const getRemoteSchedules = vi.fn(() => offers.promise).mockImplementationOnce(() => refuse('Unavailable'));
  const validateRemoteCommand = vi.fn();
  shell.serve({ command: { getRemoteSchedules, validateRemoteCommand } });
  await addCollars(`${gsm}`);
  // There is one validation for each of the two collars. Their verdicts are not enough, because
  // what the new collar takes is still unknown and the commands may yet shrink.
  await eventually(() => expect(validateRemoteCommand).toHaveBeenCalledTimes(2));
  await settle();
  expect(isEnabled('Send')).toBe(false);
  await eventually(() => expect(getRemoteSchedules).toHaveBeenCalledTimes(2));
  await settle();
  expect(isEnabled('Send')).toBe(false);
  offers.resolve({ GPS: [iridium, gsm] });
  await untilEnabled('Send');
});

test('a fence that is being changed is not given up without a question', async () => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium], virtualFenceConstructionRules: fence });
  expect(mayWindowClose()).toBe(true);
  const fences = TestBed.inject(VirtualFenceService);
  // Picking up a point of the fence changes no command yet, but from here on closing the window
  // would lose the edit in progress.
  fences.startEditingPolygon({ ...fences.allPolygons()[0].insidePoint, currentPointType: true });
  expect(mayWindowClose()).toBe(false);
});

test('a terminal command has fixed collars, no validation and no limits, and can be repeated after a failure', async () => {
  const { shell, open } = setUpCommandDialog();
  // The first write fails and the later ones succeed, which matches the two titles that the loop
  // below waits for.
  const write = vi
    .fn()
    .mockReturnValueOnce(throwError(() => 'Busy'))
    .mockReturnValue(of(undefined));
  const { result } = await open({
    remote: false,
    isTerminal: true,
    selectedDeviceIds: [iridium, plain],
    schedules: [permanentSchedule('VHF')],
    onWriteTerminalCommand: write,
  });
  await untilShown('GPS Schedule');
  expect(document.body.textContent).not.toMatch(/Virtual Fence|Drop Off|Please note/);
  // The recipients are only listed: there is no field to add a collar and no button to remove one.
  expect(document.querySelector('rc-command-recipients :is(input, button)')).toBeNull();

  for (const title of ['New Terminal Command', 'Terminal Command Written']) {
    await untilEnabled('Send');
    await click('Send');
    await answer('Confirm');
    await untilShown(title);
  }
  // A terminal gets the commands of both collars in a single call, and the cloud is never asked to
  // validate them.
  expect(write.mock.lastCall).toMatchObject([[{ idDevice: iridium }, { idDevice: plain }]]);
  expect(shell.callsTo('command', 'validateRemoteCommand')).toEqual([]);
  await click('Close');
  // Nothing was created in the cloud, so the dialog closes without a result, unlike after a remote
  // send.
  expect(await result()).toBeUndefined();
});

test('what a terminal holds can be reached, and is not dropped with the changes', async () => {
  const { open } = setUpCommandDialog();
  const [rule] = permanentSchedule('GPS').rules ?? [];
  // A schedule that ended in the past has to stay reachable, or the user could not remove it from
  // the terminal.
  const ended = { scheduleType: 'PROXIMITY' as const, rules: [{ ...rule, endTime: '2025-06-30' }] };
  const stored = { schedules: [permanentSchedule('VHF'), ended], parameterDataList: [delay] };
  await open({ isTerminal: true, remote: false, isEditTerminalCommand: true, selectedDeviceIds: [iridium], ...stored });
  await untilShown('Proximity Schedule');
  // What is shown is what the terminal already holds, so there is nothing to write until a rule is
  // removed.
  expect(isEnabled('Send')).toBe(false);
  await click('Proximity Schedule');
  await click('Remove Rule');
  await untilEnabled('Send');

  await click('Discard changes');
  expect(isEnabled('Send')).toBe(false);
  // Discarding goes back to the stored content and not to an empty dialog. The ended schedule is
  // listed again, though the pending command leaves it out.
  expect(TestBed.inject(ScheduleServices).PROXIMITY.ruleList()).toEqual(ended.rules);
  expect(pending()).toMatchObject([{ schedules: [{ scheduleType: 'VHF' }], parameterDataList: [delay] }]);
});

test('each given schedule is shown for confirmation, or named as left out', async () => {
  const { open } = setUpCommandDialog();
  const { rules } = permanentSchedule('GPS');
  // One of these types can be confirmed here and the other cannot be edited, so together they
  // cover both outcomes for a schedule handed to the dialog.
  const schedules = (['EXTERNAL_SENSOR_RECEIVER', 'HIGH_ACTIVITY_GPS'] as const).map((scheduleType) => ({
    scheduleType,
    rules,
  }));
  await open({ selectedDeviceIds: [iridium], schedules });
  await untilShown('The High Activity GPS Schedule cannot be edited here');
  await untilEnabled('Send');
  await click('Send');
  expect(texts('rc-schedule-view h3')).toEqual(['EXTERNAL_SENSOR_RECEIVER Schedule']);
});

// Where the collar lacks the trigger, the copied rule stays but loses it, and Send is disabled
// until the rule is completed.
test.each([
  { collar: 'has', id: iridium, tab: 'Camera Schedule 1', trigger: 'HIGH_ACTIVITY' },
  { collar: 'lacks', id: plain, tab: 'Camera Schedule', trigger: undefined },
])('a copied camera rule with a trigger that the collar $collar keeps $trigger', async ({ id, tab, trigger }) => {
  const { open } = setUpCommandDialog();
  const cameraScheduleRules = [cameraRuleWith({ cameraScheduleRuleMainTrigger: 'HIGH_ACTIVITY' })];
  const schedules = [{ scheduleType: 'CAMERA' as const, cameraScheduleRules }];
  await open({ selectedDeviceIds: [id], isTerminal: true, remote: false, schedules });
  await untilShown('Beacon Schedule');
  await click(tab);
  expect(TestBed.inject(ScheduleServices).CAMERA.ruleList()[0].cameraScheduleRuleMainTrigger).toBe(trigger);
  expect(isEnabled('Send')).toBe(!!trigger);
});

test.each(['21', '999'])('a terminal command with the out-of-range value %s cannot be written', async (data) => {
  const { open } = setUpCommandDialog();
  await open({ selectedDeviceIds: [iridium], isTerminal: true, remote: false, ...content });
  await untilEnabled('Send');
  // Send was enabled just before, so it is this value that disables it. Terminal commands get no
  // verdict from the cloud, which leaves the range check to the dialog.
  TestBed.inject(ParameterDataService).record({ ...delay, data });
  await untilShown('value out of range');
  expect(isEnabled('Send')).toBe(false);
});
