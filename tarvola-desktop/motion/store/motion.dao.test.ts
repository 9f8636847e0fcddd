/*
 * Runs the motion store against real files in a folder and checks what scans, lists, reads and
 * deletions make of them. Most tests call `store`, which puts a made-up recording into the folder
 * and answers the sessions found, and then change the files or the rows and scan again.
 * Calibrations serve as the witness for identity: they must follow their recording through
 * renames, rebuilds and absence. Rejections are matched as plain strings, while methods that
 * answer a result are compared with `SUCCESS` or `failure`.
 */
import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { describe, expect, test, vi } from 'vitest';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { MotionImage } from '#stand-ins/motion/motion-image';
import { erased } from '#stand-ins/motion/recording';
import { DrQueryService } from '../dead-reckoning/dr-query.service';
import { pathsWithStats } from '../dead-reckoning/paths';
import { MotionEndpoint } from '../library/motion.endpoint';
import { MotionFileUtil } from './files/motion-file.util';
import { MotionDao } from './motion.dao';
import { allSamples, calibrate, DAY, failure, SUCCESS, useMotionStore } from './testing/use-motion-store';

const { home, store } = useMotionStore();
const NAME = 'ACC_Collar1.bin';
/**
 * Runs that name no start of their own begin at this moment, so later tests can expect it after
 * storing `oneRun`.
 */
const start = '2025-05-01T00:00:00.000Z';
const oneRun = { runs: [{ sectors: 100 }] };

describe('the scan', () => {
  // The settings in `run` go into the recording and are expected back in the session.
  // `toMatchObject` compares just the keys that are named, so the MAG row without `isMagXShift`
  // and the empty `run` of the old format make no claim about the settings they omit.
  test.each([
    { format: 'COLLAR', dataType: 'ACC', run: { sampleRate: 32, sensorRange: 8 } },
    { format: 'COLLAR', dataType: 'MAG', run: { sampleRate: 10, isMagXShift: true } },
    { format: 'COLLAR', dataType: 'MAG', run: { sampleRate: 10 } },
    { format: 'MOTION', dataType: 'ACC', run: { sampleRate: 25, sensorRange: 4 } },
    { format: 'OLD_FORMAT', dataType: 'ACC', run: {} },
  ] as const)('finds all sectors of $format $dataType $run', async ({ format, dataType, run }) => {
    await store(`${dataType}_Collar1.bin`, { format, dataType, runs: [{ sectors: 100, start, ...run }] });
    // Sector numbers count from 0 and the end is inclusive, so 100 sectors give 0 to 99.
    const session = { binFormat: format, dataType, startDate: start, startSector: 0, endSector: 99, ...run };
    expect(await MotionDao.getSessions()).toMatchObject([session]);
    expect(await MotionDao.getFiles()).toMatchObject([
      { numberOfSectors: 100, numberOfBlocks: 2, firstTimestamp: Date.parse(start), isLocal: true },
    ]);
  });

  // The rows are the stages of a copy: an empty file, a file at full size but still zero, the same
  // partly filled, and one that grows as it is written. The full size of 5 * 32 768 = 163 840
  // bytes is that of 320 sectors of 512 bytes. A cut at 100 000 bytes falls inside a sector, after
  // 195 whole ones.
  test.each([
    { size: 0, written: 0 },
    { size: 5 * 32_768, written: 0 },
    { size: 5 * 32_768, written: 100_000 },
    { size: 100_000, written: 100_000 },
  ])('leaves a file alone that is still being copied: $written of $size bytes', async ({ size, written }) => {
    const whole = new MotionImage({ runs: [{ sectors: 320 }] }).read(0, 320);
    const write = (bytes: Uint8Array) => writeFileSync(MotionFileUtil.path(NAME), bytes);
    await store(NAME, { runs: [{ sectors: 50 }] });
    write(Buffer.concat([whole.subarray(0, written), Buffer.alloc(size - written)]));
    await MotionDao.scanFiles();
    // The scan in the middle of the copy must not have changed a byte that was already written, or
    // the finished recording would be damaged.
    expect(MotionFileUtil.read(NAME, 0, size).subarray(0, written)).toEqual(whole.subarray(0, written));
    write(whole);
    await MotionDao.scanFiles();
    // One session over all 320 sectors shows that the early scan left no shorter session or wrong
    // search position behind.
    expect(await MotionDao.getSessions()).toMatchObject([{ startSector: 0, endSector: 319 }]);
  });

  test('finds the sessions of another recording with the same name and length; the first may return', async () => {
    await calibrate((await store(NAME, oneRun))[0]);
    const startDate = '2025-06-01T00:00:00.000Z';
    // Name and length are the same as before, so only the content can tell the scan that this is
    // another recording.
    expect(await store(NAME, { runs: [{ sectors: 100, start: startDate }] })).toMatchObject([{ startDate }]);
    const [{ id }] = await store(NAME, oneRun);
    // The calibration outlives the time in which its recording was replaced, and points to the new
    // row once the first recording is back.
    expect(await DrQueryService.getAllCalibrations()).toMatchObject([{ accSession: { id } }]);
  });

  test('passes over what it cannot read, and follows files that go or change', async () => {
    // A directory whose name looks like that of a motion file must not stop the scan of the
    // others.
    mkdirSync(MotionFileUtil.path('ACC_Collar2.bin'));
    await store('ACC_Collar2.binv2', { runs: [{ fill: 0x5a, sectors: 70 }] });
    await store(NAME, oneRun);
    expect(await MotionDao.collarsWithData()).toEqual([1]);
    // The 70 erased sectors in front belong to no session but still count as positions, so the
    // session starts at sector 70 and not at 0.
    expect(await store(NAME, { runs: [erased(70), { sectors: 200 }] })).toMatchObject([{ startSector: 70 }]);
    MotionFileUtil.delete(NAME);
    await MotionDao.scanFiles();
    expect(await MotionDao.getFiles()).toEqual([]);
    // The unreadable file has no row, yet it stays in the folder at its full length of 70 sectors.
    expect(MotionFileUtil.size('ACC_Collar2.binv2')).toBe(70 * 512);
  });

  test('calibrations stay with recordings that are found again, whatever folder or file they lie in', async () => {
    const [session] = await store('ACC_Collar1_20250601000000.binv2', oneRun);
    await store(NAME, { runs: [{ sectors: 100, start: '2025-06-01T00:00:00Z' }] });
    await calibrate(session);
    // A later read of the same recording, and another one under the old name.
    MotionFileUtil.rename('ACC_Collar1_20250601000000.binv2', 'ACC_Collar1_20250701000000.binv2');
    await MotionDao.scanFiles();
    MotionFileUtil.delete(NAME);
    // The recording now lies under the name that the other one had, so a link by file name would
    // lead to the wrong recording.
    MotionFileUtil.rename('ACC_Collar1_20250701000000.binv2', NAME);
    await MotionDao.scanFiles(true);
    expect(await DrQueryService.getAllCalibrations()).toMatchObject([
      { accSession: { startDate: start, binFilePath: MotionFileUtil.path(NAME) } },
    ]);
    // The folder is empty for a while.
    MotionFileUtil.delete(NAME);
    await MotionDao.scanFiles();
    // With no file left there are no rows either, but the calibration itself is still stored, as
    // the next lines read it by its id.
    expect(await MotionDao._getAllSessions()).toEqual({ binFiles: [], sessions: [] });
    const calibration = (await DrQueryService.getCalibrationById((await DrQueryService.getAllCalibrations())[0].id))!;
    await expect(pathsWithStats({ calibration, fixes: [] }, 0, 1, { time: 1, distance: 1 })).rejects.toBe(
      'the recording that this path is made from is not in the motion folder',
    );
    const [{ id }] = await store(NAME, oneRun);
    expect(await DrQueryService.getAllCalibrations()).toMatchObject([{ accSession: { id } }]);
  });

  test('calibrations go along when their recording becomes part of a longer one, and to no shorter copy', async () => {
    const [first] = await store(NAME, oneRun);
    // Rewrites the stored row as if an earlier scan had known just sectors 40 to 99, starting an
    // hour later. The file still holds all 100 sectors, so the rebuild finds a longer session
    // around the calibrated one.
    const half = { ...first, startSector: 40, startDate: new Date(Date.parse(start) + DAY / 24).toISOString() };
    await UpdateQuery.instanceById(MotionSessionEntity.fromDto(half));
    await calibrate(half);
    // This copy of 60 sectors ends at sector 59, before the calibrated session does at 99, so it
    // must not receive the calibration.
    await store('ACC_Collar1_20250101000000.binv2', { runs: [{ sectors: 60 }] });
    await MotionDao.scanFiles(true);
    expect(await DrQueryService.getAllCalibrations()).toMatchObject([
      { accSession: { startDate: start, binFilePath: MotionFileUtil.path(NAME) } },
    ]);
  });

  test('tries again after a failed detection, and examines a file that an old scan left in pieces', async () => {
    // Only the first search fails. The file is new then, so its row is removed again and the list
    // is empty; the second `store` starts afresh.
    vi.spyOn(MotionEndpoint, 'session').mockRejectedValueOnce('thread error');
    const pieces = { runs: Array.from({ length: 51 }, () => ({ sectors: 4, pause: (30 * DAY) / 10 })) };
    expect(await store(NAME, pieces)).toEqual([]);
    const [{ id }] = await store(NAME, pieces);
    // Unchanged content keeps its row, and so its id.
    expect((await store(NAME, pieces))[0].id).toBe(id);
    // Only the stored scan time changes here and not the file, so a new id afterwards shows that
    // the sessions were built anew.
    await UpdateQuery.byKey(MotionBinEntity, { scanTimestamp: Date.UTC(2026, 8, 6) }, ['name', NAME]);
    expect((await store(NAME, pieces))[0].id).not.toBe(id);
  });

  test('a rebuild that meets a running scan still ends with all sessions', async () => {
    await store(NAME, oneRun);
    // Neither call waits for the other, so the rebuild is asked for while the scan is under way.
    await Promise.all([MotionDao.scanFiles(), MotionDao.scanFiles(true)]);
    expect(await MotionDao.getSessions()).toHaveLength(1);
  });

  test('a missing folder denies access until a later scan finds it', async () => {
    await store(NAME, oneRun);
    const folder = MotionFileUtil.path();
    renameSync(folder, `${folder}-away`);
    await MotionDao.scanFiles();
    // Access is refused because of what the last scan found, so another scan is needed after the
    // folder is back.
    await expect(MotionDao.getSessions()).rejects.toBe('no access');
    // `force` keeps this from failing when nothing lies at the path, which has to be free for the
    // rename.
    rmSync(folder, { force: true });
    renameSync(`${folder}-away`, folder);
    await MotionDao.scanFiles();
    expect(await MotionDao.getSessions()).toHaveLength(1);
  });
});

test('the list hides duplicates, old short sessions and the collars of others', async () => {
  // The second run is short and old, the third short but only an hour old. They start at sectors
  // 100 and 104.
  const runs = [{ sectors: 100 }, { sectors: 4, pause: 9 * DAY }, { sectors: 4, start: Date.now() - 3_600_000 }];
  await store('MAG_Collar1.bin', { dataType: 'MAG', ...oneRun });
  for (const name of [NAME, 'ACC_Collar1.binv2', 'ACC_Collar9.bin']) await store(name, { runs });
  expect((await MotionDao.getSessions()).map((it) => `${it.dataType} ${it.startSector}`)).toEqual([
    'ACC 0',
    'ACC 104',
    'MAG 0',
  ]);
  // Two of the three ACC files belong to the user's collars, which makes 6 sessions. Less 3
  // duplicates from the second file and 1 old short one, 2 remain: those at sectors 0 and 104.
  expect(home.log()).toContain('sessions: 6, filtered: 2, shorts: 1 in 1 files, duplicates: 3 in 1 files');
  expect(await MotionDao.getSessions({ collarIds: [1], dataType: 'MAG' })).toHaveLength(1);
  // One collar of another owner rejects the whole request instead of being left out of the answer.
  await expect(MotionDao.getSessions({ collarIds: [1, 9] })).rejects.toBe('unauthorized');
  const [file] = await MotionDao.getFiles();
  await expect(MotionDao.rawSector({ ...file, name: 'ACC_Collar9.bin' }, 0)).rejects.toBe('unauthorized');
  // The false path has no effect, because the file is looked up by its name.
  expect((await MotionDao.rawSector({ ...file, filePath: '/elsewhere' }, 1)).header).toMatchObject({ index: 1 });
});

test('data comes from the stored session, and only from within it', async () => {
  const [session] = await store(NAME, oneRun);
  // The path given here leads nowhere, so samples can only come from the stored row's file. The
  // earlier end narrows the answer to the first minute.
  const { time } = await allSamples({ ...session, binFilePath: '/elsewhere', endDate: '2025-05-01T00:00:59.990Z' });
  expect(time).toHaveLength(60 * 25 - 1);
  // One millisecond before the session's start is already outside.
  await expect(allSamples({ ...session, startDate: '2025-04-30T23:59:59.999Z' })).rejects.toBe('invalid input');
  await expect(allSamples({ ...session, id: 77 })).rejects.toBe('not found');
  await expect(MotionDao.getOffset({ session })).rejects.toBe('invalid input');
});

test("a file's last session takes the file and the calibrations with it; a reader deletes nothing", async () => {
  const sessions = await store(NAME, { runs: [{ sectors: 50 }, { sectors: 50, pause: 9 * DAY }] });
  await calibrate(sessions[1]);
  expect(await MotionDao.deleteSession(sessions[0].id!)).toEqual(SUCCESS);
  // The calibration belongs to the second session, so deleting the first must leave it and the
  // file in place.
  expect(await DrQueryService.getAllCalibrations()).toHaveLength(1);
  expect(await MotionDao.deleteSession(sessions[1].id!)).toEqual(SUCCESS);
  expect(await DrQueryService.getAllCalibrations()).toEqual([]);
  expect(await MotionDao.getFiles()).toEqual([]);
  expect(MotionFileUtil.exists(NAME)).toBe(false);

  const [foreign] = await store('ACC_Collar3.bin', oneRun);
  // The refusal arrives as a result and not as a rejection, unlike that of `getSessions`.
  expect(await MotionDao.deleteSession(foreign.id!)).toEqual(failure('unauthorized'));
  expect(await MotionDao.deleteFile('ACC_Collar3.bin')).toEqual(failure('unauthorized'));
});

test('only the old format takes a sensor range', async () => {
  const [collar] = await store(NAME, oneRun);
  const [old] = await store('ACC_Collar2.bin', { format: 'OLD_FORMAT', ...oneRun });
  expect(await MotionDao.writeSensorRange({ ...collar, sensorRange: 16 })).toEqual(failure('invalid input'));
  expect(await MotionDao.writeSensorRange({ ...old, sensorRange: 16 })).toEqual(SUCCESS);
  // The range is read back through the list, which shows that it was stored and not merely
  // accepted.
  expect(await MotionDao.getSessions({ collarIds: [2] })).toMatchObject([{ sensorRange: 16 }]);
});
