/*
 * Damages motion recordings and sample tables at random and demands that an import either yields
 * readable sessions or ends in a clear error. Each generated case writes one file, imports it,
 * compares the store's folder with its rows, reads the samples back and deletes what was stored,
 * so that many cases can share one store. The database and the log are examined once, after all
 * cases of a test.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import * as fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import { damagedBytes, damagedText } from '#common/testing/damage';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { databaseDamage } from '#desktop/database/testing/soundness';
import { Lib } from '#desktop/support/lib';
import { MotionFileUtil } from './files/motion-file.util';
import { BYTE_IN_SECTOR } from './files/sectors';
import { MotionDao } from './motion.dao';
import { allSamples, SUCCESS, useMotionStore } from './testing/use-motion-store';

const { home, outside, importFiles, newFolder } = useMotionStore();

// Starting a worker takes longer than all the cases of an ordinary run. The recordings are short, too.
const config = { sessionThreads: 2, dataThreads: 1, hideSessionTimeInSecs: 0 };
beforeEach(() => void Object.assign(Lib.motionConfig, config));

/** Imports the file, reads what came of it, and empties the store again. */
async function importAndRead(path: string, content: string | Uint8Array): Promise<void> {
  writeFileSync(path, content);
  const result = await importFiles(path);
  const { sessions, binFiles } = await MotionDao._getAllSessions();
  try {
    // Checked before the outcome is looked at, so a refused import, too, must leave the folder and
    // the rows in agreement.
    expect(MotionFileUtil.getFileNamesInDir()).toEqual(binFiles.map(({ name }) => name));
    expect(sessions.length > 0).toBe(result.success);
    // Passed on for `expectResultOrClearError` to judge; the `finally` block still empties the
    // store for the next case.
    if (!result.success) throw result.error;
    for (const session of sessions) {
      const { xyz, time } = await allSamples(session);
      expect(xyz?.[0].length).toBe(time?.length);
    }
  } finally {
    for (const { name } of binFiles) expect(await MotionDao.deleteFile(name)).toEqual(SUCCESS);
  }
}

test('a damaged motion file is imported or refused', generated, async () => {
  const folder = newFolder();
  const kinds = [
    { format: 'COLLAR', dataType: 'ACC' },
    { format: 'COLLAR', dataType: 'MAG' },
    { format: 'MOTION', dataType: 'ACC' },
    { format: 'OLD_FORMAT', dataType: 'ACC' },
  ] as const;
  const files = [];
  for (const kind of kinds) {
    const name = `${kind.dataType}_Collar1.bin`;
    const intact = readFileSync(
      await outside(name, { ...kind, runs: [{ sectors: 8 }, { sectors: 4, pause: 60_000 }] }),
    );
    // The heads of the sectors steer the reader, so they get most of the damage.
    const head = fc.tuple(fc.nat(12), fc.nat(13), fc.uint8Array({ minLength: 1, maxLength: 4 }));
    const withHeads = fc.array(head, { maxLength: 12 }).map((spots) => {
      // Buffer.from copies the bytes here, so the damage of one case does not reach `intact` and
      // the cases after it.
      const bytes = Buffer.from(intact.subarray(0, 13 * BYTE_IN_SECTOR));
      // A spot of sector 2, offset 13 and four values overwrites bytes 13 to 16 of that sector. A
      // spot behind the end of the file writes nothing.
      for (const [sector, offset, values] of spots) Buffer.from(values).copy(bytes, sector * BYTE_IN_SECTOR + offset);
      return bytes;
    });
    // Some cases have damaged heads only; the others take such a file and damage it further.
    files.push(fc.record({ name: fc.constant(name), bytes: fc.oneof(withHeads, damagedBytes(withHeads)) }));
  }
  await expectResultOrClearError(fc.oneof(...files), ({ name, bytes }) => importAndRead(join(folder, name), bytes), 40);
  expect(databaseDamage()).toEqual([]);
  // Looking for the whole line rather than a yes or no makes a failure show what was logged.
  expect(home.log().match(/.*Failed to scan.*/)?.[0]).toBeUndefined();
});

test('a damaged table of motion samples is imported or refused', generated, async () => {
  const path = join(newFolder(), 'Collar1.csv');
  // Only a table that fills several sectors makes a session.
  const clocks = Array.from({ length: 700 }, (_, second) => new Date(second * 1000).toISOString().slice(14, 19));
  // A clock holds minutes and seconds: the 700 rows run from 00:00 to 11:39, so the last one of
  // the first table is at 10:11:39.
  const table = (head: string, row: (clock: string) => string) => [head, ...clocks.map(row)].join('\n');
  const tables = fc.constantFrom(
    table(
      'Collar: 1;Sensor range: +/-8g\nDate ISO String;ACC X [g];ACC Y [g];ACC Z [g];Temperature [°C]',
      (clock) => `2024-03-05T10:${clock}.000Z;0.5;-0.25;1.0;20`,
    ),
    table('UTC Time,X-Axis,Y-Axis,Z-Axis', (clock) => `03/05/2024 1:${clock} PM,12,-3,64`),
    'time\tx\ty\tz\n05.03.24 10:00:00,250\t"0,5"\t0\t1',
  );
  await expectResultOrClearError(damagedText(tables), (text) => importAndRead(path, text), 40);
  expect(databaseDamage()).toEqual([]);
  expect(home.log().match(/.*Failed to scan.*/)?.[0]).toBeUndefined();
});
