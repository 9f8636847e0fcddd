/*
 * Exercises import, export and comparison of recordings through the same entry points, on real
 * files in a temporary store. Imports start from files written outside the motion folder, while
 * exports write to a path chosen beforehand. Refusals are checked by their error text, and
 * successes by the sessions or files that result.
 */
import { readFileSync, statSync, truncateSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { erased } from '#stand-ins/motion/recording';
import { DrQueryService } from '../../dead-reckoning/dr-query.service';
import { MotionFileUtil } from '../files/motion-file.util';
import { MotionDao } from '../motion.dao';
import { MotionHardware } from '../motion.hardware';
import { calibrate, DAY, failure, SUCCESS, useMotionStore } from '../testing/use-motion-store';

const { home, windows, store, outside, importFiles, newFolder } = useMotionStore();
const NAME = 'ACC_Collar1.bin';
const first = { runs: [{ sectors: 100 }] };
const second = { runs: [{ sectors: 128, start: '2025-06-01T00:00:00Z' }] };
/**
 * Ids and paths are left out, because an exported and imported session lies in another file.
 */
const spans = (sessions: MotionSessionDto[]) => sessions.map(({ startDate, endDate }) => [startDate, endDate]);

function exportTo(sessions: MotionSessionDto[]) {
  // The save path must be set before `binExport` starts. The result is handed over as a pending
  // promise, so the path is at hand even when the export fails.
  const path = (home.provider.choices.savePath = join(newFolder(), MotionHardware.getExportName(sessions)));
  return { path, result: MotionDao.binExport(sessions) };
}

// The stored files hold `first` under NAME and `second` under another name. A copy under NAME must
// be longer and begin with the stored bytes, so 50 sectors fail, and so do 200 with another start.
// Under a new name, `second` is refused as a file, but with 64 erased sectors added only its
// sessions give it away. The size of 1000 fails because it is no multiple of 512.
test.each([
  { name: NAME, recording: first, error: 'file already exists' },
  { name: NAME, recording: { runs: [{ sectors: 50 }] }, error: 'file already exists' },
  { name: NAME, recording: { runs: [{ sectors: 200, start: '2025-07-01T00:00:00Z' }] }, error: 'file already exists' },
  { name: 'ACC_Collar1_20250101000000.bin', recording: second, error: 'file already exists' },
  { name: 'ACC_Collar1_20250101000000.bin', recording: first, error: 'session already exists' },
  {
    name: 'ACC_Collar1_20250101000000.bin',
    recording: { runs: [...second.runs, erased(64)] },
    error: 'session already exists',
  },
  { name: 'ACC_Collar1_20250101000000.bin', recording: { runs: [erased(64)] }, error: 'no sessions found' },
  { name: 'ACC_Collar9.bin', recording: first, error: '9 unauthorized' },
  { name: 'ACC_Collar2.bin', recording: first, size: 1000, error: 'wrong filesize' },
])('importing $name fails with "$error" and changes nothing', async ({ name, recording, size, error }) => {
  await calibrate((await store(NAME, first))[0]);
  await store('ACC_Collar1.binv2', second);
  // The stored bytes and calibrations are compared too, since a refused import could leave the
  // file list intact and still damage either.
  const state = async () => [
    MotionFileUtil.getFileNamesInDir(),
    readFileSync(MotionFileUtil.path(NAME), 'hex'),
    await MotionDao.getSessions(),
    await DrQueryService.getAllCalibrations(),
  ];
  const before = await state();
  const path = await outside(name, recording);
  if (size) truncateSync(path, size);
  expect(await importFiles(path)).toEqual(failure(`Error importing file ${name}: ${error}`));
  expect(await state()).toEqual(before);
});

test('a longer copy replaces a stored file, during a scan and after a file that fails', async () => {
  await store(NAME, first);
  // The first path is the stored file itself, which is refused because it does not go on beyond
  // its own end. The second holds the same 100 sectors followed by 128 more, so it may take the
  // stored file's place.
  const files = [MotionFileUtil.path(NAME), await outside(NAME, { runs: [...first.runs, ...second.runs] })];
  const [, result] = await Promise.all([MotionDao.scanFiles(), importFiles(...files)]);
  expect(result).toEqual(failure(`Error importing file ${NAME}: file already exists`));
  // The failure of the first file does not stop the second: sectors 0 to 99 are still there, and
  // the later run has joined them.
  expect(await MotionDao.getSessions()).toMatchObject([{ endSector: 99 }, { startDate: '2025-06-01T00:00:00.000Z' }]);
});

test.each(['COLLAR', 'MOTION'] as const)('exported %s sessions come back the same', async (format) => {
  // The long pause makes each run a session of its own, so the middle two can be exported without
  // their neighbours.
  const run = { sectors: 50, pause: 9 * DAY };
  const [, b, c] = await store(NAME, { format, runs: [run, run, run, run] });
  const { path, result } = exportTo([c, b]);
  expect(await result).toEqual(SUCCESS);
  expect(path).toMatch(/ACC_Collar1_\d{14}x\.bin$/);
  // Two sessions of 50 sectors make 100; the MOTION format adds one sector for its header, which
  // gives 101 * 512 = 51712 bytes.
  expect(statSync(path).size).toBe((format === 'MOTION' ? 101 : 100) * 512);
  expect(await MotionDao.binExport([b])).toEqual(failure('file already exists'));

  // The original has to go first, or the import would be refused because all its sessions are
  // already known.
  await MotionDao.deleteFile(NAME);
  expect(await importFiles(path)).toEqual(SUCCESS);
  // The sessions were exported as c, b and come back in order of time.
  expect(spans(await MotionDao.getSessions())).toEqual(spans([b, c]));
});

test('an export takes the sessions of one file, and stops when its window is closed', async () => {
  const long = await store(NAME, { runs: [{ sectors: 100_100, repeatEvery: 8 }] });
  expect(long).toHaveLength(1);
  const other = await store('ACC_Collar1.binv2', second);
  expect(await exportTo([...long, ...other]).result).toEqual(failure('invalid session group'));

  // The window closes at the first progress report, after 100,000 of the 100,100 sectors have been
  // written. The partial file stays on disk.
  vi.spyOn(ProgressWindowService, 'progress').mockImplementation(() => windows[0].close());
  const { path, result } = exportTo(long);
  expect(await result).toEqual(failure('cancel'));
  expect(statSync(path).size).toBe(100_000 * 512);
});

test('files are compared by their first time, their length and their last time', async () => {
  await store(NAME, first);
  await store('ACC_Collar1.binv2', { runs: [{ sectors: 150 }] });
  const [short, long] = (await MotionDao.getFiles()).sort((a, b) => a.numberOfSectors - b.numberOfSectors);
  // Both recordings start together, with 100 and 150 sectors. The longer one is a superset because
  // its time at sector index 99 is the shorter one's last. A last time of 5 matches none of the
  // indexes tried, hence DIFFERENT. A count of 101 is within the tolerance of one.
  expect([
    MotionHardware.compareBin(short, long),
    MotionHardware.compareBin(long, short),
    MotionHardware.compareBin(short, { ...short, numberOfSectors: 101 }),
    MotionHardware.compareBin(long, { ...short, latestSectorTime: 5 }),
    MotionHardware.compareBin(short, { ...long, firstTimestamp: 5 }),
  ]).toEqual(['SUBSET', 'SUPERSET', 'IDENTICAL', 'DIFFERENT', 'DIFFERENT']);
});
