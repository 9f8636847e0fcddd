/*
 * Renders the local page against simulated connections and checks what becomes of the selection
 * and of unsaved edits when devices leave, return, reload or answer a write. A test hands devices
 * and handlers to `connectDevices`, renders the page, enters edits through the injected services
 * and then changes the device list with `relist` or `disconnect`. Those services outlive
 * `page.destroy()` within a test, so a page can be left and rendered again over the same edits.
 * Where the order of events matters, a promise or `heldCalls` keeps an answer back until the test
 * gives it.
 */
import { TestBed } from '@angular/core/testing';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { EndingService } from '#web/core/services/ending.service';
import { UtilService } from '#web/core/services/util.service';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { refuse } from '#web/items/testing/item-test-bed';
import { supportMaps } from '#web/map/testing/test-map';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { factory, parameter, user } from '#web/parameters/testing/parameter-records';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { ruleWith } from '#web/remote-commands/testing/schedule-fixtures';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import {
  click,
  control,
  eventually,
  find,
  mayWindowClose,
  render,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { ConfigurationEditsService } from '../../sidebar/configuration/configuration-edits.service';
import { ConfigurationWriterService } from '../../sidebar/configuration/configuration-writer.service';
import { connectDevices, connectedCollar, success } from '../../testing/connected-devices';
import { heldCalls } from '../../testing/held-calls';
import { DeviceConnectionService } from '../device-connection.service';
import { LocalPageComponent } from './local-page.component';

/**
 * In milliseconds: 60 × 60 × 1000. The last test uses it as the longest absence after which edits
 * are still given back.
 */
const hour = 3_600_000;
const ofType = (name: string): Partial<DeviceConnection> => ({ deviceType: { id: name, identifier: 1, name } });
const selectedId = () => TestBed.inject(TableSelectionService).singleSelectionSignal();
/**
 * Rows are found by their position and not by device id, so the index depends on how the table is
 * sorted at that moment.
 */
const clickRow = (index: number) => click(find(`tr[data-row-idx="${index}"] td`));

const corners = [
  { latitude: 50, longitude: 21 },
  { latitude: 50, longitude: 21.1 },
  { latitude: 50.1, longitude: 21.1 },
];
/**
 * The point lies inside the triangle of the corners: it is 0.03 above the lower edge and 0.07 to
 * the right of the left corner, which puts it below the slanted side.
 */
const fence = { insidePoint: { latitude: 50.03, longitude: 21.07 }, fencePoints: corners };

/**
 * Holds one thing of each kind that `editEverything` changes: a parameter, a GPS schedule with a
 * rule at index 0, and a fence.
 */
const configured = connectedCollar(11, {
  deviceType: { id: 'alder', identifier: 1, name: 'Orbeth Alder', availableParameters: [{ parameterId: 'power' }] },
  writeableSchedules: ['GPS', 'VIRTUAL_FENCE'],
  device: {
    id: 11,
    parameterDataList: [factory('power', '1')],
    schedules: [{ scheduleType: 'GPS', rules: [ruleWith()] }],
    virtualFenceConstructionRules: [fence],
  },
});

const proximity: ScheduleDto = { scheduleType: 'PROXIMITY', userDefined: true, rules: [ruleWith()] };
/**
 * Makes a collar that can take proximity schedules and fences. Empty lists stand for a collar that
 * holds neither.
 */
const holding = (id: number, schedules: ScheduleDto[], virtualFenceConstructionRules: (typeof fence)[]) =>
  connectedCollar(id, {
    writeableSchedules: ['PROXIMITY', 'VIRTUAL_FENCE'],
    device: { id, schedules, virtualFenceConstructionRules },
  });

/**
 * Makes one edit of each kind: power goes from the factory value '1' to '2', the first GPS rule
 * gets a skip count of 3, and the fence is emptied. `allEdits` has to be changed along with it.
 */
function editEverything(): void {
  const schedules = TestBed.inject(ScheduleServices);
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  schedules.GPS.updateRule(0, { ...ruleWith(), skipCount: 3 });
  schedules.VIRTUAL_FENCE_MAP.onSetEmptyVirtualFence();
}

/**
 * Flattens the edits into one list in a fixed order: parameter values, then the skip count of the
 * first rule of each filled schedule, then a marker for a removed fence. A page without edits
 * gives an empty list, which many tests rely on.
 */
function edits() {
  const schedules = TestBed.inject(ScheduleServices);
  return [
    ...TestBed.inject(ParameterDataService)
      .changedParameterDataList()
      .map(({ data }) => data),
    ...schedules.filledSchedules().map(({ rules }) => rules?.[0].skipCount),
    ...(schedules.VIRTUAL_FENCE_MAP.isEmptyVirtualFence() ? ['no fence'] : []),
  ];
}
/**
 * The order is that of `edits()`, since `toEqual` compares arrays position by position.
 */
const allEdits = ['2', 3, 'no fence'];

beforeAll(supportMaps);
beforeEach(() => {
  // Tests store tab indexes, and one that was left behind would decide which tab the next test
  // opens.
  localStorage.clear();
  sessionStorage.clear();
  // Puts back the spies of the previous test, among them the one that freezes `Date.now`.
  vi.restoreAllMocks();
});

// The first two rows expect an empty access cell. `dialogs` is left out where no firmware update
// is expected and then defaults to 0; the bootloader row expects one.
test.each([
  { fields: { isUnsupported: true }, access: '' },
  { fields: { isLoading: true }, access: '' },
  { fields: { read: false, write: false }, access: 'no access' },
  { fields: { isBootloader: true }, access: 'bootloader', dialogs: 1 },
])('a device with $fields cannot be selected', async ({ fields, access, dialogs = 0 }) => {
  const { relist } = await connectDevices([]);
  await render(LocalPageComponent);
  // The device is listed after the page has rendered, so it arrives at a table that is already
  // open.
  await relist([connectedCollar(11, fields)]);
  await clickRow(0);
  expect(selectedId()).toBeUndefined();
  // Index 8 is the ninth cell of the row, the one with the access text.
  expect(texts('tr[data-row-idx="0"] td')[8]).toBe(access);
  expect(texts('desktop-firmware-update')).toHaveLength(dialogs);
});

test('preselected Bluetooth devices load one after another, a radio device at once', async () => {
  const types = ['BLUETOOTH', 'BLUETOOTH', 'UHF'] as const;
  // Gives 11 and 12 Bluetooth and 13 UHF, all of them still to be loaded.
  const heard = types.map((type, index) => connectedCollar(11 + index, { type, isNotLoaded: true }));
  const firstLoad = Promise.withResolvers<typeof success>();
  const { shell, relist } = await connectDevices(heard, {
    connection: { loadDevice: ({ deviceId }) => (deviceId === 11 ? firstLoad.promise : new Promise(() => {})) },
  });
  const loadedIds = () => shell.callsTo('connection', 'loadDevice').map(([{ deviceId }]) => deviceId);
  // Device 99 is ticked in the session but not connected, and the expected calls show that no load
  // is requested for it.
  TestBed.inject(UtilService).setSessionDeviceIds([11, 12, 13, 99].map((id) => ({ id, checked: true })));
  await render(LocalPageComponent);
  // 12 is missing because it shares Bluetooth with 11 and has to wait, while 13 does not.
  await eventually(() => expect(loadedIds()).toEqual([11, 13]));

  // The list shows 11 as loaded before its call is answered, so the queue moves on from a
  // consistent state.
  await relist([connectedCollar(11, { type: 'BLUETOOTH' }), ...heard.slice(1)]);
  firstLoad.resolve(success);
  await eventually(() => expect(loadedIds()).toEqual([11, 13, 12]));
});

test('the sidebar for several devices shows the stored tab once a device is loaded that brings it', async () => {
  const heard = [11, 12].map((id) => connectedCollar(id, { type: 'UHF', isNotLoaded: true }));
  // The load is left pending for good; what counts as loaded is decided here by the lists passed
  // to `relist`.
  const { relist } = await connectDevices(heard, { connection: { loadDevice: () => new Promise(() => {}) } });
  // Index 1 means different tabs over time: Data while just Telemetry and Data exist, and
  // Configuration once that tab is inserted in second place.
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(heard.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  expect(texts('[role=tab]').join(' ')).toBe('Telemetry Data');
  const loaded = [11, 12].map((id) => connectedCollar(id, { type: 'UHF' }));
  // One loaded collar is enough to bring the Configuration tab, but its content is a notice until
  // the second one has loaded too.
  await relist([loaded[0], heard[1]]);
  expect(texts('[role=tab][aria-selected=true]')).toEqual(['Configuration']);
  expect(texts('quillmark-alert').join()).toContain('Please wait until all selected devices have finished loading');
  await relist(loaded);
  expect(document.querySelector('desktop-multi-update-configuration')).not.toBeNull();
});

// In the first row index 1 lies within the four tabs and still falls back, with `write` being
// false. In the other two rows the stored 2 and 3 lie beyond the last of two tabs.
test.each([
  { fields: { ...ofType('Orbeth Alder'), write: false }, stored: 1, tabs: 'Telemetry Configuration Data Live' },
  { fields: { deviceItem: 'dropOff' as const }, stored: 2, tabs: 'Telemetry Configuration' },
  { fields: ofType('Release Transmitter'), stored: 3, tabs: 'Telemetry Drop Off' },
])('with the tabs $tabs a stored index $stored falls back to the first', async ({ fields, stored, tabs }) => {
  await connectDevices([connectedCollar(11, fields)]);
  await render(LocalPageComponent);
  // Stored after rendering but before the click, so the sidebar has to read the value when it
  // opens.
  localStorage.setItem('desktop-activeTabIndex', String(stored));
  await clickRow(0);
  expect(texts('[role=tab]').join(' ')).toBe(tabs);
  // The fallback is also written back, so the unusable index does not return with the next device.
  expect(localStorage.getItem('desktop-activeTabIndex')).toBe('0');
});

test('edits outlast a lost link and new stored values, and hold back another row, but not a reload', async () => {
  const other = connectedCollar(12);
  const { shell, relist } = await connectDevices([configured, other], {
    connection: { reloadDevice: () => success },
  });
  await render(LocalPageComponent);
  await clickRow(0);
  editEverything();

  // The spread makes a new object for the same collar, with the link marked as lost. The edits
  // must not be reset just because the row was replaced.
  await relist([{ ...configured, isBluetoothLost: true, time: 'later' }, other]);
  await clickRow(1);
  // Cancelling must leave both halves as they were: row 11 selected and its edits in place.
  await click('Cancel');
  expect([selectedId(), edits()]).toEqual([11, allEdits]);

  const deviceTime = '2026-07-01T12:00:00Z';
  // The collar now reports no stored parameters at all, and the edited value '2' still has to
  // stand.
  await relist([{ ...configured, deviceTime, device: { ...configured.device, id: 11, parameterDataList: [] } }, other]);
  expect(edits()).toEqual(allEdits);

  // A reload is asked for by the user, so it does drop the edits, and one call to the device
  // confirms that it really ran.
  await click(find('[aria-label="Reload device"]'));
  expect([shell.callsTo('connection', 'reloadDevice').length, edits()]).toEqual([1, []]);
});

test('a half-entered pattern outlasts new values of its collar, and is asked about before the next one opens', async () => {
  const deviceType = {
    id: 'alder',
    identifier: 9,
    name: 'Alder',
    availableParameters: [{ parameterId: 'pattern', userAccess: 'WRITE_LOCAL' as const }],
  };
  const withPattern = (id: number, ...parameterDataList: ParameterDataEntry[]) =>
    connectedCollar(id, { deviceType, device: { id, parameterDataList } });
  // The last two numbers of the pattern are what the two number inputs show, which is why 30 and
  // 600 are expected at the end.
  const other = withPattern(12, user('pattern', '1,30,600'));
  const { relist } = await connectDevices([withPattern(11), other]);
  // The form takes its controls from this catalogue, so it is filled before the sidebar opens.
  TestBed.inject(DeviceDataService).parameterCategories.set([{ id: 'main', name: 'Main' }]);
  TestBed.inject(DeviceDataService).parameters.set([parameter('pattern', { value: 'VHF_PATTERN' })]);
  await render(LocalPageComponent);
  const lengths = () =>
    Array.from(document.querySelectorAll<HTMLInputElement>('input[type=number]'), ({ value }) => value);

  await clickRow(0);
  await click('Configuration');
  // Fills the first of two inputs. The second stays empty, so the entry is incomplete, yet it has
  // to be protected like a finished edit.
  await type('input[type=number]', '25');
  await relist([withPattern(11, factory('power', '1')), other]);
  expect(lengths()).toEqual(['25', '']);
  await clickRow(1);
  // The inputs still belong to collar 11, because the click has opened a question and not the
  // other row.
  expect(lengths()).toEqual(['25', '']);
  await click('Confirm');
  // Clicked once more, since the values of collar 12 are expected after the confirmation and a
  // second click.
  await clickRow(1);
  expect(lengths()).toEqual(['30', '600']);
});

test('a new rule stays open, and what is being entered into it stays, when its collar is read anew', async () => {
  const { relist } = await connectDevices([holding(11, [], [])]);
  await render(LocalPageComponent);
  await clickRow(0);
  // Walks down to the time picker of a newly added rule, in this order, because each click reveals
  // the next control.
  for (const name of ['Configuration', 'Proximity Schedule', 'Add Proximity Schedule', '24:00']) await click(name);
  const hours = find<HTMLInputElement>('.cdk-overlay-container input');
  // Sets the value and sends only an `input` event, without `change` or `blur`, to leave the field
  // in the middle of an entry.
  hours.value = '7';
  hours.dispatchEvent(new Event('input', { bubbles: true }));
  // The collar comes back with a schedule of another type, so its stored values really differ from
  // those the rule was opened on.
  await relist([holding(11, [{ ...proximity, scheduleType: 'VHF' }], [])]);
  await settle();
  // `isConnected` proves that this very element survived. A form drawn anew with a 7 in it would
  // lose the focus and fail here.
  expect([hours.isConnected, hours.value]).toEqual([true, '7']);
});

test('the telemetry shows what the collar holds, beside edits that are not written', async () => {
  await connectDevices([{ ...configured, device: { id: 11, schedules: [proximity] } }]);
  await render(LocalPageComponent);
  await clickRow(0);
  const { PROXIMITY } = TestBed.inject(ScheduleServices);
  // An edit that removes the schedule. The telemetry has to go on showing the one rule that the
  // collar holds, without a removal warning.
  PROXIMITY.setEmptySchedule();
  await click('Schedules');
  expect(texts('rc-rule-card')).toHaveLength(1);
  expect(document.querySelector('rc-schedule-removal-warning')).toBeNull();
  // Makes sure the card above was not shown merely because the edit had been lost.
  expect(PROXIMITY.isEdited()).toBe(true);
});

test('a collar that is also read by radio keeps its edits when one link goes, and gets them back after both went at once', async () => {
  // Same device id, other link type: two connections of one collar.
  const byRadio: DeviceConnection = { ...configured, type: 'UHF' };
  const { shell, relist } = await connectDevices([configured, byRadio]);
  await render(LocalPageComponent);
  await clickRow(0);
  editEverything();
  // The radio link goes while the other one stays in the list, so the collar counts as present and
  // its edits stay open.
  shell.emit('connection', 'onDeviceDisconnect', byRadio);
  await relist([configured]);
  expect([selectedId(), edits()]).toEqual([11, allEdits]);

  await relist([configured, byRadio]);
  // Both links are reported gone before the list changes, so at the first event the list still
  // names the other link.
  shell.emit('connection', 'onDeviceDisconnect', configured);
  shell.emit('connection', 'onDeviceDisconnect', byRadio);
  await relist([]);
  // The edits are set aside and not left open, since no collar is selected to show them. They come
  // back once its row is clicked again.
  expect(edits()).toEqual([]);
  await relist([configured]);
  await clickRow(0);
  expect([selectedId(), edits()]).toEqual([11, allEdits]);
});

test('a fence whose corners are being moved is asked about when its sidebar closes', async () => {
  await connectDevices([configured]);
  await render(LocalPageComponent);
  await clickRow(0);
  const fences = TestBed.inject(ScheduleServices).VIRTUAL_FENCE_MAP;
  // Begins editing without moving a corner. Edit mode by itself has to bring up the question on
  // closing.
  fences.startEditingPolygon({ ...fences.allPolygons()[0].insidePoint, currentPointType: true });
  await click('Close');
  await click('Cancel');
  expect([selectedId(), fences.isEditMode()]).toEqual([11, true]);
});

test('what is typed while a write runs stays and is asked about, and what was written is no edit any more', async () => {
  const parameters = heldCalls<typeof success>();
  // The parameter write stays open until the test answers it, while the schedule and the fence are
  // accepted at once.
  const { relist } = await connectDevices([configured], {
    connection: {
      writeParameter: parameters.handler,
      writeSchedule: () => success,
      resetVirtualFence: () => success,
    },
  });
  const { componentInstance: page } = await render(LocalPageComponent);
  await clickRow(0);
  editEverything();
  const schedules = TestBed.inject(ScheduleServices);
  const writer = TestBed.inject(ConfigurationWriterService);
  expect(page.hasUnsavedConfiguration()).toBe(true);
  // Not awaited here, because the following steps have to happen while the write runs. The promise
  // is awaited further down.
  const write = writer.write([configured], writer.edits());
  // Edits on their way to the collar no longer count as unsaved, but the window must stay open
  // until the write has ended.
  expect([page.hasUnsavedConfiguration(), mayWindowClose()]).toEqual([false, false]);

  const store = TestBed.inject(ParameterDataService);
  // Compared with the value being written: '1' differs from the '2' under way and counts as
  // unsaved, and going back to '2' clears it again.
  store.record(user('power', '1'));
  expect(page.hasUnsavedConfiguration()).toBe(true);
  store.record(user('power', '2'));
  expect(page.hasUnsavedConfiguration()).toBe(false);
  // The write carries a skip count of 3, so this 5 is newer than what the collar will take.
  schedules.GPS.updateRule(0, { ...ruleWith(), skipCount: 5 });
  expect(page.hasUnsavedConfiguration()).toBe(true);
  const parameterDataList = [factory('power', '1'), user('power', '2')];
  // The collar reports the new power before the call is answered, so the end of the write meets
  // stored values that already match.
  await relist([{ ...configured, device: { ...configured.device, id: 11, parameterDataList } }]);
  await parameters.answer(success);
  await write;
  await settle();
  // Power and fence have been taken, and the 5 remains as the one thing still to be written.
  expect(edits()).toEqual([5]);
});

test.each([
  { outcome: 'took', answer: () => success, isAsked: false },
  { outcome: 'refused', answer: () => Promise.reject(new Error('busy')), isAsked: true },
])('after another tab, the end is asked about when the collars $outcome the edits: $isAsked', async (run) => {
  const collars = [configured, { ...configured, deviceId: 12 }];
  // Keeps back both outcomes until the Configuration tab has been left, so that the answer finds
  // its form closed.
  const held = Promise.withResolvers<void>();
  const { shell } = await connectDevices(collars, {
    connection: { writeParameter: () => held.promise.then(run.answer) },
  });
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  TestBed.inject(ConfigurationEditsService).submit(collars, {});
  await eventually(() => control('Confirm'));
  await click('Confirm');
  // Waits until the write is under way. Leaving the tab earlier would test the submission and not
  // the answer.
  await eventually(() => expect(shell.callsTo('connection', 'writeParameter')).toHaveLength(1));

  await click('Telemetry');
  held.resolve();
  // The ids stay busy while writes are open, so an empty list means that both collars have
  // answered.
  await eventually(() => expect(TestBed.inject(DeviceConnectionService).busyDeviceIds()).toEqual([]));
  await settle();
  expect(mayWindowClose()).toBe(!run.isAsked);
});

/** Enters another beacon power, and confirms it. */
async function submitPower(connections: DeviceConnection[]): Promise<void> {
  // The edit goes to the shared store, so the page must already show the collars that are passed
  // in.
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  TestBed.inject(ConfigurationEditsService).submit(connections, {});
  await eventually(() => control('Confirm'));
  // Returns once the dialog is confirmed, with the write possibly still open, so that each test
  // can answer or fail it when it wants.
  await click('Confirm');
}

test('a fence that was deleted while it was being written is removed only after the confirmation has said so', async () => {
  const write = heldCalls<typeof success>();
  const { relist } = await connectDevices([holding(11, [], [])], { connection: { writeVirtualFence: write.handler } });
  await render(LocalPageComponent);
  await clickRow(0);
  const fences = TestBed.inject(ScheduleServices).VIRTUAL_FENCE_MAP;
  // Draws a fence on a collar that holds none, which makes it an edit to be written.
  fences.updateAndShowPolygons(fences.dataAsPolygonStructure([{ virtualFenceConstructionRules: [fence] }]));
  TestBed.inject(ConfigurationEditsService).submit([holding(11, [], [])], {});
  await eventually(() => control('Confirm'));
  await click('Confirm');
  // Deleted between the start of the write and its answer: the collar will hold a fence that the
  // form no longer has.
  fences.deletePolygon(fences.allPolygons()[0].insidePoint);
  await relist([holding(11, [], [fence])]);
  await write.answer(success);

  // Submitting again now means a removal, and the dialog has to say so before anything is cleared.
  TestBed.inject(ConfigurationEditsService).submit([holding(11, [], [fence])], {});
  await eventually(() => expect(texts('mat-dialog-container').join()).toContain('construction rules are cleared'));
});

test('an edit that one of two collars has refused is asked about until that one takes it alone', async () => {
  const write = heldCalls<typeof success>();
  const collars = [configured, { ...configured, deviceId: 12 }];
  await connectDevices(collars, { connection: { writeParameter: write.handler } });
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  const page = await render(LocalPageComponent);
  await submitPower(collars);
  // The page is gone before either answer arrives, so the outcome has to be recorded without it.
  page.destroy();
  await write.answer(success);
  // The calls are answered in turn: the first collar has taken the value and the second refuses
  // it.
  await write.fail('busy');
  expect(mayWindowClose()).toBe(false);
  // Submits to the refusing collar alone. Its success settles the edit for the pair, although the
  // two were first written together.
  await submitPower([collars[1]]);
  await write.answer(success);
  expect(mayWindowClose()).toBe(true);
});

// Three ways of leaving collar 11 while its write is open, each expected to end the same.
test.each([{ place: 'another collar' }, { place: 'another page' }, { place: 'the closed sidebar' }])(
  'edits whose write fails beneath $place wait for their collar, and nobody else is asked about them',
  async ({ place }) => {
    const write = heldCalls<typeof success>();
    const collars = [configured, connectedCollar(12)];
    await connectDevices(collars, { connection: { writeParameter: write.handler } });
    let page = await render(LocalPageComponent);
    await clickRow(0);
    await submitPower([configured]);

    if (place === 'another page') page.destroy();
    else if (place === 'another collar') await clickRow(1);
    else await click('Close');
    await write.fail('lost connection');
    // Nothing is shown as edited, because 11 is not open, but the failed edit still keeps the
    // window from closing.
    expect([edits(), mayWindowClose()]).toEqual([[], false]);
    if (place === 'another page') page = await render(LocalPageComponent);
    // The collar or page now in front has no edits of its own and must not answer for those of 11.
    expect(page.componentInstance.hasUnsavedConfiguration()).toBe(false);
    await clickRow(0);
    // Opening the row of 11 again brings the failed value back.
    expect([selectedId(), edits()]).toEqual([11, ['2']]);
  },
);

test('of a write that is refused in part after its sidebar was closed, only that part waits', async () => {
  const write = heldCalls<typeof success>();
  // The two parts of one submission end differently: the parameter is accepted when the test
  // answers, and the schedule is refused.
  await connectDevices([configured], {
    connection: { writeParameter: write.handler, writeSchedule: () => refuse('busy') },
  });
  await render(LocalPageComponent);
  await clickRow(0);
  TestBed.inject(ScheduleServices).GPS.updateRule(0, { ...ruleWith(), skipCount: 3 });
  await submitPower([configured]);
  await click('Close');
  await write.answer(success);
  // Waiting for the last write to end ensures that the result of both parts is known before the
  // row is opened.
  await eventually(() => expect(TestBed.inject(DeviceConnectionService).writingDeviceIds()).toEqual([]));
  await clickRow(0);
  // The accepted power '2' is gone and the refused skip count of 3 has waited.
  expect(edits()).toEqual([3]);
});

test('what waits for one collar and what it has refused together with another come back each where it was entered', async () => {
  const collars = [configured, { ...configured, deviceId: 12 }];
  const answers = Promise.withResolvers<void>();
  const { disconnect, relist } = await connectDevices(collars, {
    connection: {
      // Both collars answer at the same moment, 11 with a refusal and 12 with success.
      writeSchedule: ({ deviceId }) => answers.promise.then(() => (deviceId === 11 ? refuse('busy') : success)),
    },
  });
  const { GPS } = TestBed.inject(ScheduleServices);
  let page = await render(LocalPageComponent);
  await clickRow(0);
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  // Losing the link sets the power edit aside for collar 11 alone.
  await disconnect(configured);
  await relist(collars);
  page.destroy();

  // From here on both collars are ticked, so the next edit belongs to the pair and not to 11.
  TestBed.inject(UtilService).setSessionDeviceIds([11, 12].map((id) => ({ id, checked: true })));
  page = await render(LocalPageComponent);
  GPS.updateRule(0, { ...ruleWith(), skipCount: 3 });
  TestBed.inject(ConfigurationEditsService).submit(collars, {});
  await eventually(() => control('Confirm'));
  await click('Confirm');
  page.destroy();
  answers.resolve();
  await eventually(() => expect(TestBed.inject(DeviceConnectionService).writingDeviceIds()).toEqual([]));

  page = await render(LocalPageComponent);
  // The pair gets back its own schedule edit, without the power edit that waits for 11.
  expect(edits()).toEqual([3]);
  // Giving up the edits of the pair must not touch what waits for the single collar, as the next
  // click shows.
  page.componentInstance.discardConfiguration();
  await clickRow(0);
  expect([selectedId(), edits()]).toEqual([11, ['2']]);
});

test('a reset that waits for two collars is all that they are to get, also while one is being given something else', async () => {
  const availableParameters = ['power', 'reach'].map((parameterId) => ({ parameterId }));
  const deviceType = { ...ofType('Orbeth Alder').deviceType!, availableParameters };
  // Both collars hold a user value for power, so resetting it is a real change for each of them.
  const holdingReach = (id: number, reach: string): DeviceConnection => {
    const parameterDataList = [factory('power', '1'), user('power', '7'), user('reach', reach)];
    return { ...configured, deviceType, deviceId: id, device: { id, parameterDataList } };
  };
  const collars = [holdingReach(11, '1'), holdingReach(12, '1')];
  const write = heldCalls<typeof success>();
  const { relist } = await connectDevices(collars, { connection: { writeParameter: write.handler } });
  const store = TestBed.inject(ParameterDataService);
  // Opens the page with just these collars ticked. Called with one id it shows a single collar,
  // with two a group.
  const open = (...ids: number[]) => {
    TestBed.inject(UtilService).setSessionDeviceIds(ids.map((id) => ({ id, checked: true })));
    return render(LocalPageComponent);
  };
  // An entry without `data` is how the reset is recorded, unlike a user value, which carries one.
  const reset: ParameterDataEntry = { parameterId: 'power', isUserData: true };
  let page = await open(11, 12);
  store.record(reset);
  page.destroy();

  page = await open(11);
  // Clears whatever the page of the single collar has opened with, so that `reach` is all that is
  // submitted to it.
  page.componentInstance.discardConfiguration();
  store.record(user('reach', '5'));
  TestBed.inject(ConfigurationEditsService).submit([collars[0]], {});
  await eventually(() => control('Confirm'));
  await click('Confirm');
  page.destroy();

  // The pair is opened while the write to 11 is still running.
  await open(11, 12);
  // Collar 11 now has a reach of 5 and collar 12 still 1. That difference must not turn into an
  // edit of the pair.
  await relist([holdingReach(11, '5'), collars[1]]);
  await write.answer(success);
  await eventually(() => expect(TestBed.inject(DeviceConnectionService).writingDeviceIds()).toEqual([]));
  await settle();
  // Just the reset remains: the finished write has neither added `reach` to it nor used it up.
  expect(store.changedParameterDataList()).toEqual([reset]);
});

test('edits that are being written can be left again after a return, and come back when the write fails', async () => {
  const write = heldCalls<typeof success>();
  await connectDevices([configured], { connection: { writeParameter: write.handler } });
  let page = await render(LocalPageComponent);
  await clickRow(0);
  await submitPower([configured]);

  page.destroy();
  // Asks to end the program while the write is open, which brings up a dialog even though the page
  // is gone. Cancelling returns to the running state.
  TestBed.inject(EndingService).end('Exit', () => undefined);
  await settle();
  expect(texts('mat-dialog-container p').join()).toMatch(/^A device is still being changed/);
  await click('Cancel');
  page = await render(LocalPageComponent);
  await clickRow(0);
  // The returning page shows the value again but does not count it as unsaved, since it is still
  // being written.
  expect([page.componentInstance.hasUnsavedConfiguration(), edits()]).toEqual([false, ['2']]);
  // Left a second time before the failure arrives, so the edits have to be kept by something other
  // than the page.
  page.destroy();
  await write.fail('lost connection');
  await render(LocalPageComponent);
  await clickRow(0);
  expect(edits()).toEqual(['2']);
});

test('edits that were given up with the page are not asked about when it opens again', async () => {
  await connectDevices([configured]);
  const page = await render(LocalPageComponent);
  await clickRow(0);
  editEverything();
  // Discarding comes before the page is destroyed, as when a user agrees to leave. Destroying
  // alone would keep the edits, as other tests show.
  page.componentInstance.discardConfiguration();
  page.destroy();
  const { componentInstance } = await render(LocalPageComponent);
  expect([componentInstance.hasUnsavedConfiguration(), mayWindowClose()]).toEqual([false, true]);
  await clickRow(0);
  expect([selectedId(), edits()]).toEqual([11, []]);
});

test('the edits of several collars outlast another tab and the absence of them all', async () => {
  const collars = [configured, { ...configured, deviceId: 12 }];
  const { disconnect, relist } = await connectDevices(collars);
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  editEverything();
  // Leaving the tab takes the form away, so from here on the edits have to last without it.
  await click('Telemetry');
  await disconnect(collars[0]);
  await click('Configuration');
  // The first collar is back but still loading when the second one leaves, so for a moment no
  // collar of the group can be read.
  await relist([{ ...configured, isLoading: true }, collars[1]]);
  await disconnect(collars[1]);
  expect([edits(), mayWindowClose()]).toEqual([allEdits, false]);
  await relist(collars);
  // The ticks are restored together with the edits, since edits of a group need the same group to
  // be open.
  expect([edits(), TestBed.inject(TableSelectionService).selectionSignal()]).toEqual([allEdits, [11, 12]]);
});

// In the second row each removal is held up by another collar: 12 still has its proximity
// schedule, and 11 still has its fence. One collar that has not followed is enough to keep an
// edit.
test.each([
  { held: 'removals that all took are no edits any more', schedules: [[], []], fences: [[], []], edited: [] },
  {
    held: 'removals that one has not taken stay edits',
    schedules: [[], [proximity]],
    fences: [[fence], []],
    edited: ['PROXIMITY', 'no fence'],
  },
])('after another tab of several collars, $held', async ({ schedules, fences, edited }) => {
  const collars = [11, 12].map((id) => holding(id, [proximity], [fence]));
  const { relist } = await connectDevices(collars);
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  const { PROXIMITY, VIRTUAL_FENCE_MAP, editedServices } = TestBed.inject(ScheduleServices);
  // Both edits are removals, which leave no value behind that could be compared. Whether they were
  // taken can be seen only from what the collars hold.
  PROXIMITY.setEmptySchedule();
  VIRTUAL_FENCE_MAP.onSetEmptyVirtualFence();

  await click('Telemetry');
  // The new contents arrive while another tab is open, so the comparison has to be made or
  // repeated when the form returns.
  await relist(collars.map(({ deviceId }, index) => holding(deviceId, schedules[index], fences[index])));
  await click('Configuration');
  expect([
    ...editedServices().map(({ scheduleType }) => scheduleType),
    ...(VIRTUAL_FENCE_MAP.isVirtualFenceChanged() ? ['no fence'] : []),
  ]).toEqual(edited);
});

test('the edits of several collars that are written while one is away stay until that one is back and takes them', async () => {
  const collars = [11, 12].map((id) => ({
    ...holding(id, [], []),
    deviceType: { ...ofType('Orbeth Alder').deviceType!, availableParameters: [{ parameterId: 'power' }] },
  }));
  // Read at each write, so changing it later makes the same handler accept collar 12.
  let awayId: number | undefined = 12;
  const write = ({ deviceId }: DeviceReference) => (deviceId === awayId ? refuse('not found') : success);
  const { disconnect, relist } = await connectDevices(collars, {
    connection: { writeParameter: write, writeVirtualFence: write },
  });
  TestBed.inject(DeviceDataService).parameterCategories.set([{ id: 'main', name: 'Main' }]);
  TestBed.inject(DeviceDataService).parameters.set([parameter('power')]);
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  // `meanwhile` runs between the opening of the dialog and its confirmation, the moment at which a
  // collar can drop out unnoticed.
  const submit = async (meanwhile?: () => Promise<void>) => {
    await click('Submit');
    await eventually(() => control('Confirm'));
    await meanwhile?.();
    await click('Confirm');
    await settle();
  };
  const { VIRTUAL_FENCE_MAP: fences } = TestBed.inject(ScheduleServices);
  const held = () => [edits(), fences.isVirtualFenceChanged(), mayWindowClose()];
  // What each collar reports after it has taken both edits.
  const taken = collars.map((collar) => ({
    ...collar,
    device: { id: collar.deviceId, parameterDataList: [user('power', '2')], virtualFenceConstructionRules: [fence] },
  }));
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  fences.updateAndShowPolygons(fences.dataAsPolygonStructure([{ virtualFenceConstructionRules: [fence] }]));
  await settle();
  // Collar 12 leaves while the dialog is open, so the confirmed write still includes it and is
  // refused there.
  await submit(() => disconnect(collars[1]));
  await relist([taken[0]]);
  // Going to another tab and back builds the form anew, which must not lose the edits that are
  // left.
  for (const tab of ['Data', 'Configuration']) await click(tab);
  // Collar 11 has taken everything, yet both edits stay because 12 has not.
  expect(held()).toEqual([['2'], true, false]);
  awayId = undefined;
  await relist([taken[0], collars[1]]);
  await submit();
  await relist(taken);
  // With both collars holding the values there is no edit left, and the window may close.
  expect(held()).toEqual([[], false, true]);
});

// With 2 the group shrinks to 11 and 12. With 1 just collar 11 is left, so the edits of a group
// have to carry over to a single collar.
test.each([2, 1])(
  'the edits of several collars stay with the %i that are left when another cannot be read again',
  async (count) => {
    const collars = [11, 12].slice(0, count).map((id) => ({ ...configured, deviceId: id }));
    const load = Promise.withResolvers<typeof success>();
    const other = { ...configured, deviceId: 13 };
    const { disconnect, relist } = await connectDevices([...collars, other], {
      connection: { loadDevice: () => load.promise },
    });
    localStorage.setItem('desktop-multi-activeTabIndex', '1');
    TestBed.inject(UtilService).setSessionDeviceIds([11, 12, 13].map((id) => ({ id, checked: true })));
    await render(LocalPageComponent);
    editEverything();
    await disconnect(other);
    // Collar 13 returns without its contents and has to be loaded again, a load that the test then
    // lets fail.
    await relist([...collars, connectedCollar(13, { type: 'BLUETOOTH', isNotLoaded: true })]);
    load.reject(new Error('out of reach'));
    // The failed load removes the tick of 13. The edits are checked after that, because this
    // change of the group is what could drop them.
    await eventually(() => expect(TestBed.inject(TableSelectionService).isSelected(13)).toBe(false));
    await settle();
    expect([edits(), mayWindowClose()]).toEqual([allEdits, false]);
  },
);

test('when the collar whose row was clicked leaves, no other ticked one opens in its place', async () => {
  const collars = [configured, connectedCollar(12)];
  const { disconnect, relist } = await connectDevices(collars);
  // Both rows are ticked before one is clicked, so 12 would be available to take the place of 11.
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  await clickRow(0);
  editEverything();
  await disconnect(configured);
  // No selection is the right result here: opening 12 would put another collar in front of the
  // user unasked.
  expect([selectedId(), edits()]).toEqual([undefined, []]);
  await relist(collars);
  await clickRow(0);
  expect([selectedId(), edits()]).toEqual([11, allEdits]);
});

test.each([
  { choice: 'clicked', isRead: true },
  { choice: 'ticked', isRead: false },
])('what is edited stays open once a collar that was $choice before has been read: $isRead', async (run) => {
  // Stays open until the edits exist, so that the end of the load comes as an interruption.
  const load = Promise.withResolvers<typeof success>();
  const unread = connectedCollar(13, { type: 'UHF', isNotLoaded: true });
  const collars = [configured, connectedCollar(12)];
  const { relist } = await connectDevices([...collars, unread], { connection: { loadDevice: () => load.promise } });
  const isTicked = run.choice === 'ticked';
  const tickedIds = isTicked ? [12, 13] : [];
  TestBed.inject(UtilService).setSessionDeviceIds(tickedIds.map((id) => ({ id, checked: true })));
  await render(LocalPageComponent);
  // Clicking the unread collar starts its load, and the next click moves on to 11 before that load
  // has ended.
  if (!isTicked) await clickRow(2);
  // Ticked rows are on top.
  await clickRow(isTicked ? 2 : 0);
  editEverything();
  // A successful load is preceded by a list in which 13 is loaded. In the failing case the list
  // stays as it was.
  if (run.isRead) await relist([...collars, { ...unread, isNotLoaded: false }]);
  if (run.isRead) load.resolve(success);
  else load.reject(new Error('out of reach'));
  // Waits for the load to be over, since before that the selection could still change.
  await eventually(() => expect(TestBed.inject(DeviceConnectionService).reloadingDeviceIds()).toEqual([]));
  await settle();
  expect([selectedId(), edits()]).toEqual([11, allEdits]);
});

test('a collar that leaves a group without edits leaves it for good, also while the edits of another one wait', async () => {
  const collars = [11, 12, 13].map((id) => connectedCollar(id));
  const { disconnect, relist } = await connectDevices([configured, ...collars.slice(1)]);
  await render(LocalPageComponent);
  await clickRow(0);
  editEverything();
  // Sets the edits of 11 aside, so that they wait throughout the rest of the test.
  await disconnect(configured);
  const selection = TestBed.inject(TableSelectionService);
  selection.selectMultiple([12, 13]);
  await settle();
  // The pair has no edits, so nothing calls for bringing it together again when 13 returns.
  await disconnect(collars[2]);
  await relist(collars);
  // Neither 13 nor 11 comes back into the selection, although `collars` lists both again.
  expect(selection.selectionSignal()).toEqual([12]);
});

test('a value that one of several collars holds stays an edit for the other, also while that one or both are away', async () => {
  const deviceType = { ...ofType('Orbeth Alder').deviceType!, availableParameters: [{ parameterId: 'power' }] };
  // Collar 11 holds '1' and collar 12 holds '3'.
  const collars = ['1', '3'].map((power, index) =>
    connectedCollar(11 + index, { deviceType, device: { id: 11 + index, parameterDataList: [user('power', power)] } }),
  );
  const { disconnect, relist } = await connectDevices(collars);
  localStorage.setItem('desktop-multi-activeTabIndex', '1');
  TestBed.inject(UtilService).setSessionDeviceIds(collars.map(({ deviceId }) => ({ id: deviceId, checked: true })));
  await render(LocalPageComponent);
  // The value equals what 11 has, but it would change 12, so it is an edit for the pair.
  TestBed.inject(ParameterDataService).record(user('power', '1'));
  expect(edits()).toEqual(['1']);

  await disconnect(collars[1]);
  // Collar 12 comes back without its contents at first. Until they are read, 11 alone would make
  // the edit look as if it had been taken.
  await relist([collars[0], { deviceId: 12, type: 'USB', isLoading: true }]);
  await relist(collars);
  expect(edits()).toEqual(['1']);

  for (const collar of collars) await disconnect(collar);
  // Only the collar that already holds '1' is back, so the edit must not be settled before 12 has
  // returned as well.
  await relist([collars[0]]);
  await relist(collars);
  expect(edits()).toEqual(['1']);
});

test('edits that a device had taken before it dropped out do not come back', async () => {
  const { relist, disconnect } = await connectDevices([configured]);
  const info = vi.spyOn(TestBed.inject(SnackbarService), 'info');
  await render(LocalPageComponent);
  await clickRow(0);
  const rule = { ...ruleWith(), skipCount: 3 };
  TestBed.inject(ParameterDataService).record(user('power', '2'));
  const { GPS, VIRTUAL_FENCE_MAP: fences } = TestBed.inject(ScheduleServices);
  GPS.updateRule(0, rule);
  // Renames the fence and moves its inside point to latitude 50.04, so the comparison covers more
  // than the corners.
  fences.allPolygons.update(([{ insidePoint, ...held }]) => [
    { ...held, name: 'Meadow', insidePoint: { ...insidePoint, lat: 50.04 } },
  ]);
  // Taken before the link is lost, because the open edits are set aside then and the fence could
  // no longer be read from here.
  const virtualFenceConstructionRules = fences.constructionRules();
  await disconnect(configured);

  const parameterDataList = [factory('power', '1'), user('power', '2')];
  const schedules: ScheduleDto[] = [{ scheduleType: 'GPS', rules: [rule] }];
  // The collar returns holding the very values that were edited, so what was set aside is no
  // change to it any more.
  await relist([{ ...configured, device: { id: 11, parameterDataList, schedules, virtualFenceConstructionRules } }]);
  await clickRow(0);
  // No message may appear either, since nothing was restored.
  expect([selectedId(), edits(), info.mock.calls]).toEqual([11, [], []]);
});

// The limit itself still counts: after 3,600,000 ms the edits return with one notice, and after
// 3,600,001 ms there are neither edits nor a notice.
test.each([
  { absence: hour, restored: allEdits, notices: [['Restored unsaved changes for device 11.']] },
  { absence: hour + 1, restored: [], notices: [] },
])('a device that was away for $absence ms gets back $restored', async ({ absence, restored, notices }) => {
  const { relist, disconnect } = await connectDevices([configured]);
  const info = vi.spyOn(TestBed.inject(SnackbarService), 'info');
  await render(LocalPageComponent);
  await clickRow(0);
  editEverything();

  const departure = Date.now();
  // Freezes the clock, so that the departure is recorded at exactly this time and one millisecond
  // can decide the outcome.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(departure);
  await disconnect(configured);
  await settle();
  expect([selectedId(), edits()]).toEqual([undefined, []]);

  // Moves the frozen clock on before the device returns, without any real waiting.
  clock.mockReturnValue(departure + absence);
  await relist([configured]);
  await clickRow(0);
  expect([edits(), info.mock.calls]).toEqual([restored, notices]);
});
