import { existsSync } from 'node:fs';
import { sql } from 'kysely';
import { expect, test } from 'vitest';
import { LibService } from '../lib.service';
import type { RawRow } from '../schema/table';
import { describeOnBoth } from '../testing/use-database';
import { sourceOf } from './sources';

describeOnBoth('closing', (home) => {
  test('ends the long results that are still being read, and leaves the SQLite file whole', async () => {
    const counter = sql`with recursive counter (n) as (select 1 union all select n + 1 from counter where n < 100000)`;
    const read = () =>
      sourceOf().portions({
        preparations: [],
        statement: sql<RawRow>`${counter} select n from counter`,
        portionSize: 10,
      });
    const [left, busy] = [read(), read()];
    await Promise.all([left.next(), busy.next()]);
    const next = busy.next().then(() => busy.next());
    next.catch(() => undefined);

    await LibService.close();
    expect(existsSync(`${home.config.db.sqlitePath}-wal`)).toBe(false);
    await expect(next.then(() => left.next())).rejects.toThrow();
  }, 30_000);
});
