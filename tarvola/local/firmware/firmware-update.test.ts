/*
 * Runs the firmware dialogs, the change notes and the driver check against a simulated shell. The
 * tests replace single shell calls, emit progress events by hand and then read the rendered texts
 * or the dialog's result. Progress has to be emitted after the click that starts an update,
 * because the dialog ignores it before.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { ConnectionType } from '#common/records/enumerations/connection';
import { click, eventually, mayWindowClose, openDialog, settle, texts } from '#web/shared/testing/screen';
import { connectDevices, connectedCollar, firmware, success } from '../testing/connected-devices';
import { changeNotes } from './firmware-texts';
import { FirmwareUpdateService } from './firmware-update.service';
import { FirmwareUpdateComponent } from './firmware-update/firmware-update.component';
import { checkMissingDrivers } from './check-missing-drivers';

const outdated = { newestFirmwareVersion: firmware(2) };

test('each dialog follows its own device, and a running update keeps the window from closing', async () => {
  // The promise never settles, which holds the dialog in its running state for the whole test.
  const { shell } = await connectDevices([], { connectionCall: { updateFirmware: () => new Promise(() => {}) } });
  const service = TestBed.inject(FirmwareUpdateService);
  // The bootloader flag selects the "Load" wording that the click and the expected texts rely on.
  service.updateFirmware(connectedCollar(11, { ...outdated, isBootloader: true }));
  await settle();
  expect(mayWindowClose()).toBe(true);
  await click('Load');
  expect(mayWindowClose()).toBe(false);
  service.updateFirmware(connectedCollar(12));
  shell.emit('connectionCall', 'onProgress', { deviceId: 11 }, 37.6);
  // Collar 12 has no update running, so its 80 must change neither dialog.
  shell.emit('connectionCall', 'onProgress', { deviceId: 12 }, 80);
  await settle();

  expect(texts('desktop-firmware-update h2')).toEqual(['Load Firmware for Collar 11', 'Collar 12']);
  // 37.6 is rounded to 38.
  expect(texts('desktop-firmware-update p')).toEqual(['Loading firmware (38%)...', 'Firmware is up to date.']);
  // Two dialogs are open, but just one can still be closed.
  expect(document.querySelectorAll('[aria-label=Close]')).toHaveLength(1);
});

test.each<{ type: ConnectionType; percent: number; isDone?: true }>([
  { type: 'BLUETOOTH', percent: 100, isDone: true },
  { type: 'BLUETOOTH', percent: 99 },
  { type: 'USB', percent: 100 },
])('a failure over $type at $percent % counts as done: $isDone', async ({ type, percent, isDone }) => {
  // Rejecting by hand lets the failure come after the progress event, whose percentage decides the
  // outcome.
  const update = Promise.withResolvers<never>();
  const { shell } = await connectDevices([], { connectionCall: { updateFirmware: () => update.promise } });
  const { result } = await openDialog(FirmwareUpdateComponent, connectedCollar(11, { ...outdated, type }));
  await click('Update');
  shell.emit('connectionCall', 'onProgress', { deviceId: 11 }, percent);
  update.reject('reload failed');
  // A missing isDone stands for undefined, the result of a dialog that closes without success.
  expect(await result()).toBe(isDone);
});

test('change notes name their versions only when there are several', () => {
  const versions = [firmware(3, { officialChangelog: 'Faster.' }), firmware(2, { officialChangelog: 'Safer.' })];
  const notesOf = (count: number) =>
    changeNotes(connectedCollar(11, { newerFirmwareVersions: versions.slice(0, count) }));
  expect(notesOf(1)).toBe('Faster.\n');
  // The blank line comes from the note's own line break plus the one that joins the notes.
  expect(notesOf(2)).toBe('Version: 3.1.3\nFaster.\n\nVersion: 3.1.2\nSafer.\n');
});

test('the first missing driver is offered and installed', async () => {
  const { shell } = await connectDevices([], {
    app: { getMissingDrivers: () => ['RemoteStick', 'Ftdi'], installDriver: () => success },
  });
  // checkMissingDrivers calls inject and takeUntilDestroyed, which both need an injection context.
  TestBed.runInInjectionContext(checkMissingDrivers);
  // Two drivers are reported, and only the first may be offered.
  await eventually(() => expect(texts('p')).toEqual([expect.stringContaining('the Remote Stick Driver is missing')]));
  await click('Install');
  await eventually(() => expect(shell.callsTo('app', 'installDriver')).toEqual([['RemoteStick']]));
});
