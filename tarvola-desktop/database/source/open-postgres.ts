import { Kysely, PostgresDialect, sql } from 'kysely';
import pg from 'pg';
import { LogUtil } from '#desktop/support/log.util';
import { DataSource } from './data-source';
import type { PostgresConnection } from './database-connection';

const CONNECT_TIME_LIMIT = 15_000;

/** Only the connecting itself has a time limit; waiting for a free connection of a busy pool has none. */
class Client extends pg.Client {
  constructor(config?: pg.ClientConfig) {
    super({ ...config, password: config?.password, connectionTimeoutMillis: CONNECT_TIME_LIMIT });
    // A lost connection also fails the statement that uses it; unheard, this event would end the process.
    this.on('error', () => undefined);
  }
}

/** Fails with the client's error when the server cannot be reached or refuses the login. */
export async function openPostgres({ host, port, username, password, database }: PostgresConnection) {
  // Times, cloud ids and counts are 64-bit columns, which the client delivers as text by default.
  pg.types.setTypeParser(pg.types.builtins.INT8, Number);
  const pool = new pg.Pool({ host, port, user: username, password, database, Client });
  pool.on('error', (error) => LogUtil.do(`Lost an idle connection to postgres: ${error.message}`));
  const source = new DataSource('postgres', new Kysely({ dialect: new PostgresDialect({ pool }) }));
  try {
    await sql`select 1`.execute(source.db);
  } catch (error) {
    await source.close();
    // A host with several addresses fails with one error for each, inside an error without a message.
    throw error instanceof AggregateError ? error.errors[0] : error;
  }
  return source;
}
