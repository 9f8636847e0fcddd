/*
 * Checks the session search against motion files written for each case, from a single search over
 * one range to runs split over several workers and runs that continue from stored sessions. Most
 * expectations are compared as text such as "0-4 5-9", with both sector numbers included. The
 * later tests damage, shorten or remove the written file before searching it.
 */
import { caseParameters, generated } from '#common/testing/generated-cases';
import { erased, type Recording } from '#stand-ins/motion/recording';
import * as fc from 'fast-check';
import { readFileSync, writeFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { MotionEndpoint } from '../motion.endpoint';
import { MotionService } from '../requests/motion.service';
import { useMotionFiles } from '../testing/use-motion-files';
import { SessionHelpService } from './session-help.service';
import { SessionImportService } from './session-import.service';

const write = useMotionFiles();
const ranges = (sessions: { startSector: number; endSector: number }[]) =>
  sessions.map(({ startSector, endSector }) => `${startSector}-${endSector}`).join(' ');

// An end date is the time at which the last sector begins, so 11 sectors span ten sector lengths,
// about 66 seconds at 25 Hz.
test.each<{ recording: Recording; found: object }>([
  {
    recording: { runs: [{ sectors: 11, sensorRange: 8 }] },
    found: { sampleRate: 25, sensorRange: 8, endDate: '2025-05-01T00:01:06.000Z' },
  },
  { recording: { runs: [{ sectors: 11, sensorRange: 2, isRangeUnstated: true }] }, found: { sensorRange: 2 } },
  {
    recording: { dataType: 'MAG', runs: [{ sectors: 11 }] },
    found: { isFullResolution: true, endDate: '2025-05-01T00:01:23.000Z' },
  },
  { recording: { dataType: 'MAG', runs: [{ sectors: 11, isMagXShift: true }] }, found: { isMagXShift: true } },
  {
    recording: { format: 'MOTION', runs: [{ sectors: 11, sampleRate: 50, sensorRange: 16 }] },
    found: { sampleRate: 50, sensorRange: 16 },
  },
  {
    recording: { format: 'OLD_FORMAT', runs: [{ sectors: 11, sensorRange: 8 }] },
    found: { binFormat: 'OLD_FORMAT', sensorRange: 8 },
  },
])('finds $found', async ({ recording, found }) => {
  // Matching against an array also compares its length, so a second session would fail the case.
  const { sessions } = await write(recording);
  expect(sessions).toMatchObject([{ startSector: 0, endSector: 10, startDate: '2025-05-01T00:00:00.000Z', ...found }]);
});

// Pauses are in milliseconds. The erased case counts 3 + 5 + 700 + 5 sectors, so the session ends
// at 712 and the 9 erased ones behind it are not part of it. The runs of 281 and 282 sectors are
// meant to meet the edge of a read and so depend on ImportConfig.sectorAmount.
test.each<[string, Recording['runs'], string]>([
  ['a short pause', [{ sectors: 5 }, { sectors: 5, pause: 10_000 }], '0-9'],
  ['a pause in a young session', [{ sectors: 5 }, { sectors: 5, pause: 20_000 }], '0-4 5-9'],
  ['a medium pause in an old session', [{ sectors: 1500 }, { sectors: 5, pause: 500_000 }], '0-1504'],
  ['a long pause in an old session', [{ sectors: 1500 }, { sectors: 5, pause: 600_000 }], '0-1499 1500-1504'],
  ['a clock set back', [{ sectors: 5 }, { sectors: 5, pause: -20_000 }], '0-4 5-9'],
  ['a new rate at the start of a read', [{ sectors: 281 }, { sectors: 9, sampleRate: 10 }], '0-280 281-289'],
  ['erased sectors', [erased(3), { sectors: 5 }, erased(700), { sectors: 5 }, erased(9)], '3-712'],
  ['a lone sector', [{ sectors: 1 }, { sectors: 5, pause: 60_000 }], '1-5'],
  ['a last read of one sector', [{ sectors: 282 }], '0-281'],
  ['nothing recorded', [erased(64), { fill: 0, sectors: 64 }], ''],
])('%s', async (_, runs, expected) => expect(ranges((await write({ runs })).sessions)).toBe(expected));

// The first 20 sectors are a short session with nothing before it, so fuse leaves it alone, while
// the same pause between the two runs of 1500 is bridged.
test('a medium pause is bridged only between long pieces', async () => {
  const { bin } = await write({
    runs: [{ sectors: 20 }, { sectors: 1500, pause: 300_000 }, { sectors: 1500, pause: 300_000 }],
  });
  // The border between the ranges lies exactly on the second pause, so only fuse can decide about
  // it.
  const pieces = [
    { start: 0, end: 1519 },
    { start: 1520, end: 3019 },
  ].map((range) => SessionImportService.do(bin, range));
  expect(ranges(SessionHelpService.fuse(pieces))).toBe('0-19 20-3019');
});

// The smaller count is 1692, above the 1000 from which splitData uses more than one worker, and
// gives each job 282 sectors of its own.
test.each([100_000, 6 * 282])('six workers find one session in %i sectors', async (sectors) => {
  const { bin } = await write({ runs: [{ sectors, repeatEvery: 8 }] });
  expect(ranges(await MotionEndpoint.session(bin, 0, 6))).toBe(`0-${sectors - 1}`);
});

// Six jobs over 1200 sectors get 200 each, so these borders lie around the first seam. With a
// border at 199 the first job sees only one sector of the new recording and drops it; the second
// job finds it because it starts one sector early.
test.each([198, 199, 200, 201])('no sector is lost where a recording begins at sector %i', async (border) => {
  const { bin } = await write({ runs: [{ sectors: border }, { sectors: 1200 - border, pause: 3_600_000 }] });
  const expected = `0-${border - 1} ${border}-1199`;
  expect(ranges(await MotionEndpoint.session(bin, 0, 6))).toBe(expected);
  // The same seam arises when a file grows: the first run sees 200 sectors, and the second starts
  // at 200 with the earlier result.
  const early = await MotionEndpoint.session({ ...bin, numberOfSectors: 200 }, 0, 6);
  expect(ranges(await MotionEndpoint.session(bin, 0, 6, 200, early))).toBe(expected);
});

// The second of six jobs begins near sector 2000, so the changed sector 2100 falls early in its
// range. An erased sector may lie inside a session, but one that holds something else keeps its
// neighbours apart.
test.each([
  ['erased', 0xff, '0-11999'],
  ['overwritten', 0x33, '0-2099 2101-11999'],
])('a sector %s soon after a job begins', async (_, fill, expected) => {
  const { bin } = await write({ runs: [{ sectors: 12_000, sampleRate: 10, repeatEvery: 8 }] });
  writeFileSync(bin.filePath, readFileSync(bin.filePath).fill(fill, 512 * 2100, 512 * 2101));
  expect(ranges(await MotionEndpoint.session(bin, 0, 6))).toBe(expected);
});

test('a stored session grows into new sectors and keeps its id', async () => {
  const { bin } = await write({ runs: [{ sectors: 200 }] });
  const [first] = await MotionEndpoint.session({ ...bin, numberOfSectors: 128 }, 0, 6);
  // The stored false must count as equal to a missing value, or the new sectors would form a
  // session of their own without the id.
  const grown = await MotionEndpoint.session(bin, 0, 6, 128, [{ ...first, id: 7, isFullResolution: false }]);
  expect(grown).toMatchObject([{ id: 7, startSector: 0, endSector: 199 }]);
  // Starting at 300 in a file of 200 sectors leaves a single job with an empty range, so the
  // stored session comes back unchanged.
  expect(await MotionEndpoint.session(bin, 0, 6, 300, grown)).toEqual(grown);
});

// Sectors 1500 and 1501 belong to neither piece. Fusing reads their times and joins the pieces
// because both lie between the two sessions.
test('sessions join over sectors that were never searched', async () => {
  const { bin, sessions } = await write({ runs: [{ sectors: 3000, repeatEvery: 8 }] });
  const pieces = [
    { start: 0, end: 1499 },
    { start: 1502, end: 2899 },
  ].flatMap((range) => SessionImportService.do(bin, range));
  expect(await MotionEndpoint.session(bin, 0, 6, 2900, pieces)).toEqual(sessions);
});

test('a missing file fails the run', async () => {
  const { bin } = await write({ runs: [{ sectors: 5 }] });
  // The run rejects with a plain string, which is why toMatch can be applied to it directly.
  await expect(MotionEndpoint.session({ ...bin, filePath: `${bin.filePath}.gone` }, 0, 6)).rejects.toMatch(
    /^thread error: .*ENOENT/,
  );
});

test('a damaged file gives sessions that can be read', generated, async () => {
  const { bin } = await write({ runs: [{ sectors: 40 }] });
  const intact = readFileSync(bin.filePath);
  const noise = fc.array(fc.tuple(fc.nat(39), fc.nat(13), fc.uint8Array({ maxLength: 600 })), { maxLength: 12 });
  const format = fc.constantFrom('COLLAR', 'MOTION', 'OLD_FORMAT');
  fc.assert(
    fc.property(noise, fc.nat(intact.length), format, (spots, cut, format) => {
      // Each case starts from a fresh copy, so damage does not pile up from one case to the next.
      const bytes = Buffer.from(intact);
      // Offsets up to 13 aim at the start of a sector, and a long spot can run on into the next
      // one. The copy stops at the end of the buffer.
      for (const [sector, offset, values] of spots) Buffer.from(values).copy(bytes, sector * 512 + offset);
      writeFileSync(bin.filePath, bytes.subarray(0, intact.length - cut));
      // The range still names all 40 sectors although the file may be shorter, and the format may
      // differ from the one written.
      for (const session of SessionImportService.do({ ...bin, format }, { start: 0, end: 39 })) {
        const response = MotionService.do({ ...session, session, responseIncludes: { xyz: true, time: true } });
        // Without a response both sides are undefined and equal, so such a case only shows that
        // nothing was thrown.
        expect(response?.xyz?.[0].length).toBe(response?.time?.length);
      }
    }),
    caseParameters(100),
  );
});
