/*
 * Drives the download service, partly through its components, against a shell whose calls stay
 * open until the test answers or fails them. That makes the order of reads visible: each test
 * requests downloads, ends the open calls one by one and compares the list of reads so far.
 * Covered are the sharing of the Bluetooth link, the waiting for other work on a device, resuming
 * and cancelling, and devices that come and go.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ActiveDownload, AvailableDataEntry } from '#common/records/devices/device-data';
import type { SuccessResult } from '#common/records/result';
import { click, control, eventually, find, mayWindowClose, render, settle, texts } from '#web/shared/testing/screen';
import { connectDevices, connectedCollar } from '../testing/connected-devices';
import { LocalPageComponent } from '../page/local-page/local-page.component';
import { ConfigurationWriterService } from '../sidebar/configuration/configuration-writer.service';
import { DataDeletionService } from '../sidebar/data/data-deletion.service';
import { heldCalls } from '../testing/held-calls';
import { DataDownloadService } from './data-download.service';
import { DataDownloadComponent } from './data-download/data-download.component';

/**
 * A normal download of this reads POSITION and then MORTALITY, whose amount is not known
 * beforehand, hence NaN. ACTIVITY is empty, DEBUG_LOGS and DOSIMETER are not read, and
 * ACCELERATION belongs to the motion download.
 */
const availableData: AvailableDataEntry[] = [
  { type: 'POSITION', amount: 12, unit: 'events' },
  { type: 'ACTIVITY', amount: 0, unit: 'events' },
  { type: 'DEBUG_LOGS', amount: 3, unit: 'events' },
  { type: 'DOSIMETER', amount: 2, unit: 'events' },
  { type: 'MORTALITY', amount: NaN, unit: 'events' },
  { type: 'ACCELERATION', amount: 2_400_000, unit: 'byte' },
];
/**
 * It answers reads of other types too, since the service takes only the time and duration of the
 * read from an answer and the type from its own queue.
 */
const success: AvailableDataEntry = { type: 'POSITION', amount: 12, latestRead: '2025-01-31T08:15:00.000Z' };
const collar = (id: number, type: DeviceConnection['type'] = 'USB') => connectedCollar(id, { type, availableData });

/**
 * The second argument stands for the reads that the shell reports as running. It is a function
 * because the service asks repeatedly.
 */
async function setUp(devices = [collar(1)], getActiveDownloads = (): ActiveDownload[] => []) {
  const held = heldCalls<AvailableDataEntry>();
  const read = {
    ...held,
    /** A failure counts only once the device has had the time to leave. */
    async fail(message: string) {
      // The service holds a failure back for 500 milliseconds, so this wait has to be at least as
      // long as its `departureDelay`.
      await held.fail(message);
      await new Promise((resolve) => setTimeout(resolve, 500));
      await settle();
    },
  };
  const deletion = heldCalls<SuccessResult>();
  const write = heldCalls<SuccessResult>();
  // `cancel` does nothing here, so a test that cancels must also fail the open read itself.
  const { shell, relist } = await connectDevices(devices, {
    connection: { getActiveDownloads, deleteData: deletion.handler, writeSchedule: write.handler },
    connectionCall: { readData: read.handler, cancel: () => {} },
    motion: { getSessions: () => [] },
  });
  const downloads = TestBed.inject(DataDownloadService);
  await settle();
  return {
    shell,
    relist,
    read,
    deletion,
    write,
    downloads,
    reads: () => shell.callsTo('connectionCall', 'readData').map(([{ deviceId }, type]) => `${deviceId} ${type}`),
    // It names neither collar nor data type, so it counts for whatever device 1 is reading at that
    // moment.
    progress: (percent: number, amount = 0) =>
      shell.emit('connectionCall', 'onProgress', { deviceId: 1 }, percent, amount),
  };
}

// Device 1 takes the only Bluetooth slot, device 2 waits, and device 3 on its cable starts at
// once.
test('a Bluetooth device keeps the slot for its whole queue, while one on a cable does not wait', async () => {
  const { downloads, read, reads } = await setUp([collar(1, 'BLUETOOTH'), collar(2, 'NATIVE_BLUETOOTH'), collar(3)]);
  for (const id of [1, 2, 3]) downloads.onNormalDownload(id);
  await settle();
  expect(reads()).toEqual(['1 POSITION', '3 POSITION']);

  // Open reads end oldest first: device 1 fails, then device 3 succeeds. Device 1 goes on to its
  // next part in the same step that ends the failed one, so device 2 gets no chance in between.
  // Only when its queue is empty does the slot pass on.
  await read.fail('unauthorized');
  await read.answer(success);
  expect(reads().slice(2)).toEqual(['1 MORTALITY', '3 MORTALITY']);
  await read.answer(success);
  expect(reads().slice(4)).toEqual(['2 POSITION']);
  // A failed part counts as ended, so the whole still reaches 100.
  expect(downloads.downloadStates().get(1)?.overallProgress).toBe(100);
});

test('a cable changes nothing for the read that holds the Bluetooth slot, and starts a device that waits for it', async () => {
  const overBluetooth = [collar(1, 'BLUETOOTH'), collar(2, 'BLUETOOTH'), collar(3, 'BLUETOOTH')];
  const { downloads, reads, relist } = await setUp(overBluetooth);
  for (const id of [1, 2]) downloads.onNormalDownload(id);
  // Device 1 is now listed by cable as well. Its read began over Bluetooth and was marked so at
  // the start, so it still holds the slot and device 3 has to wait.
  await relist([collar(1), ...overBluetooth]);
  downloads.onNormalDownload(3);
  await settle();
  expect(reads()).toEqual(['1 POSITION']);
  // With a cable, device 2 no longer needs the slot, and the new list alone is enough to start it.
  await relist([collar(2), ...overBluetooth]);
  expect(reads()).toEqual(['1 POSITION', '2 POSITION']);
});

test('a download waits for the Bluetooth link while another device deletes its data', async () => {
  const [first, second] = [collar(1, 'BLUETOOTH'), collar(2, 'BLUETOOTH')];
  const { downloads, deletion, reads } = await setUp([first, second]);
  // The deletion comes first and occupies the link, which the download counts like a read of its
  // own.
  TestBed.inject(DataDeletionService).delete(first);
  downloads.onNormalDownload(2);
  await settle();
  expect(reads()).toEqual([]);
  await deletion.answer({ success: true });
  expect(reads()).toEqual(['2 POSITION']);
});

test('a download waits for the last request of a write, and nothing else may use the device until both have ended', async () => {
  const { downloads, write, read, reads } = await setUp();
  await render(LocalPageComponent);
  const isResetDisabled = () => control('Reset Parameter to Factory').hasAttribute('disabled');
  await click('Actions');
  expect(isResetDisabled()).toBe(false);

  // Two schedules make two requests. After the first answer the device is still busy, so no read
  // may start yet.
  void TestBed.inject(ConfigurationWriterService).write([collar(1)], {
    parameters: [],
    schedules: [{ scheduleType: 'GPS' }, { scheduleType: 'VHF' }],
  });
  await settle();
  expect(isResetDisabled()).toBe(true);
  downloads.onNormalDownload(1);
  await write.answer({ success: true });
  expect(reads()).toEqual([]);
  await write.answer({ success: true });
  await eventually(() => expect(reads()).toEqual(['1 POSITION']));
  expect(isResetDisabled()).toBe(true);

  // Two answers, for POSITION and MORTALITY, empty the queue, and only then is the reset available
  // again.
  await read.answer(success);
  await read.answer(success);
  expect(isResetDisabled()).toBe(false);
});

test('a motion transfer resumes for as long as each attempt comes further', async () => {
  const { downloads, read, reads, progress, shell } = await setUp();
  downloads.onMotionDownload(1);
  // The first attempt gets to 40 and the second to 41, each further than the one before, so both
  // are resumed. The third stops at 41 again, which is no gain, and its failure stands.
  for (const [attempt, percent] of [40, 41, 41].entries()) {
    await eventually(() => expect(reads()).toHaveLength(attempt + 1));
    progress(percent);
    await read.fail('Unexpected Data length');
  }
  expect(downloads.getDataState(1, 'ACCELERATION')?.error).toContain('Unexpected Data length');
  // The end of a batch with motion data reloads the motion files, even after a failure.
  expect(shell.callsTo('motion', 'getSessions')).not.toEqual([]);
});

test('a cancelled transfer is not resumed, and can be retried', async () => {
  const { downloads, read, reads, progress, shell } = await setUp();
  await render(DataDownloadComponent, { type: 'motionData', title: 'Motion Data', deviceConnection: collar(1) });
  expect(texts('th, td').join(' ')).toContain('ACCELERATION: 2 MB');
  await click('Download');
  // This waits behind the motion data and must vanish with the cancellation.
  downloads.onNormalDownload(1);
  progress(40);
  await settle();
  expect(texts('.progress')).toEqual(['40%']);

  // Without the cancellation, a failure at 40 percent would be resumed.
  await click('Cancel Download');
  await read.fail('Canceled');
  expect(shell.callsTo('connectionCall', 'cancel')).toHaveLength(1);
  await click('Retry Download: ACCELERATION');
  // The second read comes from the retry alone, and POSITION was never read.
  expect(reads()).toEqual(['1 ACCELERATION', '1 ACCELERATION']);
});

test.each([
  { end: 'closing the window of a radio call', type: 'UHF', failure: 'cancel' },
  { end: 'leaving the reach', type: 'BLUETOOTH', failure: 'bluetooth device not found on bluetooth stick' },
] as const)('$end ends the whole download', async ({ type, failure }) => {
  const { downloads, read, reads } = await setUp([collar(1, type)]);
  downloads.onNormalDownload(1);
  await settle();
  // The window may not close while a part is being read or waits.
  expect(mayWindowClose()).toBe(false);
  await read.fail(failure);
  // MORTALITY was queued behind the failed read and is dropped with it.
  expect(reads()).toEqual(['1 POSITION']);
  expect(mayWindowClose()).toBe(true);
});

test('a failed upload shows as a warning, and mortality events once they have been counted', async () => {
  const { read, progress } = await setUp();
  await render(DataDownloadComponent, { type: 'normalData', title: 'Events', deviceConnection: collar(1) });
  expect(texts('th')).toEqual(['POSITION:', 'DOSIMETER: Cannot be downloaded to this computer.']);
  await click('Download');
  await read.fail('need to be online');
  // POSITION has failed by now, so both reports count for MORTALITY: 1 + 3 = 4.
  progress(50, 1);
  progress(100, 3);
  await read.answer(success);
  expect(find('[data-type=POSITION] mat-icon').ariaLabel).toContain('Cause: Application is in offline mode.');
  expect(texts('[data-type=MORTALITY] .amount')).toEqual(['4']);
});

test('records that cannot be downloaded are data all the same', async () => {
  await setUp();
  // Leaves DOSIMETER and the uncounted MORTALITY. The one row is all there is: no button, and no
  // paragraph in its place.
  const deviceConnection = connectedCollar(1, { availableData: availableData.slice(3, 5) });
  await render(DataDownloadComponent, { type: 'normalData', title: 'Events', deviceConnection });
  expect(texts('tr, button, p')).toEqual(['DOSIMETER: Cannot be downloaded to this computer.2events']);
});

test('a device whose read fails because it leaves loses its queue, and comes back with nothing', async () => {
  const { downloads, read, reads, relist } = await setUp();
  downloads.onNormalDownload(1);
  // Not awaited yet, so that the device leaves and returns within the 500 milliseconds before the
  // failure counts. The late outcome then finds a new state without a running read and leaves it
  // alone.
  const failure = read.fail('lost connection to the device');
  await relist([]);
  await relist([collar(1)]);
  await failure;
  expect(reads()).toEqual(['1 POSITION']);
  expect(downloads.history()).toEqual([]);
});

test('a read that was running at the start holds the Bluetooth slot only until the shell has ended it', async () => {
  let running: ActiveDownload[] = [{ deviceId: 1, dataType: 'POSITION' }];
  const devices = [collar(1, 'BLUETOOTH'), collar(2, 'BLUETOOTH')];
  // The arrow function reads the variable on every call, so the later reassignment reaches the
  // next poll.
  const { downloads, reads, relist } = await setUp(devices, () => running);
  downloads.onNormalDownload(2);
  // A new list must not free the slot that the earlier read holds.
  await relist(devices);
  expect(reads()).toEqual([]);

  running = [];
  await eventually(() => expect(reads()).toEqual(['2 POSITION']));
  await relist(devices);
  // How that read ended is unknown, so it is neither shown as done nor taken up again by the new
  // list.
  expect(downloads.getDataState(1, 'POSITION')).toBeUndefined();
});
