import { Socket } from 'node:net';
import { Kysely, PostgresDialect, sql } from 'kysely';
import pg from 'pg';
import { LogUtil } from '#desktop/support/log.util';
import { type AnyTables, DataSource } from './data-source';
import type { PostgresConnection } from './database-connection';
import { endWhenSilent } from './silent-server';

const CONNECT_TIME_LIMIT = 15_000;

/** Whether to try without. Not after a refused login: its password would go out once more, in clear. */
function isRefusingEncryption(failure: unknown): boolean {
  if (failure instanceof pg.DatabaseError) return failure.routine === 'ClientAuthentication';
  return failure instanceof Error && failure.message === 'The server does not support SSL connections';
}

/** Only the connecting itself has a time limit; waiting for a free connection of a busy pool has none. */
class Client extends pg.Client {
  constructor(config?: pg.ClientConfig) {
    super({
      ...config,
      password: config?.password,
      connectionTimeoutMillis: CONNECT_TIME_LIMIT,
      // The time limit also ends a connection that could not even begin, to which the client does not listen yet.
      stream: () => new Socket().on('error', () => undefined),
    });
    // A lost connection also fails the statement that uses it; unheard, this event would end the process.
    this.on('error', () => undefined);
  }
}

/** Whether the server takes a new connection, or at least refuses it in its own words. */
async function isAnswering(settings: pg.ClientConfig): Promise<boolean> {
  const client = new Client(settings);
  try {
    await client.connect();
    void client.end();
    return true;
  } catch (error) {
    return error instanceof pg.DatabaseError;
  }
}

async function openWith(settings: pg.ClientConfig): Promise<DataSource> {
  const connections = () => {
    const pool = new pg.Pool({ ...settings, Client });
    pool.on('error', (error) => LogUtil.do(`Lost an idle connection to postgres: ${error.message}`));
    endWhenSilent(pool, () => isAnswering(settings));
    return new Kysely<AnyTables>({ dialect: new PostgresDialect({ pool }) });
  };
  const source = new DataSource('postgres', connections(), undefined, connections());
  try {
    await sql`select 1`.execute(source.db);
  } catch (error) {
    await source.close();
    // A host with several addresses fails with one error for each, inside an error without a message.
    throw error instanceof AggregateError ? error.errors[0] : error;
  }
  return source;
}

/**
 * Fails with the client's error when the server cannot be reached or refuses the login. Like PostgreSQL's own client,
 * encrypts under any certificate, and does without only where the server refuses that.
 */
export async function openPostgres({ host, port, username, password, database }: PostgresConnection) {
  // Times, cloud ids and counts are 64-bit columns, which the client delivers as text by default.
  pg.types.setTypeParser(pg.types.builtins.INT8, Number);
  // A desktop that has gone to sleep keeps its locks no longer than a minute.
  const options = '-c tcp_keepalives_idle=30 -c tcp_keepalives_interval=10 -c tcp_keepalives_count=3';
  const settings = { host, port, user: username, password, database, options };
  return openWith({ ...settings, ssl: { rejectUnauthorized: false } }).catch((failure: unknown) => {
    if (isRefusingEncryption(failure)) return openWith({ ...settings, ssl: false });
    throw failure;
  });
}
