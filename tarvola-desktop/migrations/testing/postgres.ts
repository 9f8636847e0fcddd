import { randomUUID } from 'node:crypto';
import pg from 'pg';
import {
  type ClusterPlace,
  joinCluster,
  newClusterPlace,
  type PostgresServer,
  removeCluster,
} from './postgres-cluster';

/** Can be passed to `pg.Pool` or `pg.Client` as it is. */
export interface PostgresDatabase extends PostgresServer {
  database: string;
}

const placeVariable = 'TARVOLA_TEST_POSTGRES';

/**
 * Global set-up for Vitest or Playwright: all workers of the run share one throw-away cluster, which starts when the
 * first of them asks for it. Returns the teardown.
 */
export default function shareCluster(): () => void {
  const place = newClusterPlace();
  process.env[placeVariable] = JSON.stringify(place);
  return () => removeCluster(place);
}

/** The run's server. A process without the global set-up gets a cluster of its own, which ends with it. */
export function postgresServer(): Promise<PostgresServer> {
  const shared = process.env[placeVariable];
  if (shared === undefined) {
    process.once('exit', shareCluster());
    return postgresServer();
  }
  const place: ClusterPlace = JSON.parse(shared);
  return joinCluster(place);
}

/** A new, empty database. It needs no cleaning up, but close your connections to it. */
export async function createPostgresDatabase(): Promise<PostgresDatabase> {
  const server = await postgresServer();
  const database = `test_${randomUUID().replaceAll('-', '')}`;
  const client = new pg.Client({ ...server, database: 'postgres' });
  await client.connect();
  try {
    await client.query(`create database ${database} template template0`);
  } finally {
    await client.end();
  }
  return { ...server, database };
}
