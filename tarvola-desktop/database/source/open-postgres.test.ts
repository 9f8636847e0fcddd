/*
 * Checks against a throwaway cluster that `openPostgres` encrypts where it can and does without
 * where the server admits only plain connections. Each round changes the server through one
 * source, closes it and opens a second, because a connection keeps the encryption it began with.
 * The second round builds on the first, whose certificate and `ssl = on` stay in place.
 */
import { sql } from 'kysely';
import { expect, onTestFinished, test } from 'vitest';
import { joinCluster, newClusterPlace, removeCluster } from '#desktop/migrations/testing/postgres-cluster';
import type { RawRow } from '../schema/table';
import { openPostgres } from './open-postgres';

/** The server's programs run in its data folder. */
const useEncryption = [
  `copy (select) to program 'openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=elsewhere -keyout server.key -out server.crt'`,
  'alter system set ssl = on',
];
/**
 * Replaces the whole access file by one line, so a connection of the other kind matches no entry
 * and is refused. The reload also puts an earlier `ssl = on` into effect.
 */
const admitOnly = (kind: string) => [
  `copy (select '${kind} all all all scram-sha-256') to program 'cat > pg_hba.conf'`,
  'select pg_reload_conf()',
];

test('connections are encrypted, unless the server admits only others', async () => {
  const place = newClusterPlace();
  onTestFinished(() => removeCluster(place));
  const { user: username, ...server } = await joinCluster(place);
  const open = () => openPostgres({ ...server, username, database: 'postgres' });

  for (const { steps, ssl } of [
    { steps: [...useEncryption, ...admitOnly('hostssl')], ssl: true },
    { steps: admitOnly('hostnossl'), ssl: false },
  ]) {
    const former = await open();
    for (const step of steps) await sql.raw(step).execute(former.db);
    await former.close();

    const source = await open();
    const statement = sql<RawRow>`select ssl from pg_stat_ssl where pid = pg_backend_pid()`;
    const portions = source.portions({ preparations: [], statement, portionSize: 1 });
    // The reading's transaction stays open after its first row, so the other statement needs a
    // second connection, while the lock is held on one from the other pool.
    const reads = [portions.next(), source.unlessTaken('work', () => statement.execute(source.db))];
    expect(await Promise.all(reads)).toMatchObject([{ value: [{ ssl }] }, { result: { rows: [{ ssl }] } }]);
    await source.close();
  }
});
