/*
 * Fills the position table with made-up rows in one SQL statement, so that no row passes through
 * JavaScript. The counter runs from 0, and every value in a row is computed from it.
 */
import type { Database } from 'better-sqlite3';

const QUARTER_HOUR = 900_000;

/** Stores positions as synchronisations do, collar after collar. The collars' numbers follow one another. */
export function storePositions(native: Database, collars: readonly number[], count: number): void {
  // Must come out whole, because SQLite then cuts n / each to an integer. With 1,000,000 positions
  // on 200 collars it is 5,000: row 5,000 opens the second collar, back at the first time.
  const each = count / collars.length;
  native.exec(`
    with recursive counter (n) as (select 0 union all select n + 1 from counter limit ${count}),
      fix (n, device, time) as (
        select n, ${collars[0]} + n / ${each}, ${Date.UTC(2024, 0, 1)} + n % ${each} * ${QUARTER_HOUR} from counter
      )
    insert into position_entity (
      composite, idData, idDevice, acquisitionTime, scts, insertTs, originCode, isLocal, isUploaded,
      ecefX, ecefY, ecefZ, latitude, longitude, altitude, dop, fixType, mortalityStatus,
      mainVoltage, backupVoltage, temperature, isValid, satCount, satChannels
    )
    select device || time, n + 1, device, time, time + 60000, (time + 120000) * 1000, 'IRIDIUM', 0, 0,
      3800000 + n % 1000, 900000 + n % 777, 5000000 + n % 555, 52.4 + n % 1000 / 10000.0, 13.5 + n % 997 / 10000.0,
      40 + n % 300, n % 50 / 10.0, 'THREE_D_FIX_VALIDATED', 'NOTHING_DETECTED', 3.58, 3.41, n % 35, 1, 7, ''
    from fix`);
}
