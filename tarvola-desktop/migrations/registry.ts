import { initialSchema } from './history/initial-schema';
import { revisions2025 } from './history/revisions-2025';
import { revisions2026 } from './history/revisions-2026';
import type { Migration, QueryRunner } from './migration';
import { postgresDialect } from './postgres/postgres-dialect';
import { inOrder, type Schema } from './schema/change';
import type { Dialect } from './schema/dialect';
import { sqliteDialect } from './sqlite/sqlite-dialect';

const history = [initialSchema, ...revisions2025, ...revisions2026];

/** Every step of both series, each series oldest first. */
export const tarvolaMigration: readonly Migration[] = [...series(postgresDialect), ...series(sqliteDialect)];

/** Replays the history on a description of the schema, which gives every step its fixed statements. */
function series(dialect: Dialect): Migration[] {
  const schema: Schema = new Map();
  return history.flatMap(({ [dialect.kind]: name, changes }) => {
    if (!name) {
      return [];
    }
    const { up, down } = inOrder(...changes)(schema, dialect);
    return { name, up: sendAll(up), down: sendAll(down) };
  });
}

function sendAll(statements: readonly string[]) {
  return async (queryRunner: QueryRunner): Promise<void> => {
    for (const statement of statements) {
      await queryRunner.query(statement);
    }
  };
}
