/*
 * Plays whole collar reads against a simulated flash memory and checks the stored file, its
 * sessions and their calibrations afterwards. The helper read goes through prepareRead,
 * readVariables, the append, afterRead and endRead in the order a read needs, and each call
 * replaces the shared flash image, so a longer image stands for a collar that went on recording.
 * The tests disturb that sequence with scans, exports, cancelled reads, failed detections and
 * steps left out, then look at what the next read or scan makes of it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { ReadServiceHardware } from '#desktop/hardware/facade/read-service.hardware';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { MotionImage } from '#stand-ins/motion/motion-image';
import { erased, type Recording } from '#stand-ins/motion/recording';
import { DrQueryService } from '../dead-reckoning/dr-query.service';
import { MotionEndpoint } from '../library/motion.endpoint';
import { getName, parseName } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';
import { MotionDao } from './motion.dao';
import { MotionHardware } from './motion.hardware';
import { calibrate, SUCCESS, useMotionStore } from './testing/use-motion-store';

const { home, newFolder } = useMotionStore();
/**
 * The collar's memory as of the latest read. The mocked motionSector looks it up when called, so
 * prepareRead already compares the stored file with the new image.
 */
let flash: MotionImage;

beforeEach(() => {
  // Without an answer the block count on the device falls back to the amount listed in
  // availableData, which read fills in.
  vi.spyOn(ReadServiceHardware, 'parameter').mockRejectedValue('no answer');
  vi.spyOn(ReadServiceHardware, 'motionSector').mockImplementation(async (_, __, first, n) => flash.read(first, n));
});

/** One read request. Answers how many blocks it downloaded and whether the file then equals the flash. */
async function read(runs: Recording['runs'], meanwhile?: () => Promise<void>) {
  flash = new MotionImage({ runs });
  // A block has 64 sectors and a begun one counts in full: 100 sectors give 2 blocks, listed as
  // 65,536 bytes.
  const blocks = Math.ceil(flash.numberOfSectors / 64);
  const collar = {
    deviceId: 1,
    availableData: [{ type: 'ACCELERATION', amount: blocks * 32_768 }],
  } as DeviceConnection;
  const news = await MotionHardware.prepareRead(collar, 'ACC');
  try {
    const { startBlock, blockAmount, binName } = await MotionHardware.readVariables('ACC', collar);
    // Runs once before the first block arrives and once after the append but before afterRead, the
    // two moments at which a scan could meet a half-read file.
    await meanwhile?.();
    MotionFileUtil.append(binName, flash.read(startBlock * 64, blockAmount * 64));
    await meanwhile?.();
    // news is undefined for a newly started file, which has to be counted too. Just an explicit
    // false skips this step.
    if (news?.hasNewData !== false) await MotionHardware.afterRead('ACC', 1);
    // Compares from sector 0, not from startBlock, so it also covers sectors that were erased at
    // the last read and that prepareRead has to fetch into the blocks already stored.
    expect(readFileSync(MotionFileUtil.path(binName)).equals(flash.read(0, blocks * 64))).toBe(true);
    return blockAmount;
  } finally {
    // Gives up the hold that prepareRead placed on the file, also after a failure, since scans
    // leave a held file alone.
    MotionHardware.endRead('ACC', 1);
  }
}

test('reads fetch only what is new and extend the session, whatever scans run meanwhile', async () => {
  expect(await read([{ sectors: 100 }], MotionDao.scanFiles)).toBe(2);
  const [session] = await MotionDao.getSessions();
  await calibrate(session);
  // 120 recorded and 130 erased sectors make 250, or 4 blocks, of which 2 are stored already.
  expect(await read([{ sectors: 120 }, erased(130)], MotionDao.scanFiles)).toBe(2);
  // Still 4 blocks, so nothing is downloaded. Sectors 120 to 249 reach the file through the
  // overwriting in prepareRead.
  expect(await read([{ sectors: 250 }])).toBe(0);
  expect(await read([{ sectors: 400 }], MotionDao.scanFiles)).toBe(3);
  expect(await read([{ sectors: 400 }])).toBe(0);
  // One or two sectors are not yet enough to be found.
  await read([{ sectors: 448 }]);
  // 448 sectors fill 7 blocks exactly, so this read brings an eighth block with two recorded
  // sectors. The read of 600 must still join them to the session.
  await read([{ sectors: 450 }]);
  await read([{ sectors: 600 }]);

  expect(await MotionDao.getSessions()).toMatchObject([{ id: session.id, endSector: 599 }]);
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);
  expect(MotionFileUtil.getFileNamesInDir()).toHaveLength(1);
});

test('an export goes on while its collar is read', async () => {
  const runs = Array.from({ length: 9 }, () => ({ sectors: 9, pause: 86_400_000 }));
  await read(runs);
  const { sessions } = await MotionDao._getAllSessions();
  // A later clock makes the next read rename the file, here while the export is using it.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  let nextRead: Promise<number> | undefined;
  // Starts the read at the first progress report and keeps its promise, so further reports start
  // no second one.
  vi.spyOn(ProgressWindowService, 'progress').mockImplementation(() => void (nextRead ??= read(runs)));
  home.provider.choices.dir = newFolder();
  expect(await MotionDao.csvExport({ sessions, separator: ';', split: 'single file' })).toEqual(SUCCESS);
  // The number also proves that the read took place, since without a progress report nextRead
  // would be undefined.
  expect(await nextRead).toBe(0);
});

test('a collar may be read while the user chooses where to export its recording', async () => {
  await read([{ sectors: 100 }]);
  const sessions = await MotionDao.getSessions();
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  const path = join(newFolder(), 'copy.bin');
  // The file grows to 300 sectors and gets a new name while the dialog is open. The copy must
  // still hold just the 100 sectors of the sessions passed in.
  vi.spyOn(home.provider, 'selectSavePath').mockImplementation(() => read([{ sectors: 300 }]).then(() => path));
  expect(await MotionDao.binExport(sessions)).toEqual(SUCCESS);
  expect(readFileSync(path).equals(flash.read(0, 100))).toBe(true);
});

test('an erased collar starts a new file, even within the same second', async () => {
  // With the clock standing still, a new file gets its own name only because newestName goes a
  // second past the newest one.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  await read([{ sectors: 200 }]);
  // 2 blocks on the collar are fewer than the 4 stored, which is enough to start a new file.
  expect(await read([{ sectors: 100, start: '2025-06-01T00:00:00Z' }])).toBe(2);
  // 3 blocks would continue the 2 stored ones, so here the differing time of the last counted
  // sector has to tell the recordings apart.
  expect(await read([{ sectors: 150, start: '2025-07-01T00:00:00Z' }])).toBe(3);
  expect(await read([{ sectors: 200, start: '2025-07-01T00:00:00Z' }])).toBe(1);
  expect((await MotionDao.getSessions()).map(({ endSector }) => endSector)).toEqual([199, 99, 199]);
});

test('a read that was cancelled before its first block leaves nothing behind the next', async () => {
  // Rejects at the first call of meanwhile, when the file and its row exist but no block has been
  // appended.
  await expect(read([{ sectors: 100 }], () => Promise.reject('cancel'))).rejects.toBe('cancel');
  expect(await read([{ sectors: 100 }])).toBe(2);
  expect(await MotionDao.getFiles()).toHaveLength(1);
});

test('sectors whose detection failed get their sessions from the next scan', async () => {
  await read([{ sectors: 100 }]);
  vi.spyOn(MotionEndpoint, 'session').mockRejectedValueOnce('thread error');
  await read([{ sectors: 300 }]);
  // The blocks were counted although detection failed, so nothing is new, afterRead is skipped and
  // the session still ends at 99 until the scan.
  expect(await read([{ sectors: 300 }])).toBe(0);
  expect(await MotionDao.getSessions()).toMatchObject([{ endSector: 99 }]);
  await MotionDao.scanFiles();
  expect(await MotionDao.getSessions()).toMatchObject([{ endSector: 299 }]);
});

test('a read after a failed detection also searches the sectors of that one', async () => {
  await read([{ sectors: 100 }]);
  vi.spyOn(MotionEndpoint, 'session').mockRejectedValueOnce('thread error');
  await read([{ sectors: 300 }]);
  await read([{ sectors: 400 }]);
  expect(await MotionDao.getSessions()).toMatchObject([{ startSector: 0, endSector: 399 }]);
});

test('a deleted session at the end of a file stays deleted when the file grows', async () => {
  // Four runs of 100 sectors, a day apart, which give sessions starting at 0, 100, 200 and 300.
  const runs = [{ sectors: 100 }, ...[1, 2, 3].map(() => ({ sectors: 100, pause: 86_400_000 }))];
  const starts = async () => (await MotionDao.getSessions()).map(({ startSector }) => startSector);
  const deleteLast = async () => MotionDao.deleteSession((await MotionDao.getSessions()).at(-1)!.id!);
  await read(runs.slice(0, 2));
  await deleteLast();
  await read(runs.slice(0, 3));
  expect(await starts()).toEqual([0, 200]);

  await deleteLast();
  // Leaves the new blocks in the file but not in its row, so the scan has to find the last session
  // without bringing back the deleted ones.
  vi.spyOn(MotionHardware, 'afterRead').mockResolvedValueOnce();
  await read(runs);
  await MotionDao.scanFiles();
  expect(await starts()).toEqual([0, 300]);
});

test('a scan after the application ended in mid-read keeps the session and its calibration', async () => {
  await read([{ sectors: 100 }]);
  const [session] = await MotionDao.getSessions();
  await calibrate(session);
  vi.spyOn(MotionHardware, 'afterRead').mockResolvedValueOnce();
  await read([{ sectors: 300 }]);
  const [name] = MotionFileUtil.getFileNamesInDir();
  // Cuts the end off the 320 stored sectors: 280 whole ones and 100 bytes of the next remain,
  // hence endSector 279.
  MotionFileUtil.truncate(name, 40 * 512 - 100);

  await MotionDao.scanFiles();
  expect(await MotionDao.getSessions()).toMatchObject([{ id: session.id, endSector: 279 }]);
  // 400 sectors are 7 blocks and 5 count as stored. The missing sectors 280 to 319 belong to the
  // fifth, so prepareRead fills them in.
  expect(await read([{ sectors: 400 }])).toBe(2);
  expect(await MotionDao.getSessions()).toMatchObject([{ id: session.id, endSector: 399 }]);
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);
});

test('a scan after the application ended in mid-read keeps the calibration of a file with many sessions', async () => {
  const runs = Array.from({ length: 51 }, () => ({ sectors: 4, pause: 3 * 86_400_000 }));
  await read(runs);
  await calibrate((await MotionDao._getAllSessions()).sessions[0]);
  vi.spyOn(MotionHardware, 'afterRead').mockResolvedValueOnce();
  await read([...runs, { sectors: 100, pause: 86_400_000 }]);
  await MotionDao.scanFiles();
  // 51 runs of 4 sectors are 204, and the 100 added ones end at sector 303.
  expect((await MotionDao._getAllSessions()).sessions.at(-1)).toMatchObject({ endSector: 303 });
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);
});

test('a scan after the application ended between renaming a file and its rows keeps the calibration', async () => {
  await read([{ sectors: 100 }]);
  const [session] = await MotionDao.getSessions();
  await calibrate(session);
  const [name] = MotionFileUtil.getFileNamesInDir();
  // Renames the file on disk alone, so its rows still carry the old name when the scan starts.
  MotionFileUtil.rename(name, getName({ ...parseName(name), readTime: Date.now() + 60_000 }));

  await MotionDao.scanFiles();
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);
});
