/*
 * Exercises calibration, accelerometer offsets and the diagnostic sample files against one
 * ten-hour walk supplied by `useWalk`. The walk is calibrated once on loading, and that result,
 * `plain`, serves later tests as the expected outcome, as a source of a ready sample and as a
 * yardstick for costs. The code under test keeps settings and a cancel state at module level, so
 * each test is followed by a reset, and some tests check that a run leaves nothing behind.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { AccOffsetConfig } from '../config/acc-offset.config';
import type { CalibrateSettings } from '../config/calibrate.config';
import { ImportConfig } from '../config/import.config';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { ArrayUtil } from '../foundation/array.util';
import { DegUtil } from '../foundation/deg.util';
import { LogUtil } from '../foundation/log.util';
import { TimeUtil } from '../foundation/time.util';
import { SampleFiles } from '../outputs/sample-files';
import { SampleImportService } from '../surveys/sample-import.service';
import { expectClose } from '../testing/use-motion-files';
import { useWalk } from '../testing/use-walk';
import { withCalibration } from './with-calibration';

const { walk, record, fixes, folder } = await useWalk({ hours: 10 });
const withoutWorkers = { threads: 0, attitude: { enabled: false } };
/**
 * The merge is shallow: a test that passes its own `attitude` replaces the whole object, and
 * `enabled: false` goes with it. `more` overrides parts of the record, such as a session or the
 * sample, but cannot override `config`, which is spread last.
 */
const calibrate = (config: CalibrateSettings = {}, more = {}, positions = fixes) =>
  DeadReckoningEndpoint.calibrate(positions, { ...record, ...more, config: { ...withoutWorkers, ...config } });
const [plain] = await calibrate();

// A cancel request or a mocked logger left over from one test would otherwise reach the next.
afterEach(() => {
  DeadReckoningEndpoint.resetCancel();
  LogUtil.setLogger(undefined);
  vi.restoreAllMocks();
});

test('long spans are cut into windows that share a fix, carry the record along and reuse its sample', async () => {
  // The altered angle marks this sample, so finding it in the results shows that it was passed
  // through and not computed afresh.
  const sample = { ...plain.sample, planeToDownAngle: 9 };
  const locals = [{ time: 0, offset: [1, 1, 1] }];
  // The fixes go in backwards, yet the windows below must come out in ascending time.
  const results = await calibrate({ timeWindow: TimeUtil.hours(6) }, { sample, locals }, fixes.toReversed());
  // The counts add up to 61 for 60 fixes, because the fix where the windows meet belongs to both.
  expect(results).toMatchObject([
    { id: 7, sample, startDate: fixes[0].acquisitionTime, numberOfPositions: 31 },
    { id: 7, sample, startDate: results[0].endDate, endDate: fixes[59].acquisitionTime, numberOfPositions: 30 },
  ]);
  expect(results[0]).not.toHaveProperty('locals');
  expect(results[0].attitude.roll).toMatchObject({ min: -Math.PI, max: Math.PI });
  // A single fix spans no time, so there is no window and no result.
  expect(await calibrate({}, {}, fixes.slice(0, 1))).toEqual([]);
});

test.each([
  { key: 'accSession', late: 1001, error: 'device has no usable acceleration data in database' },
  { key: 'magSession', late: 1001, error: 'device has no usable magnetic field data in database' },
] as const)('fixes from before the $key are refused', async ({ key, late, error }) => {
  // Moves the start of the session to 1001 ms after the first fix.
  const session = { ...record[key], startDate: TimeUtil.addMillies(fixes[0].acquisitionTime, late) };
  // `toBe` compares strictly, so the rejection has to be the bare string and not an Error with
  // that message.
  await expect(calibrate({}, { [key]: session })).rejects.toBe(error);
});

test('a cancel stops the run after its step and leaves none of its settings behind', async () => {
  const lines: string[] = [];
  // The first logged line triggers the cancel, so a second entry in `lines` would mean that the
  // run went on to another step.
  vi.spyOn(LogUtil, 'do').mockImplementation((line) => {
    lines.push(line);
    DeadReckoningEndpoint.cancel();
  });
  await expect(calibrate({ import: { gpsTimeDifference: 500 } })).rejects.toBe('cancel');
  expect(lines).toEqual([expect.stringMatching(/^Sample in \d+ secs$/)]);
  // The run was given 500, so 0 shows that the shared setting was put back even though the run was
  // rejected.
  expect(ImportConfig.gpsTimeDifference).toBe(0);
});

test('paths that are asked for during a run change nothing in it', async () => {
  let isRunning = true;
  let requests = 0;
  const running = calibrate({}).finally(() => (isRunning = false));
  // A time difference of one minute would shift the samples if it leaked into the calibration, and
  // the result would no longer equal `plain`.
  const other = { ...plain, config: { ...plain.config, import: { gpsTimeDifference: 60_000 } } };
  // Each await gives the calibration a chance to proceed, and its `finally` ends the loop.
  for (; isRunning; requests++)
    await DeadReckoningEndpoint.deadReckoningData(fixes.slice(3, 5), fixes, other, { threads: 0 });
  // More than one request shows that the two really overlapped; otherwise the equality below would
  // prove little.
  expect(requests).toBeGreaterThan(1);
  expect(await running).toEqual([plain]);
});

test('the search closes in on the attitudes of walking, level by level', async () => {
  const attitude = { zoom: { count: 1 } };
  const [{ attitude: window, cost }] = await calibrate({ threads: 2, attitude, sample: { threads: 1 } });
  expect(cost).toBeLessThan(plain.cost / 3);
  // Too narrow a window loses steps; only chance decides how far a border stays out in the empty range.
  expect(DegUtil.fromRadian(Math.min(-window.roll.min, window.roll.max))).toBeGreaterThan(5);
  expect(DegUtil.fromRadian(Math.min(-window.pitch.min, window.pitch.max))).toBeGreaterThan(13);

  // With step counts of 0 the search has nothing to try beyond the window it is given, so the same
  // borders and nearly the same cost must come back.
  const [again] = await calibrate(
    { threads: 2, attitude: { roll: { step: { count: 0 } }, pitch: { step: { count: 0 } } } },
    { attitude: window },
  );
  expect(again.attitude.roll).toMatchObject({ min: window.roll.min, max: window.roll.max });
  // Zero digits allow a difference of less than 0.5.
  expect(again.cost).toBeCloseTo(cost, 0);
});

test('local offsets win back a shift of the field that the sample does not know of', async () => {
  const { sample } = plain;
  // Adds 0.015 to the z offset of the sample, so the local offsets should find about -0.015. The
  // bounds below allow 0.007 either way.
  const offsets = sample.offsets.map((known) => ({ ...known, magOffset: XYZCalc.add(known.magOffset, [0, 0, 0.015]) }));
  const config = { threads: 2, local: { enabled: true, time: { window: TimeUtil.hours(2), step: TimeUtil.hours(2) } } };
  // The default makes a result without `locals` fail at the length check instead of throwing on
  // undefined.
  const [{ locals = [] }] = await calibrate(config, { sample: { ...sample, offsets } });
  expect(locals.length).toBeGreaterThan(2);
  expect(locals[0].offset[2]).toBeLessThan(-0.008);
  expect(locals[0].offset[2]).toBeGreaterThan(-0.022);
});

test('fixes at one point, or a field without a usable sample, end with a cost that says so', async () => {
  // Identical coordinates leave no distance between the fixes, and the cost is exactly 0. That
  // differs from the NaN below, where a threshold of 99 leaves no field samples to work with.
  const [still] = await calibrate(
    {},
    {},
    fixes.map((fix) => ({ ...fix, latitude: 49, longitude: 13 })),
  );
  expect(still.cost).toBe(0);
  const [blind] = await calibrate({ sample: { minVedba: { mag: 99 } } });
  expect(blind.cost).toBeNaN();
});

test('accelerometer offsets come window by window, from workers as from this thread', async () => {
  // Windows of 6 hours every 4 hours fit twice into 10 hours: 0 to 6 and 4 to 10.
  const config = { ...AccOffsetConfig, time: { window: TimeUtil.hours(6), step: TimeUtil.hours(4) } };
  const results = await DeadReckoningEndpoint.accOffsets(record.accSession, config);
  expect(results).toHaveLength(2);
  // The result is the correction, so its sign is opposite to the offset built into the walk.
  for (const { xyz } of results) expectClose(XYZCalc.invert(xyz), walk.accOffset, 2);
  expect(await DeadReckoningEndpoint.accOffsets(record.accSession, { ...config, threads: 2 })).toEqual(results);
  // With a threshold of 9 no window yields an offset, and such windows are left out instead of
  // being reported empty.
  expect(await DeadReckoningEndpoint.accOffsets(record.accSession, { ...config, minVedba: { acc: 9 } })).toEqual([]);
});

test('the diagnostic files hold every second acceleration, with and without the calm ones', () => {
  SampleFiles.folder = join(folder, 'diagnostics');
  const start = TimeUtil.fromString(fixes[0].acquisitionTime);
  // `withCalibration` wraps the import, so the first hour is read under the settings of this
  // record.
  const window = withCalibration(record, [], undefined, () => SampleImportService.do(start, start + TimeUtil.hours(1)));
  SampleFiles.clear();
  SampleFiles.rawSample(window, start);
  const lines = (name: string) =>
    readFileSync(join(SampleFiles.folder, `acc_raw_2025-05-01T00-00-00${name}.csv`), 'utf8').split('\n');
  // Even indices only, matching the files, which start with sample 0 and skip every other one.
  const taken = ArrayUtil.index(window.vedba.length).filter((i) => i % 2 === 0);
  expect(readdirSync(SampleFiles.folder)).toHaveLength(4);
  expect(lines('')).toEqual(['x,y,z', ...taken.map((i) => XYZDataCalc.at(window.staticAcc, i).join())]);
  // The 1 counts the header line. A sample exactly at 0.03 still belongs in the filtered file.
  expect(lines('_withMinVedbaFilter')).toHaveLength(1 + taken.filter((i) => window.vedba[i] >= 0.03).length);
});
