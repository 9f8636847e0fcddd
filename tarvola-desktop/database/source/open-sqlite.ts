import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import Database from 'better-sqlite3';
import { type DatabaseConnection, Kysely, SqliteDialect, SqliteDriver } from 'kysely';
import { DataSource } from './data-source';

const CACHE_KILOBYTES = 65_536;
/** Every slice of a download rewrites the same index pages; rarer checkpoints copy each of them far less often. */
const CHECKPOINT_PAGES = 16_384;

export function openSqlite(path: string): DataSource {
  mkdirSync(dirname(path), { recursive: true });
  const database = new Database(path);
  try {
    database.pragma('journal_mode = wal');
    database.pragma('synchronous = normal');
    database.pragma('foreign_keys = on');
    database.pragma('secure_delete = fast');
    database.pragma(`cache_size = -${CACHE_KILOBYTES}`);
    database.pragma(`wal_autocheckpoint = ${CHECKPOINT_PAGES}`);
  } catch (error) {
    database.close();
    throw error;
  }
  return new DataSource('sqlite', new Kysely({ dialect: dialectOf(database) }), database);
}

/** On a full disk SQLite rolls back by itself. A second rollback would fail, and its error would hide the cause. */
function dialectOf(database: Database.Database): SqliteDialect {
  class Driver extends SqliteDriver {
    override async rollbackTransaction(connection: DatabaseConnection): Promise<void> {
      if (database.inTransaction) await super.rollbackTransaction(connection);
    }
  }
  return Object.assign(new SqliteDialect({ database }), { createDriver: () => new Driver({ database }) });
}
