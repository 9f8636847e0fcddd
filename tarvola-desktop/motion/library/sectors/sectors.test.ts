/*
 * Checks sector decoding from header bytes up to whole recordings. The header tests build their
 * bytes by hand and need no file. The others have `write` create a recording with erased, empty or
 * shifted sectors, then read it back inside `withRecording`, which supplies the session that the
 * services depend on. The last one goes through `MotionEndpoint` and compares its answer with the
 * file itself.
 */
import { erased } from '#stand-ins/motion/recording';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { MotionEndpoint } from '../motion.endpoint';
import { expectClose, useMotionFiles } from '../testing/use-motion-files';
import { ImportService } from './import.service';
import { SectorFindService } from './sector-find.service';
import { SectorHeaderParseService } from './sector-header-parse.service';
import { SectorImportService } from './sector-import.service';
import { SectorParseService } from './sector-parse.service';
import { samplesOf } from './sector-run';

const write = useMotionFiles();

/**
 * The codes fill bytes 10 to 13: rate, temperature or motion code, type, and collar code or
 * firmware. `COLLAR` is passed for motion loggers too, since the type byte decides.
 */
function header(codes: number[], seconds = 800_000_000) {
  const bytes = Buffer.alloc(17, 1);
  bytes.writeUInt32LE(seconds);
  bytes.set(codes, 10);
  return SectorHeaderParseService.do(bytes, 0, 'COLLAR');
}

// Collar codes 17 and 2 carry a modem state in their low bits and reduce to 16 and 0. Rate code 2
// of a motion logger means 25, 10 or 20 Hz, depending on type and resolution.
test.each([
  { codes: [49, 0xfb, 0, 0], record: { dataType: 'ACC', sampleRate: 50, sensorRange: 4.0001, temperature: -5 } },
  { codes: [9, 0, 5, 17], record: { dataType: 'MAG', sampleRate: 10, isFullResolution: false } },
  { codes: [9, 0, 3, 2], record: { isMagXShift: true, isFullResolution: true } },
  { codes: [2, 3, 1, 9], record: { binFormat: 'MOTION', sampleRate: 25, sensorRange: 16, firmware: 9 } },
  { codes: [2, 0x55, 2, 9], record: { sampleRate: 10, isFullResolution: true } },
  { codes: [2, 0xaa, 2, 9], record: { sampleRate: 20, isFullResolution: false } },
])('the header bytes $codes decode', ({ codes, record }) => expect(header(codes)).toMatchObject(record));

// In turn: a rate of 51 Hz, an unknown type, a motion rate code of 0 that has no table entry, a
// time that is too early, and an erased time.
test.each([
  { codes: [50, 0, 0, 0] },
  { codes: [9, 0, 4, 0] },
  { codes: [0, 0, 1, 0] },
  { codes: [9, 0, 0, 0], seconds: 315_359_999 },
  { codes: [9, 0, 0, 0], seconds: 0xffff_ffff },
])('$codes at $seconds is no header', ({ codes, seconds }) => expect(header(codes, seconds)).toBeUndefined());

test('an x-shifted sector takes its first high byte from the sector before, or else copies the next x', async () => {
  const { session } = await write({
    dataType: 'MAG',
    runs: [{ sectors: 4, isMagXShift: true, signal: (_, sample) => [(sample * 100 - 9000) * 0.0015, 0, 0.3] }],
  });
  ImportService.withRecording(session, () => {
    // At 83 samples a sector, sector 1 begins with sample 83: (8300 - 9000) * 0.0015 = -1.05. Read
    // alone, it repeats the -0.9 of sample 84.
    const run = SectorImportService.multiple(0, 2);
    expectClose(samplesOf(run, run.sectors[1])?.[0].slice(0, 2), [-1.05, -0.9]);
    expectClose(SectorImportService.do(1)?.data[0].slice(0, 2), [-0.9, -0.9]);
    expectClose(
      SectorImportService.magSample(1).map(([x]) => x),
      [-0.9, 11.25],
    );
  });
});

test('erased sectors, empty ones and the end of the file have no time', async () => {
  const { session } = await write({ runs: [{ sectors: 3 }, erased(1), { fill: 0, sectors: 1 }] });
  // The file ends after sector 4, so the last of the four times asked for lies beyond it.
  const times = ImportService.withRecording(session, () => SectorImportService.times(2, 4));
  expect(times).toEqual([expect.any(Number), 'erased', undefined, undefined]);
});

test.each([64, 200])('a time is found in its own sector beside %d erased ones', async (gap) => {
  const run = { sectors: 300, repeatEvery: 4 };
  const { session } = await write({ runs: [run, erased(gap), { ...run, shifted: [3] }] });
  ImportService.withRecording(session, () => {
    const start = SectorImportService.time(0)!.time;
    // The last sector of each run is left out; the checks further down cover both. Erased sectors
    // take up no time, so the second run continues where the first stops.
    const holders = [...Array(299).keys(), ...Array.from({ length: 299 }, (_, index) => 300 + gap + index)];
    const found = holders.map((_, index) =>
      SectorFindService.index(start + 6640 * (index + (index > 298 ? 1.5 : 0.5))),
    );
    // A sector that is stored one byte early has no time of its own.
    expect(found).toEqual(holders.map((sector) => (sector === 303 + gap ? sector - 1 : sector)));
    // The end time falls in the shifted sector, which has no time of its own, so the range ends at
    // the next one, 304 + `gap`.
    expect(SectorFindService.range(start + 6640 * 299.5, start + 6640 * 303.5)).toEqual({
      startIndex: 299,
      endIndex: 304 + gap,
    });
    const last = SectorImportService.time(599 + gap)!;
    expect([last.time - 1, last.time].map(SectorFindService.index)).toEqual([last.index - 1, last.index]);
  });
});

test('an old sector holds one triple more than is decoded; an erased one makes room for the last', async () => {
  const { session } = await write({ format: 'OLD_FORMAT', runs: [{ sectors: 11 }] });
  // From byte 11 on there is room for 167 triples, and the one at 509 is the last. Erasing triple
  // 50 lets it in, so the final z changes from 1 / 32 to 64 / 32 = 2.
  const sector = Buffer.alloc(512, 1);
  sector.fill(64, 509);
  const decoded = () => ImportService.withRecording(session, () => SectorParseService.data(sector)?.[2]);
  expect(decoded()).toHaveLength(166);
  expect(decoded()?.at(-1)).toBeCloseTo(1 / 32);
  sector.fill(0xff, 11 + 3 * 50, 11 + 3 * 51);
  expect(decoded()).toHaveLength(166);
  expect(decoded()?.at(-1)).toBeCloseTo(2);
});

test('a sector stored one byte early is shown as stored, with its repaired header', async () => {
  const { bin, sessions } = await write({ runs: [{ sectors: 9, shifted: [4], signal: () => [0.25, 0.5, 1] }] });
  const { buffer, header, data } = MotionEndpoint.rawSector(bin, 4);
  expect(Buffer.from(buffer)).toEqual(readFileSync(bin.filePath).subarray(4 * 512, 5 * 512));
  expect(header).toMatchObject({ index: 4, sampleRate: 25, sensorRange: 4, temperature: 20 });
  expect(data?.map((axis) => axis[0])).toEqual([0.25, 0.5, 1]);
  // The shifted sector in the middle doesn't split the recording into two sessions.
  expect(sessions).toMatchObject([{ startSector: 0, endSector: 8 }]);
});
