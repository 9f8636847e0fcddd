/*
 * Exercises changes, downloads and ticks on a handheld terminal, with the services and components
 * running over a fake desktop bridge. `setUp` connects terminal 901, fills the collar cache and
 * returns `requests`, which shortens the recorded terminal calls to strings so that their order
 * can be compared. Where a test needs to look at the state halfway, held calls keep a request open
 * until the test answers or fails it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { CollarDto } from '#common/records/items/device';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { answer, refuse } from '#web/items/testing/item-test-bed';
import {
  click,
  eventually,
  find,
  mayWindowClose,
  press,
  render,
  setInputs,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { DataDownloadService } from '../download/data-download.service';
import { connectDevices, connectedCollar, success } from '../testing/connected-devices';
import { heldCalls } from '../testing/held-calls';
import { TerminalAddBarComponent } from './add-bar/terminal-add-bar.component';
import { TerminalDataComponent } from './data/terminal-data.component';
import { TerminalService } from './terminal.service';

/**
 * NaN stands for an amount that the terminal cannot tell. `downloadableParts` lets it through,
 * unlike a plain 0, but only if the entry has other data.
 */
const mortality: AvailableDataEntry = { type: 'MORTALITY', amount: NaN, unit: 'events' };
/**
 * Holds something of each sort, so `downloadableParts` gives TELEMETRY, POSITION and MORTALITY for
 * it, and leaves out ACTIVITY because its amount is 0.
 */
const stored: TerminalEntry = {
  type: 'collar',
  deviceId: 11,
  parameterDataList: [{ parameterId: 'a', data: '1' }],
  availableData: [{ type: 'POSITION', amount: 12, unit: 'kB' }, { type: 'ACTIVITY', amount: 0 }, mortality],
  writeParameterCommand: [{ parameterId: 'a', data: '2', isUserData: true }],
  schedules: [{ scheduleType: 'GPS' }, { scheduleType: 'VHF' }],
};
const terminal = connectedCollar(901, { deviceItem: 'configurationDevice', terminal: [stored] });

const alder = { deviceTypeCustomerName: 'Orbeth Alder Iridium' };
/**
 * The collars differ in what makes them eligible: 11 is already on the terminal, 104 has only the
 * READER role, and the model name of 105 matches none of the supported ones. Only 101 and 102
 * carry a drop-off.
 */
const collars: CollarDto[] = [
  { id: 11, role: 'OWNER', ...alder },
  { id: 101, role: 'DEVICE_MANAGER', externalDropOffId: 61, ...alder },
  { id: 102, role: 'DATA_MANAGER', internalDropOffId: 62, ...alder },
  { id: 103, role: 'OWNER', deviceTypeCustomerName: 'Orbeth Cedar UHF' },
  { id: 104, role: 'READER', ...alder },
  { id: 105, role: 'OWNER', deviceTypeCustomerName: 'Orbeth Cedar GSM' },
];

async function setUp() {
  const download = heldCalls<AvailableDataEntry>();
  const { shell } = await connectDevices([terminal], {
    item: { getAll: () => collars },
    terminalConnection: {
      // Refusing 102 breaks a run over 101, 102 and 103 in the middle.
      addCollar: (_terminal, id) => (id === 102 ? refuse('invalid input') : []),
      removeCollar: () => success,
      clearRemoteParameterCommand: () => success,
      clearAllSchedules: () => success,
      setSchedule: () => undefined,
      readTelemetry: () => [],
      downloadData: download.handler,
    },
  });
  TestBed.inject(ItemEntityServices).collar.addAllToCache(collars);
  // The second element of a call is the terminal and is skipped. A fourth is shown only if it is a
  // string, so a download names its data type while a schedule object is left out.
  const requests = () =>
    shell.calls
      .filter(([name]) => name.startsWith('terminalConnection.'))
      .map(([name, , id, detail]) =>
        [name.split('.')[1], id, ...(typeof detail === 'string' ? [detail] : [])].join(' '),
      );
  return { shell, download, requests, terminals: TestBed.inject(TerminalService) };
}

// Both clearing requests are expected although the terminal lists nothing for collar 101, because
// `writeCommands` clears without looking. Nobody subscribes to the returned run, so this also
// shows that it goes ahead by itself. The window is blocked right after the call, as `isBusy` is
// set before the first answer.
test('a written command takes the place of all that the terminal may hold, and the window stays until then', async () => {
  const { terminals, requests } = await setUp();
  const schedules = [{ scheduleType: 'GPS' as const }];
  terminals.writeCommands(terminal, [{ deviceClassWithOwnIdPool: 'COLLAR', idDevice: 101, schedules }]);
  expect(mayWindowClose()).toBe(false);
  await eventually(() => expect(terminals.isBusy()).toBe(false));
  expect(mayWindowClose()).toBe(true);
  expect(requests()).toEqual(['clearRemoteParameterCommand 101', 'clearAllSchedules 101', 'setSchedule 101']);
});

// In the first row 11 is already held, "abc" is no number, 104 and 105 are not eligible, 999 is
// unknown and the second 101 is a duplicate, while "103x" still counts as 103. In the second row
// 61 belongs to a collar with the DEVICE_MANAGER role, 62 to one with only DATA_MANAGER, and 63 to
// none.
test.each([
  { kind: 'collar', text: '11 101, 102;abc  103x 104 105 0 -5 101 999', staged: ['101', '102', '103'] },
  { kind: 'dropOff', text: '61 62 63', staged: ['61'] },
])('only new and eligible $kind ids are staged', async ({ kind, text, staged }) => {
  await setUp();
  await render(TerminalAddBarComponent, { kind, deviceConnection: terminal });
  await type('input', text);
  await press('Enter');
  expect(texts('mat-chip-row')).toEqual(staged);
  expect(find<HTMLInputElement>('input').value).toBe('');
});

// Collar 102 is refused, so 103 is never sent. All three chips stay, even that of 101, which went
// through. The device list is still fetched at the end, because `finalize` runs after a failure
// too.
test('a refusal ends the run and leaves the ids staged', async () => {
  const { terminals, requests, shell } = await setUp();
  await render(TerminalAddBarComponent, { kind: 'collar', deviceConnection: terminal });
  await type('input', '101 102 103');
  await press(',');
  await click('Add collar');
  await eventually(() => expect(terminals.isBusy()).toBe(false));
  expect(requests()).toEqual(['addCollar 101', 'addCollar 102']);
  expect(texts('mat-chip-row')).toHaveLength(3);
  expect(shell.calls.at(-1)).toEqual(['connection.getDevices']);
});

// The order matters here: the addition for 901 stays open while the view moves on to 902, and its
// answer comes only after new IDs have been staged there. The half-typed "10" must be gone as
// well.
test('what is entered for one terminal does not pass on to the next, and goes on without it', async () => {
  const { shell } = await setUp();
  const addition = heldCalls<TerminalEntry[]>();
  shell.serve({ terminalConnection: { addCollar: addition.handler } });
  const view = await render(TerminalDataComponent, { deviceConnection: terminal });
  const stage = async (text: string) => {
    await type('input[aria-label="Add collars to terminal"]', text);
    await press('Enter');
  };
  await stage('101');
  await click('Add collar');
  await type('input[aria-label="Add collars to terminal"]', '10');
  await setInputs(view, { deviceConnection: { ...terminal, deviceId: 902 } });
  expect(find<HTMLInputElement>('input[aria-label="Add collars to terminal"]').value).toBe('');
  await stage('101 102');
  // If this late answer still acted on the view, it could take 101 away from what is staged for
  // 902.
  await addition.answer([]);
  expect(texts('mat-chip-row')).toEqual(['101', '102']);
});

// Collar 12 has nothing but mortality of unknown amount, so nothing is asked of it. The second
// call with the same entries must add no requests.
test('each type is queued once, mortality only along with other data, and late progress still counts', async () => {
  const { shell, download, requests, terminals } = await setUp();
  const downloads = TestBed.inject(DataDownloadService);
  const entries: TerminalEntry[] = [{ type: 'collar', deviceId: 12, availableData: [mortality] }, stored];
  downloads.onTerminalDownload(901, entries);
  downloads.onTerminalDownload(901, entries);
  await settle();
  // The expected 137 is the sum of 100 and 37, from the two calls that name collar 11 and
  // POSITION. The 5 from the call that names neither is not in it, nor is the 12 of the answer.
  shell.emit('connectionCall', 'onProgress', terminal, 50, 100, 1, 11, 'POSITION');
  shell.emit('connectionCall', 'onProgress', terminal, 50, 5);
  await download.answer({ type: 'POSITION', amount: 12 });
  // Comes after the POSITION request has been answered, and must still be added.
  shell.emit('connectionCall', 'onProgress', terminal, 100, 37, 0, 11, 'POSITION');
  // The mortality request is still open, which keeps the terminal busy and the window from
  // closing.
  expect([terminals.isTerminalBusy(901), mayWindowClose()]).toEqual([true, false]);
  // Fails the mortality request, the last one open. The terminal becomes free all the same, and
  // the state of that part carries a warning instead of staying under way.
  await download.fail('need to be online');

  expect(requests()).toEqual(['readTelemetry 11', 'downloadData 11 POSITION', 'downloadData 11 MORTALITY']);
  expect(downloads.getDataState(901, 'POSITION', 11)).toMatchObject({ latestRead: expect.any(String), amount: 137 });
  await eventually(() => expect(terminals.isTerminalBusy(901)).toBe(false));
  expect(downloads.getDataState(901, 'MORTALITY', 11)?.warn).toContain('Data download successful.');
});

// Both terminals list the same entry for collar 11, so only the terminal ID in the row key, "901
// 11" against "902 11", tells the two rows apart.
test('a collar that is ticked on one terminal is not ticked on the next', async () => {
  await setUp();
  const view = await render(TerminalDataComponent, { deviceConnection: terminal });
  const isTicked = () => find<HTMLInputElement>('tr[data-row-idx] input').checked;
  await view.whenStable();
  await click(find('tr[data-row-idx] input'));
  expect(isTicked()).toBe(true);
  await setInputs(view, { deviceConnection: { ...terminal, deviceId: 902 } });
  expect(isTicked()).toBe(false);
});

test('removing a collar says what is lost with it', async () => {
  const { requests } = await setUp();
  const view = await render(TerminalDataComponent, { deviceConnection: terminal });
  await view.whenStable();
  // After the label come the amounts in the order of `availableData`: 12 with its unit, 0 without
  // one, and a question mark for NaN.
  expect(texts('tr[data-row-idx] td').slice(4, 8)).toEqual(['Available', '12kB', '0', '?']);
  await click('Remove collar from terminal');
  // The question names both losses because the entry holds data as well as a command.
  expect(texts('quillmark-confirmation-dialog')[0]).toContain('delete this data and its stored terminal command,');
  await answer('Confirm');
  expect(requests()).toEqual(['removeCollar 11']);
});
