/*
 * Times one page of positions together with the count of all matches in a table of a million,
 * against the same two statements run directly on the connection. The floor's statements repeat
 * the filter and order of the request by hand, so a change to one side needs the same change on
 * the other.
 */
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { grant, hour, signIn } from '#desktop/database/testing/seed';
import { type BenchCase, bestOf } from '../harness';
import { withDatabase } from '../with-database';

const POSITIONS = 1_000_000;
const COLLARS = 100;

const eventPage: BenchCase = () =>
  withDatabase(async (native) => {
    const collars = Array.from({ length: COLLARS }, (_, id) => id);
    await signIn();
    await grant('collar', collars);
    // SQLite divides integers without a remainder, so the hour advances once every 100 rows: row
    // 250 belongs to collar 50 at hour 2. Every seventeenth row is invalid, which gives the filter
    // something to drop.
    native.exec(`
      with recursive counter (n) as (select 0 union all select n + 1 from counter limit ${POSITIONS})
      insert into position_entity
        (composite, idData, idDevice, acquisitionTime, originCode, latitude, longitude, isValid, satChannels)
      select printf('%07d', n), n, n % ${COLLARS}, ${Date.parse(hour(0))} + n / ${COLLARS} * 3600000,
        'IRIDIUM', 52, 13, n % 17 > 0, '' from counter`);

    // Pages count from zero, so page 2 of 50 rows skips the 100 that the floor's offset skips.
    const request = { deviceIds: collars, afterUTC: hour(9000), count: 50, page: 2 };
    const ours = await bestOf(5, async () => {
      await SelectQuery.event.dtos(PositionEntity, request);
      await SelectQuery.event.count(PositionEntity, request);
    });

    const from = `from position_entity
      where idDevice in (${collars}) and acquisitionTime >= ${Date.parse(request.afterUTC)} and isValid = 1`;
    const order = ['acquisitionTime', 'insertTs', 'scts', 'idData', 'composite'].map(
      (key) => `${key} desc nulls first`,
    );
    const statements = [`select * ${from} order by ${order} limit 50 offset 100`, `select count(*) ${from}`];
    for (const statement of statements) {
      const plan = JSON.stringify(native.prepare(`explain query plan ${statement}`).all());
      // A plan that scans the whole table fails the case instead of yielding a slow floor.
      if (!/SEARCH .*USING (COVERING )?INDEX/.test(plan)) {
        throw new Error(`No index serves the page: ${plan}`);
      }
    }
    return { ours, floor: await bestOf(5, () => statements.map((statement) => native.prepare(statement).all())) };
  });

export default eventPage;
