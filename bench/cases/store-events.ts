/*
 * Times the product's insert-or-update of 200,000 positions, against one prepared statement that
 * upserts the same rows. The rows are built once, before either clock starts, and each side opens
 * the database through its own call.
 */
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { fieldOf } from '#desktop/database/schema/row-class';
import { tableOf, toStored } from '#desktop/database/schema/table';
import { cloudPosition } from '#desktop/database/testing/seed';
import { type BenchCase, time } from '../harness';
import { withDatabase } from '../with-database';

const POSITIONS = 200_000;
const COLLARS = 100;

const storeEvents: BenchCase = async () => {
  // Deals the rows out to the collars in turn: index 250 becomes number 2 of collar 50. No pair
  // repeats, and each collar gets 2,000.
  const rows = Array.from({ length: POSITIONS }, (_, index) =>
    PositionEntity.fromDto(cloudPosition(index % COLLARS, Math.floor(index / COLLARS))),
  );
  const ours = await withDatabase(() => time(() => InsertQuery.orSync(rows)));

  const { columns } = tableOf(PositionEntity);
  // Converted ahead of time, so the floor counts only binding and writing.
  const values = rows.map((row) => columns.map(({ name, kind }) => toStored(kind, fieldOf(row, name))));
  const floor = await withDatabase((native) => {
    const upsert = native.prepare(`
      insert into position_entity (${columns.map(({ name }) => name)}) values (${columns.map(() => '?')})
      on conflict (composite) do update set ${PositionEntity.syncColumns().map((name) => `${name} = excluded.${name}`)}`);
    return time(native.transaction(() => values.forEach((row) => upsert.run(...row))));
  });
  return { ours, floor };
};

export default storeEvents;
