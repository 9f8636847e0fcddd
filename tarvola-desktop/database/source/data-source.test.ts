import { existsSync } from 'node:fs';
import { sql } from 'kysely';
import { expect, test } from 'vitest';
import { LibService } from '../lib.service';
import type { RawRow } from '../schema/table';
import { createMigratedPostgres } from '../testing/test-database';
import { describeOnBoth } from '../testing/use-database';
import { openPostgres } from './open-postgres';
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

test('of two desktops on one server, the second waits for what the first does alone, or gives up', async () => {
  const settings = await createMigratedPostgres();
  const [first, second] = [await openPostgres(settings), await openPostgres(settings)];
  const steps: string[] = [];
  const ends = Promise.withResolvers<void>();
  const cancellation = new AbortController();
  const started = Promise.withResolvers<void>();
  const work = first.alone('queue', cancellation.signal, async () => {
    started.resolve();
    await ends.promise;
    steps.push('first');
  });
  await started.promise;
  const givesUp = second.alone('queue', AbortSignal.abort('cancel'), async () => steps.push('given up'));
  await expect(givesUp).rejects.toBe('cancel');
  const next = second.alone('queue', cancellation.signal, async () => steps.push('second'));
  await second.alone('another', cancellation.signal, async () => steps.push('another'));
  const changes = Array.from({ length: 20 }, () =>
    second.beside(['another', 'queue'], async () => steps.push('change')),
  );
  await sql`select 1`.execute(second.db).then(() => steps.push('read'));
  ends.resolve();
  await Promise.all([work, next, ...changes]);
  expect(steps.slice(0, 3)).toEqual(['another', 'read', 'first']);
  expect(steps).toHaveLength(24);

  const read = () => sql`select 1`.execute(first.db);
  await Promise.all(Array.from({ length: 20 }, (_, job) => first.unlessTaken(`job ${job}`, read)));
  await Promise.all([first.close(), second.close()]);
});
