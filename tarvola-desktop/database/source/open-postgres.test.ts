import { sql } from 'kysely';
import { expect, onTestFinished, test } from 'vitest';
import { joinCluster, newClusterPlace, removeCluster } from '#desktop/migrations/testing/postgres-cluster';
import type { RawRow } from '../schema/table';
import { openPostgres } from './open-postgres';

/** The server's programs run in its data folder. */
const takeOnlyEncrypted = [
  `copy (select) to program 'openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=elsewhere -keyout server.key -out server.crt'`,
  `copy (select 'hostssl all all all scram-sha-256') to program 'cat > pg_hba.conf'`,
  'alter system set ssl = on',
  'select pg_reload_conf()',
];

test('a server that takes only encrypted connections gets no others', { timeout: 60_000 }, async () => {
  const place = newClusterPlace();
  onTestFinished(() => removeCluster(place));
  const { user: username, ...server } = await joinCluster(place);
  const settings = { ...server, username, database: 'postgres' };
  const plain = await openPostgres(settings);
  for (const step of takeOnlyEncrypted) await sql.raw(step).execute(plain.db);
  await plain.close();

  const source = await openPostgres(settings);
  const statement = sql<RawRow>`select ssl from pg_stat_ssl where pid = pg_backend_pid()`;
  const portions = source.portions({ preparations: [], statement, portionSize: 1 });
  const reads = [portions.next(), source.unlessTaken('work', () => statement.execute(source.db))];
  expect(await Promise.all(reads)).toMatchObject([{ value: [{ ssl: true }] }, { result: { rows: [{ ssl: true }] } }]);
  await source.close();
});
