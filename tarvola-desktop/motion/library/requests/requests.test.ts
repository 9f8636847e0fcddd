/*
 * Runs requests through `MotionEndpoint` on recordings written for each test, and checks which
 * samples come back, with which times, axes and temperatures. Windows are given in milliseconds
 * from `START`, where the recordings begin. The expected counts follow from a sector of 166
 * samples, which lasts 83 s at 2 Hz and 6.64 s at 25 Hz.
 */
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { erased, type Recording } from '#stand-ins/motion/recording';
import { MotionImage } from '#stand-ins/motion/motion-image';
import { closeSync, openSync, writeSync } from 'node:fs';
import { expect, test } from 'vitest';
import { MotionEndpoint } from '../motion.endpoint';
import { expectClose, useMotionFiles } from '../testing/use-motion-files';
import type { DataRequest } from './data-request';
import { MotionService } from './motion.service';

const write = useMotionFiles();
/**
 * `Date.UTC` counts months from 0, so the 4 means May.
 */
const START = Date.UTC(2025, 4, 1);
const DAY = 86_400_000;

/**
 * `more` is spread last, so a `responseIncludes` in it replaces the whole default and is not
 * merged with it.
 */
const request = (session: MotionSessionDto, from: number, to: number, more?: Partial<DataRequest>): DataRequest => ({
  session,
  startDate: new Date(START + from).toISOString(),
  endDate: new Date(START + to).toISOString(),
  responseIncludes: { xyz: true, time: true, temperature: true },
  ...more,
});

test('a minute answers every sample strictly inside it, and a temperature for each sector', async () => {
  // At 2 Hz a sector lasts whole seconds, so samples fall exactly on the window's ends.
  const { session } = await write({
    runs: [
      {
        sectors: 20,
        sampleRate: 2,
        signal: (_, sample) => [(sample % 100) / 32, 0.5, -1],
        temperature: (sector) => 10 + sector,
      },
    ],
  });
  const response = await MotionEndpoint.data(request(session, 400_000, 460_000), 2);
  // Samples 800 and 920 fall exactly on the two ends and are left out, which leaves 801 to 919.
  const samples = Array.from({ length: 119 }, (_, i) => 801 + i);
  expectClose(
    response?.time,
    samples.map((sample) => START + sample * 500),
  );
  expectClose(
    response?.xyz?.[0],
    samples.map((sample) => (sample % 100) / 32),
  );
  // Sector 4 lasts from 332 to 415 s and sector 5 from 415 to 498 s; the window from 400 to 460 s
  // touches both.
  expectClose(response?.temperature, [14, 15]);
});

test.each<{ recording: Omit<Recording, 'runs'>; first: number[] }>([
  { recording: {}, first: [0.375, 0.75, -1.5] },
  { recording: { format: 'OLD_FORMAT' }, first: [0.375, 0.75, -1.5] },
  { recording: { format: 'MOTION' }, first: [0.375, 0.75, -1.5] },
  { recording: { dataType: 'MAG' }, first: [0.75, 0.375, -1.5] },
  { recording: { dataType: 'MAG', format: 'MOTION' }, first: [0.75, 0.375, -1.5] },
])('$recording answers its axes as $first', async ({ recording, first }) => {
  // Three different values, so that an exchange of axes shows.
  const { session } = await write({ ...recording, runs: [{ sectors: 9, signal: () => [0.375, 0.75, -1.5] }] });
  const sensorRange = recording.dataType ? undefined : 4;
  const response = await MotionEndpoint.data(request({ ...session, sensorRange }, 1000, 9000), 2);
  expectClose(
    response?.xyz?.map((axis) => axis[0]),
    first,
  );
  expect(response?.temperature === undefined).toBe(recording.format === 'MOTION');
});

test('no sample is lost or doubled where slices and windows join, beside erased sectors either', async () => {
  const run = { sectors: 150, sampleRate: 2 };
  const { session } = await write({ runs: [run, erased(60), run, erased(200), { ...run, pause: 4000 }] });
  // Ends inside the last run: the erased sectors take up room in the file but no time, so 450
  // sectors hold samples.
  const end = 440 * 83_000;
  const times = async (from: number, to: number, threads: number, startsAtJoin?: boolean) => [
    ...((await MotionEndpoint.data(request(session, from, to, { startsAtJoin }), threads))?.time ?? []),
  ];
  const whole = await times(0, end, 1);
  // The sample at 0 lies on the excluded start, and the pause of 4 s leaves a gap where 8 samples
  // would have been.
  expect(whole).toHaveLength(440 * 166 - 1 - 8);
  expect((await times(0, end, 4)).join()).toBe(whole.join());
  // Each join falls exactly on a sample, in the middle of a sector or where a run begins. The
  // first window leaves that sample out and the second, with `startsAtJoin`, delivers it.
  for (const join of [149.5, 150, 150.5, 299.5, 300.5].map((sector) => sector * 83_000)) {
    expect([...(await times(0, join, 1)), ...(await times(join, end, 1, true))].join()).toBe(whole.join());
  }
});

test('a chart of a month is answered with single samples', async () => {
  // 391,000 sectors of 6.64 s last just over 30 days, so the recording fills the window.
  const { session } = await write({ runs: [{ sectors: 391_000, repeatEvery: 4 }] });
  const response = await MotionEndpoint.data(
    request(session, 0, 30 * DAY, { sampleSize: 2000, sampleType: 'single' }),
    2,
    500_000,
  );
  const time = [...(response?.time ?? [])];
  expect(time.length).toBeGreaterThan(1990);
  expect(time.length).toBeLessThanOrEqual(2000);
  // Strictly rising times rule out doubles. The end itself is allowed, because single samples
  // belong to the window that ends on them.
  expect(time.every((instant, i) => instant > (time[i - 1] ?? START) && instant <= START + 30 * DAY)).toBe(true);
  expect(response?.temperature).toHaveLength(time.length);
});

test('sectors beyond 4 GB are found and read', async () => {
  const { bin } = await write({ runs: [] });
  // 9,000,000 sectors of 512 bytes are 4,608,000,000 bytes, more than an unsigned 32-bit offset
  // can express.
  const first = 9_000_000;
  const handle = openSync(bin.filePath, 'w');
  writeSync(handle, new MotionImage({ runs: [{ sectors: 50 }] }).read(0, 50), 0, 50 * 512, first * 512);
  closeSync(handle);
  const [session] = await MotionEndpoint.session({ ...bin, numberOfSectors: first + 50 }, 0, 6, first);
  // Samples are 40 ms apart, so both ends lie halfway between two of them and 60 s hold exactly
  // 1500.
  expect((await MotionEndpoint.data(request(session, 10_020, 70_020), 2))?.time).toHaveLength(1500);
});

test.each([
  { window: 3_600_000, wish: {}, agreed: { sampleRateInHz: 25, sampleSize: 90_000 } },
  { window: 3_600_000, wish: { sampleRateInHz: 40 }, agreed: { sampleRateInHz: 25, sampleSize: 90_000 } },
  { window: 3_600_000, wish: { sampleSize: 18_000 }, agreed: { sampleRateInHz: 5, sampleSize: 18_000 } },
  { window: DAY, wish: {}, agreed: { sampleRateInHz: 6, sampleSize: 500_000 } },
  { window: 30 * DAY, wish: {}, agreed: { sampleRateInHz: 0, sampleSize: 500_000 } },
])('$wish over $window ms becomes $agreed', async ({ window, wish, agreed }) => {
  const asked = request((await write({ runs: [{ sectors: 3 }] })).session, 0, window, wish);
  // The agreed values are written into the request itself.
  MotionService.setSampleRate(asked, 500_000);
  expect(asked).toMatchObject(agreed);
});

test('derived series are thinned like the samples', async () => {
  const { session } = await write({ runs: [{ sectors: 700, signal: () => [0, 0, 1] }] });
  const responseIncludes = { time: true, deltas: true, magnitude: true, vedba: true };
  const response = await MotionEndpoint.data(
    request(session, 0, 4_000_000, { sampleRateInHz: 1, responseIncludes }),
    2,
  );
  const constant = (value: number) => Array.from(response?.time ?? [], () => value);
  // A precision of -1 allows a difference of less than 5; every chunk is thinned on its own, so
  // the count can stray a little from 4000.
  expect(response?.time?.length).toBeCloseTo(4000, -1);
  expectClose(response?.magnitude, constant(1));
  expectClose(response?.vedba, constant(0));
  expectClose(response?.deltas?.[2], constant(0));
});

test('the temperature series marks lone zeros and sectors without a time', async () => {
  const degrees = [20, 0, 21, 0, 0, 22];
  const { session } = await write({
    runs: [{ sectors: 6, shifted: [2], temperature: (sector) => degrees[sector] }, erased(1), { sectors: 1 }],
  });
  const { time, temperature } = MotionEndpoint.temperature(request(session, -DAY, DAY));
  // The lone 0 is marked and the pair is kept. The erased sector reads as -1, and the second run
  // starts again at its own sector 0 with 20.
  expect([...temperature]).toEqual([20, -128, 21, 0, 0, 22, -1, 20]);
  expect([time[0], time[6]]).toEqual([START, 0]);
});
