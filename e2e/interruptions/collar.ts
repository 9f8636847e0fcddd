/*
 * Sets up the contents of a collar, has the application read it and checks what was stored.
 * `collarMemory` makes the memory, `plugCollar` and `downloadCollar` bring it into the
 * application, and `recordedEvents` and `checkRecordings` derive from that same memory what must
 * be found afterwards.
 */
import type { Page } from '@playwright/test';
import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { DAY } from '#stand-ins/demo/time';
import { driverTypes, firstMemory } from '#stand-ins/devices/firmware/first-memory';
import type { Memory } from '#stand-ins/devices/firmware/memory';
import { roster } from '#stand-ins/devices/roster';
import { MotionImage } from '#stand-ins/motion/motion-image';
import { EventType } from '#common/records/enumerations/event';
import { waitFor } from '../support/processes';
import type { Stage } from './stage';
import { dataFolder, eventName } from './stored';

/** The second read of a recording moves its file to a new name. */
const downloads: DeviceDataType[] = [
  'POSITION',
  'ACTIVITY',
  'PROXIMITY',
  'MORTALITY_IMPLANT',
  'VAGINAL_IMPLANT',
  'SEPARATION',
  'ACCELERATION',
  'MAGNETIC_FIELD',
  'ACCELERATION',
  'COLLAR_LOGS',
];

/** A collar whose records are all older than the cloud's, so that it holds the only copy of each. */
export function collarMemory(now: number): Memory {
  // Everything but the records and the flash is kept from this memory. The records come from a
  // second one, made as if it were 30 days earlier.
  const memory = firstMemory(roster.collar, now, 5);
  const start = now - DAY;
  return {
    ...memory,
    records: firstMemory(roster.collar, now - 30 * DAY, 10).records,
    flash: { ACC: [{ start, sectors: 3500 }], MAG: [{ start, sectors: 200 }] },
  };
}

export function recordedEvents({ records }: Memory): string[] {
  return Object.values(EventType).flatMap((type) => {
    // Event types without a driver type, or without records in this memory, add nothing. The
    // collar's id is put into each record before it is named, so that the names can be compared
    // with those of stored events.
    const held = driverTypes[type] && records[driverTypes[type]];
    return (held ?? []).map((record) => eventName(type, { ...record, idDevice: roster.collar.id }));
  });
}

export async function plugCollar({ devices }: Stage, page: Page) {
  await devices.steer('plug', 'collar');
  // Being listed is not enough: the wait goes on until a device has at least one kind of data
  // available. The first such device is taken, so no other should be plugged.
  const { deviceId, deviceType } = await waitFor('the collar', async () =>
    (await page.evaluate(() => _desktop.connection.getDevices())).find(({ availableData }) => availableData?.length),
  );
  return { deviceId, deviceType };
}

/** Answers the failures; one of them does not keep the other kinds from being read. */
export async function downloadCollar(stage: Stage, page: Page): Promise<string[]> {
  // The collar is plugged while the arguments are built, before the callback starts. The kinds are
  // then read one after the other, and an empty answer means that all reads succeeded.
  return page.evaluate(
    async ({ collar, types }) => {
      const failures: string[] = [];
      for (const type of types) {
        await _desktop.connectionCall.readData(collar, type).catch((failure) => failures.push(`${type}: ${failure}`));
      }
      return failures;
    },
    { collar: await plugCollar(stage, page), types: downloads },
  );
}

/** Each recording lies in one file, byte for byte, and is listed as one whole session. */
export async function checkRecordings({ home }: Stage, page: Page, { flash }: Memory): Promise<void> {
  const folder = join(dataFolder(home), 'motionFiles');
  for (const dataType of ['ACC', 'MAG'] as const) {
    // The expected bytes are built from the same runs that the collar held, padded to whole
    // blocks.
    const image = new MotionImage({ dataType, runs: flash[dataType] ?? [], padToBlock: true });
    const files = readdirSync(folder).filter((name) => name.startsWith(dataType));
    assert.equal(files.length, 1, `${dataType} files: ${files}`);
    assert.ok(readFileSync(join(folder, files[0])).equals(Buffer.concat([...image.chunks()])), `${files} differs`);
    const sessions = await page.evaluate((filter) => _desktop.motion.getSessions(filter), { dataType });
    // Sectors count from 0, so an image of 200 sectors must be listed as the single session [0,
    // 199]. A recording split in two or cut short fails here.
    assert.deepEqual(
      sessions.map(({ startSector, endSector }) => [startSector, endSector]),
      [[0, image.numberOfSectors - 1]],
    );
  }
}
