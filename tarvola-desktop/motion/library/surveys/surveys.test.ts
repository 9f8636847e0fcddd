/*
 * Checks four services against recordings written to real files: the time report, power-cycle
 * detection, the grouping of offsets and the import of sample windows. Each recording is described
 * as runs of sectors, so the expected counts and indexes follow from the run lengths. The sample
 * import receives only a time window, so its two sessions have to be placed in the shared
 * `CalibrationState` first.
 */
import { expect, test } from 'vitest';
import { erased } from '#stand-ins/motion/recording';
import { CalibrationState } from '../calibration/calibration-state';
import { TimeUtil } from '../foundation/time.util';
import { MotionEndpoint } from '../motion.endpoint';
import { expectClose, useMotionFiles } from '../testing/use-motion-files';
import { PowerCycleService } from './power-cycle.service';
import { SampleImportService } from './sample-import.service';

const write = useMotionFiles();
const START = TimeUtil.fromString('2025-05-01T00:00:00.000Z');

test('the time report lists runs and clock jumps, and hides short erased runs', async () => {
  const { bin } = await write({
    runs: [
      { sectors: 2100 },
      erased(64),
      { sectors: 10 },
      { sectors: 10, pause: 60_000 },
      erased(65),
      { fill: 0, sectors: 2 },
    ],
  });
  // Asking for three sectors more than the file holds produces the closing `invalid:3`.
  const report = (hide: boolean) =>
    MotionEndpoint.checkTime({ ...bin, numberOfSectors: bin.numberOfSectors + 3 }, hide);
  const runs = (hide: boolean) =>
    report(hide)
      .segments.map(({ category, count }) => `${category}:${count}`)
      .join(' ');
  expect(runs(false)).toBe('valid:2100 ff:64 valid:20 ff:65 00:2 invalid:3');
  // The 64 erased sectors are absorbed into their valid neighbours, 2100 + 64 + 20 = 2184, while
  // the run of 65 stays listed.
  expect(runs(true)).toBe('valid:2184 ff:65 00:2 invalid:3');
  // The paused run begins at sector 2100 + 64 + 10 = 2174.
  expect(report(true).timeGaps).toMatchObject([{ sectorIndex: 2174 }]);
  expect(MotionEndpoint.checkTime({ ...bin, filePath: `${bin.filePath}.gone` }).segments).toEqual([]);
});

// Only the first row gives two cycles. Each other row changes one value of it, which is enough to
// leave a single cycle.
test.each([
  { hours: 21, gap: 3, pause: 20_000, tail: 21, cycles: 2 },
  { hours: 21, gap: 70, pause: 20_000, tail: 21, cycles: 1 },
  { hours: 21, gap: 3, pause: 200_000, tail: 21, cycles: 1 },
  { hours: 19, gap: 3, pause: 20_000, tail: 21, cycles: 1 },
  { hours: 21, gap: 3, pause: 20_000, tail: 5, cycles: 1 },
])(
  '$gap erased sectors and $pause ms between $hours and $tail hours: $cycles',
  async ({ hours, gap, pause, tail, cycles }) => {
    // One sector spans 6640 ms, so 21 hours become 11386 sectors.
    const run = (length: number) => ({ sectors: Math.round(TimeUtil.hours(length) / 6640), repeatEvery: 1 });
    const { session } = await write({ runs: [run(hours), erased(gap), { ...run(tail), pause }] });
    // The last sector begins within the second that the session gives as its end.
    const end = TimeUtil.fromString(session.endDate) + 1000;
    const found = PowerCycleService.detect(session, START, end);
    expect(found).toHaveLength(cycles);
    // A negative digit count widens the tolerance: 10^3.4 / 2 is about 1256 ms either way.
    expectClose([found[0][0], found[cycles - 1][1]], [START, end], -3.4);
  },
);

test('offsets fall into two groups', () => {
  expect(
    PowerCycleService.group([
      [0, 0, 0],
      [1, 0, 0],
      [0.1, 0, 0],
      [0.8, 0, 0],
    ]),
  ).toEqual([true, false, true, false]);
  // A lone offset belongs to the `true` group, as the first one does above.
  expect(PowerCycleService.group([[1, 1, 1]])).toEqual([true]);
});

test('a sample window holds sector means, with zeros for an implausible field', async () => {
  const acc = await write({ runs: [{ sectors: 50, signal: (_, sample) => [sample % 2 ? 0.25 : 0.75, 0, 1] }] });
  const mag = await write({
    dataType: 'MAG',
    runs: [{ sectors: 40, signal: (_, sample) => [sample < 83 * 8 ? 0.3 : 6, 0, 0] }],
  });
  CalibrationState.result = { accSession: acc.session, magSession: mag.session };

  const { staticAcc, vedba, time, startMag } = SampleImportService.do(START, START + 200_000);
  expect(time).toHaveLength(30);
  // Samples alternate between 0.75 and 0.25, so the mean is 0.5 and the deviation 0.25. The last
  // field value, recorded as 6, comes back as 0.
  expectClose([staticAcc[1][0], vedba[0], startMag[0][0], startMag[0][29]], [0.5, 0.25, 0.3, 0]);
  expect(SampleImportService.acc(START, START + 200_000, 10).time).toHaveLength(10);
  expect(() => SampleImportService.acc(START, START + 1)).toThrow('import data error');
});
