/*
 * Gathers the table lists of the separate areas into one list and wraps it in a single revision
 * that creates them. The list is a function because the catalogue tables depend on the database
 * kind, which is known only once a dialect is handed to the change.
 */
import type { DatabaseKind } from '../schema/dialect';
import type { Table } from '../schema/table';
import { createTables } from '../schema/table-changes';
import { catalogueTables } from './initial/catalogue-tables';
import { desktopTables } from './initial/desktop-tables';
import { eventTables } from './initial/event-tables';
import { itemTables } from './initial/item-tables';
import { memberTables } from './initial/member-tables';
import { motionTables } from './initial/motion-tables';
import { scheduleTables } from './initial/schedule-tables';
import { downloadMarkerTables, uploadQueueTables } from './initial/sync-tables';
import { shareTable, userTables } from './initial/user-tables';
import type { Revision } from './revision';

/** The tables of the first release. They stay as they are: every later change is a revision of its own. */
export const initialTables = (kind: DatabaseKind): Table[] => [
  ...desktopTables,
  ...eventTables,
  ...itemTables,
  ...scheduleTables,
  shareTable,
  ...motionTables,
  ...catalogueTables(kind),
  ...downloadMarkerTables,
  ...uploadQueueTables,
  ...userTables,
  ...memberTables,
];

/**
 * The change is a function of schema and dialect. When it runs, it builds the list for
 * `dialect.kind`, passes it to `createTables` and at once calls the change that comes back with
 * the same two arguments. Calling `createTables` while the module loads would need a kind that
 * nobody has supplied yet.
 */
export const initialSchema: Revision = {
  sqlite: 'InitialSqlite1744121094203',
  postgres: 'InitialPostgres1744121301305',
  changes: [(schema, dialect) => createTables(...initialTables(dialect.kind))(schema, dialect)],
};
