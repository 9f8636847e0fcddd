import type { Database } from 'better-sqlite3';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { tableOf } from '#desktop/database/schema/table';
import { CloudClient } from '#stand-ins/testing/cloud-client';
import { type BenchCase, time } from '../harness';
import { type BigCloud, withBigCloud } from '../with-big-cloud';
import { withDatabase } from '../with-database';

const TIMES = new Set(['acquisitionTime', 'scts', 'insertTs']);
/**
 * This serves as the floor of the second line, so its ratio is the share of the limit used: a wait
 * of 500 milliseconds gives 0.5, and anything above 1 is too long.
 */
const ALLOWED_WAIT_MS = 1000;

/** Parses the same JSON and upserts it with one prepared statement. Fetching it is not counted. */
async function floorOf(native: Database, { url, collarIds }: BigCloud): Promise<number> {
  const client = await CloudClient.signIn(url);
  // The same list names the columns and picks the values, which keeps the two in step.
  const names = tableOf(PositionEntity).columns.map(({ name }) => name);
  const upsert = native.prepare(`
    insert into position_entity (${names}) values (${names.map(() => '?')})
    on conflict (composite) do update set ${PositionEntity.syncColumns().map((name) => `${name} = excluded.${name}`)}`);
  const valueOf = (position: Record<string, unknown>, name: string) => {
    const value = position[name];
    // The key is put together from the device and the time as text, before that time is turned
    // into a number for its own column.
    if (name === 'composite') return `${position['idDevice']}${position['acquisitionTime']}`;
    if (name === 'satChannels') return '';
    if (name === 'isLocal' || name === 'isUploaded') return 0;
    if (TIMES.has(name) && typeof value === 'string') return Date.parse(value);
    // better-sqlite3 binds neither booleans nor undefined, so true becomes 1 and a missing field
    // becomes null.
    return typeof value === 'boolean' ? Number(value) : (value ?? null);
  };
  const store = native.transaction((text: string) => {
    for (const position of JSON.parse(text)) upsert.run(names.map((name) => valueOf(position, name)));
  });

  let floor = 0;
  for (const id of collarIds) {
    const request = { deviceIds: [id], orderBy: 'idData', orderDirection: 'desc', showInvalidPositions: true };
    // The answer is turned back into text so that parsing it falls within the measured work.
    const text = JSON.stringify(await client.call('POST /web/events/gps/get-data', request));
    // Each collar is stored in a transaction of its own, and only this step adds to the floor.
    floor += await time(() => store(text));
  }
  return floor;
}

/** A million positions into SQLite through the real shell. The second line sets the longest wait against its limit. */
const firstSync: BenchCase = () =>
  withBigCloud(async (cloud) => {
    const { milliseconds, longestWait, peakMegabytes } = await cloud.synchronise();
    const floor = await withDatabase((native) => floorOf(native, cloud));
    return [
      { ours: milliseconds, floor, peakMegabytes },
      { name: 'first-sync-wait', ours: longestWait, floor: ALLOWED_WAIT_MS, peakMegabytes },
    ];
  });

export default firstSync;
