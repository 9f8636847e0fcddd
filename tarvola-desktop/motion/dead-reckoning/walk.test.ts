/*
 * Takes one simulated walk through the whole chain: recordings are written and scanned, a session
 * is added and worked, and its calibration, paths and CSV export are compared with the walk that
 * is known. It is a single long test because each part builds on what the part before has stored,
 * so the order of the blocks matters. Progress callbacks serve as hooks for disturbing an export
 * midway, first by renaming the recordings and then by closing the window.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { DrStatusDto } from '#common/records/motion/dead-reckoning';
import { recalibrateCutoff } from '#desktop/database/entities/motion/refine-keys';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { SimulatedWalk } from '#stand-ins/motion/simulated-walk';
import { CoordinateCalc } from '../library/calc/coordinate.calc';
import { DeadReckoningEndpoint } from '../library/dead-reckoning.endpoint';
import { meanMiss, pointsOf } from '../library/testing/use-walk';
import { renameBin } from '../store/bin-rows';
import { getName, parseName } from '../store/files/file-name';
import { MotionFileUtil } from '../store/files/motion-file.util';
import { MotionDao } from '../store/motion.dao';
import { storeLock } from '../store/store-access';
import { failure, SUCCESS, useMotionStore } from '../store/testing/use-motion-store';
import { DeadReckoningDao } from './dead-reckoning.dao';
import { DrQueryService } from './dr-query.service';
import { formatTime } from './export-rows';
import { addCollar } from './testing/add-collar';

const { home, windows, newFolder } = useMotionStore();
/**
 * Shared by the page and the export, whose points can be compared only at equal resolution.
 */
const resolution = { time: 60_000, distance: 20 };

/** As a device read does. */
async function renameRecordings() {
  for (const name of MotionFileUtil.getFileNamesInDir()) {
    await renameBin(name, getName({ ...parseName(name), readTime: Date.now() + 60_000 }));
  }
}

test('a recorded walk is calibrated, refined, followed and exported', { timeout: 400_000 }, async () => {
  const walk = new SimulatedWalk();
  const fixes = walk.fixes();
  await addCollar(walk.collarId, fixes);
  await walk.write(MotionFileUtil.path());
  await MotionDao.scanFiles();
  expect(await DeadReckoningDao.add((await DeadReckoningDao.get())[0])).toEqual(SUCCESS);

  const [added] = await DeadReckoningDao.get();
  const [{ id }] = added.calibrations;
  // Not awaited yet, so that the next request arrives while the work is running and has to be
  // refused.
  const work = DeadReckoningDao.work(added);
  expect(await DeadReckoningDao.add(added)).toEqual(failure('dead reckoning backend is currently in use'));
  await work;
  const statuses = home.provider.notifications.map(({ args }) => args[0] as DrStatusDto);
  // A set keeps the order of first appearance, so stages that come back, such as refining after
  // the first paths, count once.
  expect([...new Set(statuses.map(({ stage }) => stage))]).toEqual([
    'calibrating',
    'refining',
    'deadReckoning',
    'ready',
  ]);
  expect(statuses.at(-1)?.error).toBeUndefined();

  const { cost = NaN, optimize, sample, dataCount, refineProgress } = (await DrQueryService.getCalibrationById(id))!;
  // Each segment joins two neighbouring fixes, so there is one fewer than there are fixes.
  expect(dataCount).toBe(fixes.length - 1);
  // The expected progress depends on the clock: 100 is reached only once the cutoff has passed.
  expect(refineProgress).toBe(Date.now() > recalibrateCutoff ? 100 : 95);
  expect(cost / optimize!.pathDistance).toBeLessThan(0.03);
  const { accOffset, magOffset } = sample!.offsets[0];
  // The stored offset cancels the walk's own, so it has the opposite sign and the two add up to
  // nearly zero.
  accOffset.forEach((value, axis) => expect(Math.abs(value + walk.accOffset[axis])).toBeLessThan(0.01));
  magOffset.forEach((value, axis) => expect(Math.abs(value + walk.magOffset[axis])).toBeLessThan(0.005));

  const paths = (await DeadReckoningDao.getPaths(id)).map((path) => pointsOf(path));
  expect(meanMiss(walk, paths.flat())).toBeLessThan(3);
  // Path `i` runs from fix `i` to fix `i + 1` and must close onto the latter.
  paths.forEach((points, i) => expect(CoordinateCalc.degDistance(points.at(-1)!, fixes[i + 1])).toBeLessThan(0.1));
  // Given out of order on purpose: the fixes are sorted by time, which leaves two paths, 0 to 10
  // and 10 to 20.
  const thinned = await DeadReckoningDao.getPaths(id, [fixes[20], fixes[0], fixes[10]]);
  expect(thinned).toMatchObject([{ endPosition: fixes[10] }, { endPosition: fixes[20] }]);

  // A request to cancel with nothing under way must not reach the requests that follow.
  DeadReckoningDao.cancel();
  const [session] = await DeadReckoningDao.get();
  // Starts a millisecond after fix 12, inside the segment from 12 to 13, which is still exported
  // whole: the rows must equal the page of twelve segments that ends at fix 24.
  const range = {
    startDate: new Date(Date.parse(fixes[12].acquisitionTime) + 1).toISOString(),
    endDate: fixes[24].acquisitionTime,
  };
  // The names contain the separator, so the header has to come out quoted.
  const columns = ['time', 'type', 'latitude', 'vedba', 'duration'].map((name) => ({
    headerName: `${name};`,
    fieldName: name,
  }));
  const exportCsv = async (span = {}) => {
    const path = (home.provider.choices.savePath = join(newFolder(), 'paths.csv'));
    const result = await DeadReckoningDao.csvExport({ session, columns, separator: ';', resolution, ...span });
    // The file ends with a newline, so the last piece of the split is empty and is dropped.
    return { result, lines: readFileSync(path, 'utf8').split('\n').slice(0, -1) };
  };
  const page = (await DeadReckoningDao.getData(session, 1, resolution, 12)) ?? [];
  const expected = page.flatMap((path) =>
    pointsOf(path, 11).map(({ time, latitude, rest }, i, all) =>
      [formatTime(time), i === all.length - 1 ? 'GPS' : 'EST', latitude.toFixed(6), rest[4].toFixed(3)].join(';'),
    ),
  );
  let renaming: Promise<void> | undefined;
  vi.spyOn(ProgressWindowService, 'progress').mockImplementation((percent) => {
    if (percent === 1) return;
    DeadReckoningEndpoint.clearCache();
    // Starts the renaming once, however often progress is reported, while the cache is cleared
    // each time; the export must still give the rows computed beforehand.
    renaming ??= storeLock.run(renameRecordings);
  });
  const [header, ...rows] = (await exportCsv(range)).lines;
  await renaming;
  expect(page).toHaveLength(12);
  expect(header).toBe('"time;";"type;";"latitude;";"vedba;";"duration;"');
  // Cuts off the last column, duration, which `expected` lacks; the next check looks at it for two
  // rows, empty in the first and with two decimals in the second.
  expect(rows.map((row) => row.replace(/;[^;]*$/, ''))).toEqual(expected);
  expect(rows.slice(0, 2)).toEqual([expect.stringMatching(/;$/), expect.stringMatching(/;\d+\.\d\d$/)]);

  // Replaces the renaming hook: closing the window once progress exceeds 1 cancels the export.
  vi.spyOn(ProgressWindowService, 'progress').mockImplementation((percent) => percent > 1 && windows.at(-1)?.close());
  const { result, lines } = await exportCsv();
  expect(result).toEqual(failure('cancel'));
  expect(lines[1]).toBe(`2025-05-01 00:00:00.000;GPS;${fixes[0].latitude.toFixed(6)};;`);
  // The rows written before the cancel stay in the file: the first fix and the ends of eight
  // segments make nine.
  expect(lines.filter((line) => line.includes('GPS'))).toHaveLength(9);
});
