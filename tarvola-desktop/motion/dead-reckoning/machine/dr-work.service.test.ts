/*
 * Runs whole dead reckoning jobs through DeadReckoningDao against a motion store with recordings
 * and fixes, while the numerical library is replaced by fakes. A test usually prepares a collar,
 * chooses a cost function that makes certain trials win, lets work run, and then compares the
 * stored calibrations and the status. The fakes keep two habits of the library that the runs
 * depend on: they stop when a cancel is pending, and they fail when a recording is gone. Hooks in
 * the fakes let a test cancel, rename or delete in the middle of a run.
 */
import { accessSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { recalibrateCutoff } from '#desktop/database/entities/motion/refine-keys';
import { DrCalibrationEntity } from '#desktop/database/entities/motion/dr-calibration.entity';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { hour } from '#desktop/database/testing/seed';
import { Lib } from '#desktop/support/lib';
import type { CalibrationRecord } from '../../library/calibration/calibration-result';
import { type CalibrateSettings, UserCalibrateConfig } from '../../library/config/calibrate.config';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { CancelUtil } from '../../library/foundation/cancel.util';
import { DegUtil } from '../../library/foundation/deg.util';
import { PositionHelpService } from '../../library/positions/position-help.service';
import { MotionFileUtil } from '../../store/files/motion-file.util';
import { failure, SUCCESS, useMotionStore } from '../../store/testing/use-motion-store';
import { DeadReckoningDao } from '../dead-reckoning.dao';
import { DrQueryService } from '../dr-query.service';
import { formatTime } from '../export-rows';
import { addCollar } from '../testing/add-collar';
import { DrStateService } from './dr-state.service';

const { home, newFolder, store } = useMotionStore();
const COLLAR = 50;
const session = async () => (await DeadReckoningDao.get())[0];
/**
 * Reads the calibrations of the first session again by id, so that a test checks what was stored
 * and not what a run holds in memory. It gives an empty list when the session has none.
 */
const stored = async () =>
  Promise.all((await session()).calibrations.map(async ({ id }) => (await DrQueryService.getCalibrationById(id))!));

/** The library's part is played by a cost that the test chooses, and by empty paths. */
let costOf: (config: typeof UserCalibrateConfig) => number;
/**
 * Called for each batch of segments, after the cancel check. A cancel made here therefore lets the
 * present batch finish and stops the work at a later check.
 */
let afterBatch: () => void;

/**
 * The cancel check and the file access come before the cost is asked for. A cost function that
 * cancels, renames or deletes thus still completes its own trial, and the next trial meets the
 * consequence.
 */
async function fakeCalibrate(fixes: DrPositionDto[], record: CalibrationRecord) {
  CancelUtil.check();
  accessSync(record.accSession.binFilePath);
  // The merge is shallow: a section that the record brings replaces the default section whole, so
  // it has to be complete for the cost functions that read into it.
  const config = { ...structuredClone(UserCalibrateConfig), ...record.config } as typeof UserCalibrateConfig;
  // The fixes of one calibration must stay in one piece. A record with a long gap has to bring a
  // time window that does not split them.
  expect(PositionHelpService.split(PositionHelpService.to_(fixes), config.timeWindow)).toHaveLength(1);
  // Offsets exist only while the setting is on, which lets a test see whether old ones linger
  // after it is switched off.
  const locals = config.local.enabled ? [{ time: 0, offset: [0, 0, 0] }] : undefined;
  return [{ config, cost: costOf(config), sample: {}, attitude: {}, ...(locals && { locals }) }];
}

async function fakeSegments(fixes: DrPositionDto[]) {
  CancelUtil.check();
  afterBatch();
  const [time, distance, dataCount] = [new Float64Array(1), new Float32Array(1), new Int32Array(1)];
  const entries = { time, distance, dataCount, pathVector: [time, time], stats: {} };
  // Segment i runs from fix i to fix i + 1, so n fixes give n - 1 segments, the count that the
  // generating loop insists on.
  return fixes.slice(1).map((endPosition, i) => ({ ...entries, startPosition: fixes[i], endPosition }));
}

async function prepare(days: number[]): Promise<void> {
  await addCollar(
    COLLAR,
    days.map((day) => ({ acquisitionTime: hour(24 * day), latitude: 52, longitude: 13 })),
  );
  // Both recordings start an hour before the first fix. At the 165 and 83 seconds per sector that
  // storeDays reckons with, they last about 76 days, beyond the latest fix used here, on day 61.
  const run = { start: hour(-1), sampleRate: 1, repeatEvery: 4 };
  await store(`ACC_Collar${COLLAR}.bin`, { runs: [{ ...run, sectors: 40_000 }] });
  await store(`MAG_Collar${COLLAR}.bin`, { dataType: 'MAG', runs: [{ ...run, sectors: 80_000 }] });
  expect(await DeadReckoningDao.add(await session())).toEqual(SUCCESS);
}

const daily = (count: number) => Array.from({ length: count }, (_, day) => day);

beforeEach(() => {
  // The clock stands still just after the cutoff, so a recalibration made in a run does not count
  // as outdated. A test that needs the other case sets the clock itself.
  vi.spyOn(Date, 'now').mockReturnValue(recalibrateCutoff + 1);
  costOf = () => 10;
  afterBatch = () => undefined;
  vi.spyOn(DeadReckoningEndpoint, 'calibrate').mockImplementation(fakeCalibrate as never);
  vi.spyOn(DeadReckoningEndpoint, 'deadReckoningData').mockImplementation(fakeSegments as never);
  // The cost is the distance of the largest angle from 3 degrees. It is 0 at exactly that angle,
  // which makes 3 degrees the correction that a search should end with.
  vi.spyOn(DeadReckoningEndpoint, 'cost2').mockImplementation(async (_, __, ___, ____, config) => {
    const cost = Math.abs((config?.correct?.angle?.max ?? 0) - DegUtil.toRadian(3));
    return { cost, costs: [cost] };
  });
});

// The 43 fixes of days 0 to 42 make two calibrations that meet at day 21. A deployment from day 10
// cuts through the first of them and is refused, and so is the full period once the deployment is
// stored. From day 21 the periods share just one fix, so both can be added, with 21 segments on
// either side.
test('a period that overlaps the stored calibrations is refused, and one that adjoins them is added', async () => {
  await prepare(daily(43));
  const listed = await session();
  const addDeployed = (day: number) => {
    const deployment = { id: 1, animalId: 1, collarId: COLLAR, startDate: hour(day * 24) };
    return DeadReckoningDao.add({ ...listed, deployment }, true);
  };
  const refused = failure('the session already has calibrations for another period, clear them first');
  expect(await addDeployed(10)).toEqual(refused);
  expect((await session()).calibrations).toEqual(listed.calibrations);

  await DeadReckoningDao.delete(listed);
  expect(await addDeployed(10)).toEqual(SUCCESS);
  expect(await DeadReckoningDao.add(listed)).toEqual(refused);

  await DeadReckoningDao.delete(await session());
  expect([await addDeployed(21), await DeadReckoningDao.add(listed)]).toEqual([SUCCESS, SUCCESS]);
  await DeadReckoningDao.work(await session());
  expect(await stored()).toMatchObject([{ dataCount: 21 }, { dataCount: 21 }]);
});

test('sessions are listed, cut at a shared fix, added once and deleted', async () => {
  await prepare(daily(43));
  // The session was already added by prepare. A second time must not double its calibrations.
  await DeadReckoningDao.add(await session());
  const listed = await session();
  expect(listed).toMatchObject({ numberOfPositions: 43, startDate: hour(0), endDate: hour(42 * 24) });
  // The fix of day 21 ends the first calibration and starts the second, so 22 + 22 fixes cover 43,
  // and no segment is lost at the cut.
  expect(listed.calibrations).toMatchObject([
    { numberOfPositions: 22, endDate: hour(21 * 24) },
    { numberOfPositions: 22, startDate: hour(21 * 24) },
  ]);
  // From day 38 on, only the five fixes of days 38 to 42 are left.
  const deployment = { id: 1, animalId: 1, collarId: COLLAR, startDate: hour(38 * 24) };
  expect(await DeadReckoningDao.add({ ...listed, deployment }, true)).toEqual(failure('not enough positions'));
  expect(await DeadReckoningDao.add({ ...listed, collarId: 3 })).toEqual(failure('unauthorized'));
  expect(await DeadReckoningDao.add({ ...listed, collarId: 1 })).toEqual(
    failure('device does not have the required sensors'),
  );
  expect(await DeadReckoningDao.delete(listed)).toEqual(SUCCESS);
  expect(await stored()).toEqual([]);

  // The fixes lie at latitude 52, on the northern edge of this window, and the session stays
  // listed. With the edge at 53 they lie inside, and it goes.
  Lib.motionConfig.exclusionWindow = { south: 51, north: 52, west: 12, east: 14 };
  expect(await DeadReckoningDao.get()).toHaveLength(1);
  Lib.motionConfig.exclusionWindow.north = 53;
  expect(await DeadReckoningDao.get()).toEqual([]);
});

test('a longer recording takes over the calibrations of one that it holds', async () => {
  await prepare(daily(6));
  const { calibrations } = await session();
  // It starts two days before the first fix and lasts about 80 days, so it encloses the earlier
  // recording at both ends.
  const run = { start: hour(-48), sampleRate: 1, repeatEvery: 4 };
  await store(`ACC_Collar${COLLAR}_20240301000000.bin`, { runs: [{ ...run, sectors: 42_000 }] });
  await store(`MAG_Collar${COLLAR}_20240301000000.bin`, { dataType: 'MAG', runs: [{ ...run, sectors: 84_000 }] });
  expect(await DeadReckoningDao.get()).toMatchObject([{ accSession: { startDate: hour(-48) }, calibrations }]);
  await DeadReckoningDao.delete(await session());
  // Asks for all calibrations and not just those of the listed session, so one that had lost its
  // session would show up here.
  expect(await DrQueryService.getAllCalibrations()).toEqual([]);
});

const sixHourly = Array.from({ length: 40 }, (_, index) => ({
  acquisitionTime: hour(6 * index),
  latitude: 52,
  longitude: 13,
}));

/** A recording of one sensor, in days. */
function storeDays(dataType: MotionDataType, from: number, to: number, readTime = '') {
  // Turns the length in days into sectors, at 165 seconds for ACC and 83 for MAG: six days of ACC
  // are 518400 / 165, rounded to 3142.
  const sectors = Math.round(((to - from) * 86_400) / (dataType === 'ACC' ? 165 : 83));
  const run = { start: hour(24 * from), sampleRate: 1, repeatEvery: 4, sectors };
  return store(`${dataType}_Collar${COLLAR}${readTime}.bin`, { dataType, runs: [run] });
}

async function storeBoth(from: number, to: number, readTime: string) {
  for (const dataType of ['ACC', 'MAG'] as const) await storeDays(dataType, from, to, readTime);
}

// A session needs both sensors, and MAG covers days 3 to 8. In the first case the common time
// grows from days 3 to 6 into days 3 to 8. In the second it stays the same, but comes from another
// ACC recording.
test.each([
  { acc: [0, 6], next: [2, 8] },
  { acc: [0, 8], next: [3, 8] },
])('the calibrations of sensors that began apart stay in view after another import: %o', async ({ acc, next }) => {
  await addCollar(COLLAR, sixHourly);
  await storeDays('ACC', acc[0], acc[1], '_20240302000000');
  await storeDays('MAG', 3, 8);
  await DeadReckoningDao.add(await session());
  const { calibrations } = await session();
  expect(calibrations).toHaveLength(1);
  await storeDays('ACC', next[0], next[1], '_20240301000000');
  expect(await DeadReckoningDao.get()).toMatchObject([{ calibrations: calibrations.map(({ id }) => ({ id })) }]);
});

test('a calibration whose time lies in two sessions belongs to one, and stays when the other is cleared', async () => {
  await addCollar(COLLAR, sixHourly);
  await storeBoth(3, 5, '_20240301000000');
  await DeadReckoningDao.add(await session());
  await storeBoth(0, 6, '_20240302000000');
  await storeBoth(2, 8, '_20240303000000');
  const listed = await DeadReckoningDao.get();
  // Days 3 to 5 lie within both longer recordings, yet the calibration is listed once. Clearing
  // the session that does not list it must leave it alone.
  expect(listed.map(({ calibrations }) => calibrations.length)).toEqual([1, 0]);
  await DeadReckoningDao.delete(listed[1]);
  expect(await DeadReckoningDao.get()).toEqual(listed);
});

test('calibrations that a longer recording brings together are worked on, and exported with each fix once', async () => {
  await addCollar(COLLAR, sixHourly);
  const parts = [
    [0, 3],
    [2, 5],
    [6, 8],
  ];
  for (const [index, [from, to]] of parts.entries()) {
    // After each import the list has one session more, and the index picks the new one.
    await storeBoth(from, to, `_2024030${index + 1}000000`);
    await DeadReckoningDao.add((await DeadReckoningDao.get())[index]);
  }
  // Taken before the long recording arrives, so it still describes a session with a single
  // calibration.
  const [first] = await DeadReckoningDao.get();
  await storeBoth(0, 9, '_20240304000000');
  await DeadReckoningDao.work(await session());
  const merged = await session();
  expect(merged.calibrations.map(({ refineProgress }) => refineProgress)).toEqual([100, 100, 100]);

  vi.spyOn(DeadReckoningEndpoint, 'correct').mockImplementation(async (fixes) => ({
    collarId: COLLAR,
    bin: fixes.slice(1).map((endPosition, index) => {
      const point = new Float64Array(11);
      // The fix time goes into the third number of the point, and the numbers are handed over as
      // raw bytes, the form that the export reads.
      point[2] = Date.parse(endPosition.acquisitionTime);
      return { calibrationId: 1, startPosition: fixes[index], endPosition, coordinates: new Uint8Array(point.buffer) };
    }),
  }));
  const path = (home.provider.choices.savePath = join(newFolder(), 'paths.csv'));
  const columns = ['time', 'duration'].map((name) => ({ headerName: name, fieldName: name }));
  const resolution = { time: 60_000, distance: 20 };
  expect(await DeadReckoningDao.csvExport({ session: merged, columns, separator: ';', resolution })).toEqual(SUCCESS);
  const [, ...rows] = readFileSync(path, 'utf8').trim().split('\n');
  // Fixes 8 to 11 lie in both of the first two recordings and must give one row each. Fixes 20 to
  // 23 lie in the gap before day 6. Durations are the six hours since the previous fix, 21600
  // seconds, and stay empty at 0 and 24, where a path begins.
  expect(rows).toEqual(
    [...Array(20).keys(), ...Array.from({ length: 8 }, (_, index) => 24 + index)].map(
      (index) => `${formatTime(Date.parse(hour(6 * index)))};${index % 24 ? '21600.00' : ''}`,
    ),
  );

  // The user may have been asked before the recording came.
  await DeadReckoningDao.delete(first);
  // Deleting by the old session removes the one calibration that it knew and spares the two that
  // have joined since.
  expect((await session()).calibrations).toEqual(merged.calibrations.slice(1));
});

test('runs that are cancelled again and again find the best settings, and repeat nothing', async () => {
  await prepare(daily(43));
  let calls = 0;
  // The counter runs on across the runs and counts both trials and batches, so the cancels fall on
  // changing steps.
  const sometimesCancel = () => ++calls % 7 === 0 && DeadReckoningDao.cancel();
  afterBatch = sometimesCancel;
  costOf = ({ process, sample }) => {
    sometimesCancel();
    return 10 + Math.abs(process.movingTimeWindow.heading - 640) + sample.minVedba.acc;
  };
  // The same old session is passed to all the runs. They can progress only because a run reads the
  // stored calibrations again at its start.
  const outdated = await session();
  for (let run = 0; run < 30; run++) {
    await DeadReckoningDao.work(outdated);
    expect(DeadReckoningDao.status()).toEqual({
      stage: 'ready',
      session: expect.anything(),
      calibrationId: expect.any(Number),
    });
  }

  const [first, second] = await stored();
  const correctionConfig = {
    correct: { angle: { enabled: true, max: DegUtil.toRadian(3) }, velocitor: { enabled: false } },
  };
  const config: CalibrateSettings = { process: { movingTimeWindow: { heading: 640 } }, timeWindow: 30 * 86_400_000 };
  for (const it of [first, second]) {
    expect(it).toMatchObject({ cost: 10, cost2: 0, config, correctionConfig, dataCount: 21, refineProgress: 100 });
    // The heading starts at 760. The first step, to 820, raises the cost, so the direction turns:
    // 700 and 640 improve, 580 does not, and the key is done. A repeated or lost trial after a
    // cancel would change this list.
    expect(it.refineSteps.filter(({ key }) => key.endsWith('heading')).map(({ value }) => value)).toEqual([
      820, 700, 640, 580,
    ]);
  }
  // Keeps the trials without a step, which set a value outright instead of moving it up or down.
  const fixedTrials = (it: typeof first) =>
    it.refineSteps.filter(({ step }) => !step).map(({ key, value }) => `${key} ${Number(value).toFixed(2)}`);
  const last = ['local.enabled 1.00', 'attitude.enabled 1.00', 'sample.powerCycle.enable 1.00', 'local.enabled 1.00'];
  expect(fixedTrials(first)).toEqual([
    last[2],
    'sample.minVedba.acc 0.00',
    'attitude.roll.max 0.11',
    'optimize.velocitor.step.size 0.04',
    ...last,
  ]);
  // This cost favours 0 for minVedba.acc. The first calibration tries that value. The second tries
  // 0.03 and still ends at a cost of 10, so that trial was not kept.
  expect(fixedTrials(second)).toEqual([last[2], 'sample.minVedba.acc 0.03', ...last]);
  const starts = (await DrQueryService.getData(second.id)).map(({ startPosition }) => startPosition.acquisitionTime);
  // Days 21 to 41 in order, each once: a run that was cancelled between batches went on at the
  // stored count, with no segment doubled or skipped.
  expect(starts).toEqual(daily(21).map((day) => hour(24 * (21 + day))));
});

test('a run ends with a clock before the cutoff, a long gap, and a calibration of two fixes', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(recalibrateCutoff - 1);
  await prepare([0, 1, 2, 3, 4, 60, 61]);
  await DeadReckoningDao.work(await session());
  expect(DeadReckoningDao.status().error).toBeUndefined();
  const [long, short] = await stored();
  // The long calibration spans the gap from day 4 to day 60. Its recalibration still counts as
  // outdated, hence 95 and not 100, but recalibratedIds keeps the run from doing it again without
  // end.
  expect(long).toMatchObject({ endDate: hour(60 * 24), numberOfPositions: 6, dataCount: 5, refineProgress: 95 });
  expect(long.refineSteps.filter(({ key }) => key === 'attitude.enabled')).toHaveLength(2);
  // Two fixes leave no cost2, yet a correction with the angle switched off is stored. That is what
  // marks the calibration as complete, so the run can end.
  expect(short).toMatchObject({ dataCount: 1, correctionConfig: { correct: { angle: { enabled: false } } } });
  expect(short.cost2).toBeUndefined();
});

test('local offsets go when a kept trial switches them off', async () => {
  await prepare(daily(6));
  // They help only until the first round has moved the heading window.
  costOf = ({ local, process }) =>
    process.movingTimeWindow.heading === 760 ? 10 - Number(local.enabled) : 5 + Number(local.enabled);
  await DeadReckoningDao.work(await session());
  const [{ refineSteps, locals }] = await stored();
  expect(refineSteps.filter(({ key }) => key === 'local.enabled').map(({ didImprove }) => didImprove)).toEqual([
    true,
    true,
  ]);
  expect(locals).toBeUndefined();
});

test.each([0, NaN])('a cost of %d is not stored and ends the run', async (cost) => {
  await prepare(daily(6));
  costOf = () => cost;
  await DeadReckoningDao.work(await session());
  expect(DeadReckoningDao.status()).toMatchObject({
    stage: 'ready',
    error: `invalid calibration: the cost is ${cost}`,
  });
  // The rejected result must leave no settings behind, or a later run would build on them.
  expect((await stored())[0].config).toBeUndefined();
});

test('a logout, which cancels the run and ends its workers, leaves no error behind', async () => {
  await prepare(daily(6));
  costOf = () => {
    DeadReckoningDao.cancel();
    // The failure is not the cancel error itself. It is kept out of the status because a cancel is
    // pending when it arrives.
    throw 'thread error: worker terminated';
  };
  await DeadReckoningDao.work(await session());
  expect(DeadReckoningDao.status()).toMatchObject({ stage: 'ready' });
  // Checked apart, since a partial match on the stage would not notice an extra error.
  expect(DeadReckoningDao.status().error).toBeUndefined();
});

test('a run goes on when its recording gets another name, and ends when that has gone', async () => {
  await prepare(daily(6));
  const names = [`ACC_Collar${COLLAR}.bin`, `ACC_Collar${COLLAR}_20260101000000.bin`];
  let trials = 0;
  costOf = () => {
    // The third trial has already opened the old name. The next one fails on it, the store is
    // scanned again, and the step is repeated under the new name.
    if (++trials === 3) MotionFileUtil.rename(names[0], names[1]);
    return 10;
  };
  await DeadReckoningDao.work(await session());
  expect(DeadReckoningDao.status().error).toBeUndefined();
  expect(await stored()).toMatchObject([{ refineProgress: 100, dataCount: 5 }]);

  // Adding the session anew gives a calibration without trials, so that the second run calibrates
  // again and meets the missing file.
  await DeadReckoningDao.delete(await session());
  await DeadReckoningDao.add(await session());
  costOf = () => {
    MotionFileUtil.delete(names[1]);
    return 10;
  };
  await DeadReckoningDao.work(await session());
  const error = 'the recording that this path is made from is not in the motion folder';
  expect(DeadReckoningDao.status()).toMatchObject({ stage: 'ready', error });
});

test('an unfinished calibration that does not know its fixes takes those that are there', async () => {
  await prepare(daily(6));
  costOf = () => {
    // Cancels during the third trial, which is still recorded. Three steps are therefore stored
    // when the run stops.
    if (DrStateService.refineSteps().length === 2) DeadReckoningDao.cancel();
    return 10;
  };
  await DeadReckoningDao.work(await session());
  const [{ id, refineSteps }] = await stored();
  await UpdateQuery.byId(DrCalibrationEntity, { fixTimesJson: null }, id);
  // A seventh fix, five hours after the first. As the record no longer knows its fixes, the next
  // run takes all seven and makes six segments, while the three recorded steps stay.
  await addCollar(COLLAR, [{ acquisitionTime: hour(5), latitude: 52, longitude: 13 }]);
  expect(refineSteps).toHaveLength(3);
  costOf = () => 10;
  await DeadReckoningDao.work(await session());
  const [after] = await stored();
  expect(after).toMatchObject({ numberOfPositions: 7, dataCount: 6, fixTimes: { length: 7 } });
  expect(after.refineSteps.slice(0, 3)).toEqual(refineSteps);
});

test('fixes that come later belong to no calibration, and a fix that has gone stops the run', async () => {
  await prepare(daily(6));
  costOf = () => {
    DeadReckoningDao.cancel();
    return 10;
  };
  await DeadReckoningDao.work(await session());
  await addCollar(COLLAR, [{ acquisitionTime: hour(5), latitude: 52, longitude: 13 }]);
  costOf = () => 10;
  await DeadReckoningDao.work(await session());
  expect(DeadReckoningDao.status().error).toBeUndefined();
  const [{ id, dataCount }] = await stored();
  // The fix at hour 5 came after the calibration had noted its fixes, so there are still five
  // segments between the original six.
  expect(dataCount).toBe(5);
  const correct = vi.spyOn(DeadReckoningEndpoint, 'correct').mockResolvedValue({ collarId: COLLAR });
  await DeadReckoningDao.getPaths(id, await DeadReckoningDao.getPositions(await session()));
  // The library gets the segments of days 0 to 4, and none that starts at the later fix.
  expect(correct.mock.calls.map(([fixes]) => fixes[0].acquisitionTime)).toEqual(daily(5).map((day) => hour(24 * day)));

  const listed = await session();
  await DeleteQuery.all(PositionEntity);
  // The fixes are counted while the run is being set up, so the mismatch rejects the call before
  // anything is generated.
  await expect(DeadReckoningDao.generate(listed)).rejects.toBe('unexpected position count 0!=6');
});
