/*
 * Runs the whole reconstruction on a simulated walk of ten hours whose true path is known. One
 * calibration and one set of uncorrected paths are made up front, and most tests compare their own
 * result with these. They cover how entries are closed, how chunks are cached and shared between
 * requests, and what erased parts of a recording do to the paths. Tests that need a damaged
 * recording write a changed copy beside the original, which the others go on reading.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { BasicCalc } from '../calc/basic.calc';
import { CoordinateCalc } from '../calc/coordinate.calc';
import type { CalibrateSettings } from '../config/calibrate.config';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { DegUtil } from '../foundation/deg.util';
import { TimeUtil } from '../foundation/time.util';
import { ProcessImportService } from '../process/process-import.service';
import { meanMiss, pointsOf, useWalk } from '../testing/use-walk';

const { walk, record, fixes } = await useWalk({ hours: 10 });
const config = { threads: 0, attitude: { roll: { step: { count: 0 } }, pitch: { step: { count: 0 } } } };
const [calibration] = await DeadReckoningEndpoint.calibrate(fixes, { ...record, config });
const here = { threads: 0 };
/**
 * The reference for the tests below, so none of them may change it. It has 59 segments of ten
 * minutes.
 */
const raw = await DeadReckoningEndpoint.deadReckoningData(fixes, fixes, calibration, here);

test('entries close at 6 m, after 4 minutes and at the fix, and hold every sample across chunks', () => {
  for (const { time, distance, dataCount, startPosition, endPosition } of raw) {
    // The last entry closes at the fix, however short it is, and is therefore left out of the
    // limits below.
    expect(time.at(-1)).toBe(endPosition.time);
    // Ten minutes at 10 Hz are 6000 samples; one may fall to either side of a fix.
    expect(Math.abs(BasicCalc.sum(dataCount) - 6000)).toBeLessThanOrEqual(1);
    time.subarray(0, -1).forEach((end, i) => {
      const duration = end - (i > 0 ? time[i - 1] : startPosition.time);
      expect(distance[i] >= 6 || duration >= TimeUtil.minutes(4)).toBe(true);
      // An entry can only close at a sample, so it may overshoot either limit a little.
      expect(distance[i] < 6.5 && duration < TimeUtil.minutes(4) + 201).toBe(true);
    });
  }
});

test('a batch is served from the chunks that the one before looked ahead for, until the settings change', async () => {
  DeadReckoningEndpoint.clearCache();
  // Asks for the first segment only, but with three threads further chunks are computed ahead and
  // cached.
  await DeadReckoningEndpoint.deadReckoningData(fixes.slice(0, 2), fixes, calibration, { threads: 3 });
  // Set up after the first request, so only reads by the later batches are counted. Those run
  // without workers, where the spy can see them.
  const readChunk = vi.spyOn(ProcessImportService, 'readChunk');
  const batch = (settings = {}) =>
    DeadReckoningEndpoint.deadReckoningData(fixes.slice(8, 17), fixes, calibration, { ...here, ...settings });
  expect(await batch()).toEqual(raw.slice(8, 16));
  // The resolution is applied when cached chunks are joined into entries, so changing it needs no
  // new read.
  await batch({ resolution: { distance: 1 } });
  expect(readChunk).not.toHaveBeenCalled();
  // Statistics change what a chunk has to hold, so the cached ones no longer serve and the two
  // that cover this batch are read again.
  await batch({ stats: { enabled: true } });
  expect(readChunk).toHaveBeenCalledTimes(2);
  readChunk.mockRestore();
});

test('a call with more chunks than are held at a time gives the paths of calls for one segment each', async () => {
  // Small chunks make one request need many of them, so that some are dropped while later segments
  // are still to come.
  const small = { ...calibration, config: { ...calibration.config, import: { sectorAmount: 30 } } };
  const generate = (run: typeof fixes) => DeadReckoningEndpoint.deadReckoningData(run, fixes, small, here);
  const single = [];
  // Each pair of neighbouring fixes is a request of its own, awaited before the next one starts.
  for (let i = 1; i < fixes.length; i++) single.push(...(await generate(fixes.slice(i - 1, i + 1))));
  expect(await generate(fixes)).toEqual(single);
});

test('overlapping requests with different settings each get their own answer', async () => {
  // With an empty cache both requests have to wait for workers, so that they really overlap.
  DeadReckoningEndpoint.clearCache();
  const faster = {
    ...calibration,
    optimize: { ...calibration.optimize, velocitors: calibration.optimize.velocitors.map((factor) => 2 * factor) },
  };
  const [first, second] = await Promise.all(
    [calibration, faster].map((used) => DeadReckoningEndpoint.deadReckoningData(fixes, fixes, used, { threads: 2 })),
  );
  expect(first).toEqual(raw);
  // Doubled velocitors must double the distance; chunks taken from the other request would give
  // the same distance instead.
  expect(BasicCalc.sum(second[0].distance)).toBeCloseTo(2 * BasicCalc.sum(raw[0].distance), 1);
});

test('one call on workers gives the paths of the true walk, with their statistics', async () => {
  const settings = { threads: 2, stats: { enabled: true }, output: { result: true } };
  const { bin = [], result = [] } = await DeadReckoningEndpoint.deadReckoning(fixes, calibration, settings);
  expect(bin).toHaveLength(fixes.length - 1);
  const points = bin.flatMap((path) => pointsOf(path, 11));
  expect(meanMiss(walk, points)).toBeLessThan(4);
  // The heading is that of the path's own steps.
  const turns = points.slice(1).flatMap((point, i) => {
    // `points` is shifted by one against the loop, so `points[i]` is the point before `point`.
    const [from, to] = [points[i], point].map(CoordinateCalc.fromDeg);
    const turn = point.rest[5] - DegUtil.fromRadian(CoordinateCalc.headingAngle(from, to));
    // Brings the difference into the range from -180 to 180: 350 becomes 890, then 170, then -10.
    // Steps of up to 5 m are skipped, as their direction is too uncertain.
    return point.rest[0] > 5 ? [Math.abs(((turn + 540) % 360) - 180)] : [];
  });
  expect(BasicCalc.median(turns)).toBeLessThan(2);
  // Entries at rest would pull the medians towards zero.
  const walking = points.map(({ rest }) => rest).filter(([, speed]) => speed > 0.5);
  const [distance, speed, roll, pitch, vedba] = [0, 1, 2, 3, 4].map((field) =>
    BasicCalc.median(walking.map((values) => Math.abs(values[field]))),
  );
  expect([distance, speed]).toEqual([expect.closeTo(6, 0), expect.closeTo(1.1, 0)]);
  // Each value is divided by the size expected of it, so all three should be near 1; a precision
  // of 0 accepts a difference below 0.5.
  expect([roll / 3, pitch / 7.5, vedba / (0.16 * speed)]).toEqual(Array(3).fill(expect.closeTo(1, 0)));
  for (const [i, { stats }] of result.entries()) {
    expect(stats).toMatchObject({
      duration: 600,
      dataFrequency: expect.closeTo(10, 1),
      cost: expect.closeTo(raw[i].cost, 0),
    });
  }
});

test('held-out fixes lie close to the path that is closed onto the others', async () => {
  // Fixes 0 to 58 give 30 even ones to close onto and 29 odd ones to measure. Both ends are even,
  // so each held-out fix lies between two used ones.
  const [used, heldOut] = [0, 1].map((parity) => fixes.slice(0, 59).filter((_, i) => i % 2 === parity));
  const { cost, costs } = await DeadReckoningEndpoint.cost2(used, heldOut, raw.slice(0, 58), calibration);
  expect(costs).toHaveLength(29);
  // A cost near zero would mean that the path had been closed onto the held-out fixes as well.
  expect(cost).toBeGreaterThan(0.1);
  expect(cost).toBeLessThan(2 * calibration.cost);
});

test.each(['accSession', 'magSession'] as const)(
  'where the %s is erased there is no movement, and every path still ends at its fix',
  async (key) => {
    const bytes = readFileSync(record[key].binFilePath);
    // Rounds to a multiple of 512 bytes, so that whole sectors are erased.
    const sectorAt = (share: number) => 512 * Math.round((share * bytes.length) / 512);
    const binFilePath = `${record[key].binFilePath}.erased`;
    // Erased flash memory reads as 0xff. The fill changes only the bytes in memory, which then go
    // to a new file.
    writeFileSync(binFilePath, bytes.fill(0xff, sectorAt(0.3), sectorAt(0.7)));
    const damaged = { ...calibration, [key]: { ...record[key], binFilePath } };

    const datas = await DeadReckoningEndpoint.deadReckoningData(fixes, fixes, damaged, here);
    // Segment 28 of 59 lies in the erased middle and keeps one entry without distance; segment 2
    // lies before it and must be unchanged.
    expect([...datas[28].distance]).toEqual([0]);
    expect(datas[2]).toEqual(raw[2]);
    // Both ways must agree: correcting stored paths, and doing everything in one call.
    for (const { bin = [] } of [
      await DeadReckoningEndpoint.correct(fixes, datas, damaged),
      await DeadReckoningEndpoint.deadReckoning(fixes, damaged, here),
    ]) {
      const misses = bin.map((path) => CoordinateCalc.degDistance(pointsOf(path).reverse()[0], path.endPosition));
      // A segment without movement still ends at its fix, because its single entry takes the whole
      // gap.
      expect(misses).toEqual(Array(59).fill(expect.closeTo(0, 0)));
    }
  },
);

test('a lost flash block changes no path beside it', async () => {
  const { binFilePath } = record.accSession;
  const accSession = { ...record.accSession, binFilePath: `${binFilePath}.lost` };
  // From minute 83 to minute 101.
  writeFileSync(accSession.binFilePath, readFileSync(binFilePath).fill(0xff, 512 * 300, 512 * 364));
  const datas = await DeadReckoningEndpoint.deadReckoningData(fixes, fixes, { ...calibration, accSession }, here);
  const distances = (list: typeof raw) => [10, 12, 14].map((segment) => BasicCalc.sum(list[segment].distance));
  // Only the totals are compared, to within half a metre, and not the entries themselves.
  expect(distances(datas)).toEqual(distances(raw).map((distance) => expect.closeTo(distance, 0)));
});

const [start, end] = [fixes[0].acquisitionTime, fixes[1].acquisitionTime];
const upsideDown = { manual: { addPlaneAngle: { pitch: 180 } } };

// Each share is measured on the first segment alone. Ignoring all of it leaves nothing, while a
// range without an end leaves everything. If the split method loses a quarter of the movement, the
// plain average gives 1 / 0.75, or about 1.33 times the distance. Turned upside down, nearly all
// movement is discarded unless the flip is enabled.
test.each<{ settings: CalibrateSettings; low: number; high: number }>([
  { settings: { ignoreMovement: [{ start, end }] }, low: 0, high: 0 },
  { settings: { ignoreMovement: [{ start }] }, low: 1, high: 1 },
  // The split method takes a quarter of a 2 Hz bounce for static; the plain average takes none.
  { settings: { process: { vedbaMode: 'NORMAL', doInterpolateMag: true } }, low: 1.3, high: 1.37 },
  { settings: { sample: upsideDown }, low: 0, high: 0.1 },
  { settings: { sample: upsideDown, process: { rollCorrection: { doFlipUpside: true } } }, low: 0.99, high: 1.01 },
])('$settings leaves $low to $high of the distance', async ({ settings, low, high }) => {
  const [{ distance }] = await DeadReckoningEndpoint.deadReckoningData(
    fixes.slice(0, 2),
    fixes,
    { ...calibration, config: settings },
    here,
  );
  const share = BasicCalc.sum(distance) / BasicCalc.sum(raw[0].distance);
  expect(share).toBeGreaterThanOrEqual(low);
  expect(share).toBeLessThanOrEqual(high);
});
