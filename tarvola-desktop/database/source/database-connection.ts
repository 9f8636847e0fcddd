import type { DatabaseConnectionDto, PostgresConnectionDto } from '#common/records/desktop';

/** The client falls back on its defaults for what is left out. */
export type PostgresConnection = Partial<PostgresConnectionDto>;

/** The database choice as the shell keeps it, with the password. */
export interface DatabaseConnection extends Omit<DatabaseConnectionDto, 'sqlitePath' | 'postgresConnection'> {
  sqlitePath?: string;
  postgresConnection?: PostgresConnection;
}
