/*
 * Checks that requests which run out of room in the database or on the disk leave the earlier data
 * as it was. Most tests take the state, shrink the room, expect the request to fail, give the room
 * back and compare. Many then repeat the same request, which shows that the failure left nothing
 * in its way. Each test starts offline with one stored, calibrated recording and a new, empty
 * folder for exports.
 */
import { EventEmitter } from 'node:events';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { cloudPosition, hour } from '#desktop/database/testing/seed';
import { databaseDamage, fillDatabase } from '#desktop/database/testing/soundness';
import { DrQueryService } from '#desktop/motion/dead-reckoning/dr-query.service';
import { addCollar } from '#desktop/motion/dead-reckoning/testing/add-collar';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { calibrate, useMotionStore } from '#desktop/motion/store/testing/use-motion-store';
import { saveDownloads } from '#desktop/platform/browser/downloads';
import { Platform } from '#desktop/platform/platform';
import { Lib } from '#desktop/support/lib';
import { fillDisk } from '#desktop/support/testing/full-disk';
import { call, useHandlers } from './testing/use-handlers';

const { home, store, outside, newFolder } = useMotionStore();
useHandlers();

const NAME = 'ACC_Collar1.bin';
const NO_SPACE = 'no space left on device';
const DATABASE_FULL = 'database or disk is full';
/**
 * Pairs of file name and content. Latin1 maps each byte to one character, so binary files can be
 * compared exactly as text.
 */
const filesIn = (folder: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => [name, readFileSync(join(parentPath, name), 'latin1')]);

let sessions: MotionSessionDto[];
let folder: string;

beforeEach(async () => {
  Lib.offline = true;
  sessions = await store(NAME, { runs: [{ sectors: 100 }] });
  await calibrate(sessions[0]);
  folder = newFolder();
  // Answers the dialogs in place of a user, so that exports land in the new folder and
  // filesIn(folder) shows just what they left.
  home.provider.choices = { dir: folder, savePath: join(folder, 'export') };
});

test.each(['Position', 'Activity'] as const)(
  'an import of %s rows keeps the earlier ones, and can be repeated',
  async (type) => {
    await addCollar(5, []);
    // Each row carries activity1 besides its position, so that the same rows serve both event
    // types.
    const rows = (from: number, length: number) =>
      Array.from({ length }, (_, index) => ({ ...cloudPosition(5, from + index), idData: undefined, activity1: 1 }));
    const request = { deviceIds: [5], showInvalidPositions: true };
    const count = () => call('event', 'countByCollar', type, request);
    await call('event', 'fileImport', type, rows(0, 10));
    const firstRows = () => call('event', 'getByCollar', type, { ...request, beforeUTC: hour(9) });
    const before = await firstRows();
    // Without this, two empty answers would agree below and prove nothing.
    expect(before.length).toBeGreaterThan(8);

    const makeRoom = fillDatabase(400_000);
    await expect(call('event', 'fileImport', type, rows(10, 8000))).rejects.toThrow(DATABASE_FULL);
    makeRoom();
    // The second part lists damage to the database itself, so an empty list is wanted beside the
    // unchanged rows.
    expect([await firstRows(), databaseDamage()]).toEqual([before, []]);
    await call('event', 'fileImport', type, rows(10, 8000));
    // 10 rows from the first import and 8000 from the repeated one; a lost or doubled row would
    // change the sum.
    expect(await count()).toBe(8010);
  },
);

test('an offline change that finds no room is neither stored nor queued', async () => {
  const group = await call('item', 'add', 'collarGroup', { id: null, name: 'Herd' });
  const makeRoom = fillDatabase(100_000);
  // The row fits; its copy in the queue does not.
  const change = { ...group, name: 'Renamed', description: 'x'.repeat(400_000) };
  await expect(call('item', 'update', 'collarGroup', change)).rejects.toThrow(DATABASE_FULL);
  makeRoom();
  // The row has to be restored along with the queue entry that failed, or the item would read
  // "Renamed" here.
  expect([await call('item', 'get', 'collarGroup', group.id), databaseDamage()]).toEqual([group, []]);
});

test.each(['bin', 'csv'])('a %s import leaves the stored recording and its calibration', async (kind) => {
  // Files, sessions and calibrations are compared together, because an import could spoil one and
  // leave the others intact.
  const state = async () => [
    filesIn(MotionFileUtil.path()),
    await call('motion', 'getSessions'),
    await DrQueryService.getAllCalibrations(),
  ];
  const table = join(newFolder(), 'Collar1.csv');
  // Samples lie 40 ms apart: index 1 gives 00:00:00.040 and index 25 gives 00:00:01.000.
  const row = (_: unknown, index: number) => `${new Date(Date.UTC(2024, 0) + index * 40).toISOString()},1,2,3`;
  writeFileSync(table, ['time,x,y,z', ...Array.from({ length: 5000 }, row)].join('\n'));
  // Bears the name of the stored recording but has 300 sectors instead of 100, so any part of it
  // that got through would show in the comparison.
  const replacement = await outside(NAME, { runs: [{ sectors: 300 }] });
  home.provider.choices.files = [kind === 'csv' ? table : replacement];
  const before = await state();

  const makeRoom = fillDisk(9000);
  await expect(call('motion', 'binImport')).rejects.toThrow(NO_SPACE);
  makeRoom();
  expect(await state()).toEqual(before);
  // Passes if it does not throw: the failed attempt must not block the next one.
  await call('motion', 'binImport');
});

test.each<[string, () => Promise<unknown>, number]>([
  ['sectors', () => call('motion', 'binExport', sessions), 9000],
  ['samples', () => call('motion', 'csvExport', { sessions, separator: ';', split: 'daily' }), 9000],
  ['paths', exportPaths, 0],
])('an export of %s leaves no broken file, and can be repeated', async (_, run, room) => {
  const makeRoom = fillDisk(room);
  await expect(run()).rejects.toThrow(NO_SPACE);
  makeRoom();
  // The folder was empty before, so even a partly written or temporary file would be found here.
  expect(filesIn(folder)).toEqual([]);
  await run();
  expect(filesIn(folder)).toHaveLength(1);
});

/**
 * Needs the calibration that the common setup stored. The session is put together from it, with
 * itself as the single entry of its calibrations.
 */
async function exportPaths() {
  const [calibration] = await DrQueryService.getAllCalibrations();
  return call('deadReckoning', 'csvExport', {
    session: { ...calibration, calibrations: [{ ...calibration, dataCount: 1 }] },
    columns: [{ headerName: 'Time', fieldName: 'time' }],
    separator: ';',
    resolution: { time: 60_000, distance: 20 },
  });
}

describe('an earlier file stays as it was', () => {
  // 60,000 characters, well beyond the 9000 that the tests below leave free.
  const content = 'new'.repeat(20_000);
  // Runs after the outer hook, which has already set the folder. The dialog then names a file that
  // exists, so saving means replacing it.
  beforeEach(() => {
    writeFileSync(join(folder, 'table.csv'), 'earlier');
    vi.spyOn(Platform.dialogs, 'save').mockResolvedValue(join(folder, 'table.csv'));
  });

  test('under a file that a page hands over', async () => {
    const makeRoom = fillDisk(9000);
    await expect(call('app', 'saveFile', content)).rejects.toThrow(NO_SPACE);
    makeRoom();
    expect(filesIn(folder)).toEqual([['table.csv', 'earlier']]);
    await call('app', 'saveFile', content);
    expect(filesIn(folder)).toEqual([['table.csv', content]]);
  });

  test('under the download of a table, whose failure is reported', async () => {
    // Stands in for the browser's session: the test emits its events by hand, and commands sent to
    // it answer nothing.
    const session = Object.assign(new EventEmitter(), { send: async () => undefined });
    const beforeQuit = vi.fn<(work: () => Promise<unknown>) => void>();
    const app = { userDataFolder: home.folder, events: new EventEmitter(), beforeQuit };
    const reported = vi.fn();
    app.events.on('download-failed', reported);
    const context = {
      app,
      browser: { session, onEnd: vi.fn() },
      windows: { byTarget: () => undefined },
      dialogs: Platform.dialogs,
    };
    await Reflect.apply(saveDownloads, undefined, [context]);
    // The downloaded bytes have to lie in place before the disk is filled, because the failure is
    // meant to come from moving them to their target.
    writeFileSync(join(home.folder, 'browser', 'incoming', 'guid'), content);

    fillDisk(9000);
    session.emit('Browser.downloadWillBegin', { guid: 'guid', suggestedFilename: 'table.csv' });
    session.emit('Browser.downloadProgress', { guid: 'guid', state: 'completed' });
    // Saving goes on after the event has been emitted. The work handed to beforeQuit is awaited so
    // that it has ended before the result is checked.
    await beforeQuit.mock.calls[0][0]();
    expect(reported).toHaveBeenCalledExactlyOnceWith('table.csv', expect.objectContaining({ code: 'ENOSPC' }));
    expect(filesIn(folder)).toEqual([['table.csv', 'earlier']]);
  });
});
