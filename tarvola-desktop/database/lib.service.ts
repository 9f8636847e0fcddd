import { existsSync } from 'node:fs';
import { mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { ErrorEnum } from '#common/error.enum';
import { dropAllTables, runMigrations } from '#desktop/migrations/runner';
import type { Config } from '#desktop/support/config/config';
import { failureField } from '#desktop/support/failures/failure-text';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { DesktopDatabaseEntity, UNREADABLE_PASSWORD } from './entities/desktop/desktop-database.entity';
import { InsertQuery } from './queries/insert.query';
import { SelectRowsQuery } from './queries/select-rows.query';
import { UpdateQuery } from './queries/update.query';
import type { RowClass } from './schema/row-class';
import type { DataSource, Runner } from './source/data-source';
import type { DatabaseConnection, PostgresConnection } from './source/database-connection';
import { openSqlite } from './source/open-sqlite';
import { continueUploadTimes } from './source/upload-times';
import { sourceOf, sources } from './source/sources';

/** The code with which PostgreSQL refuses a password. */
const INVALID_PASSWORD = '28P01';

/** Owns the open databases and the user's choice between them. The process-wide flags are in `Lib`. */
export class LibService {
  /** The current choice and motion folder. It holds the PostgreSQL password, so it never goes to a page as it is. */
  static databaseConnection: DatabaseConnection | undefined;
  static isInitialConnection = false;

  /** A source that a switch leaves behind stays open, because operations under way still write to it. */
  private static opened: DataSource[] = [];

  /** Opens and migrates the SQLite file and, when that is the stored choice, the PostgreSQL database. */
  static async set(config: Pick<Config, 'app' | 'db' | 'motion'>): Promise<void> {
    await LibService.close();
    Lib.configure(config);
    LibService.isInitialConnection = true;
    try {
      await LibService.setSqlite();
      const stored = await SelectRowsQuery.one(DesktopDatabaseEntity);
      const choice = await stored?.toDto();
      await LibService.setMotionBinPath(choice?.motionBinPath ?? Lib.config.motionBinPath);
      if (stored && choice?.postgresConnection) await LibService.reopenPostgres(stored, choice.postgresConnection);
    } finally {
      LibService.isInitialConnection = false;
    }
  }

  static getSource(rowClass?: RowClass): DataSource {
    return sourceOf(rowClass);
  }

  /** Lends `work` a connection of the main store for itself. */
  static getRunner<Result>(work: (runner: Runner) => Promise<Result>): Promise<Result> {
    return sourceOf().withConnection(work);
  }

  /** Runs the statements that `work` sends to the class's database, or to the main store, all or not at all. */
  static transaction<Result>(work: () => Promise<Result>, rowClass?: RowClass): Promise<Result> {
    return sourceOf(rowClass).transaction(work);
  }

  static async setSqlite(): Promise<void> {
    const { sqlitePath, dropOnStart } = Lib.config;
    LogUtil.do(`Connecting to sqlite ${sqlitePath}`);
    // The file keeps its one connection: a second would find it locked by the first.
    const source = sources.sqlite ?? LibService.keep(openSqlite(sqlitePath));
    if (dropOnStart) {
      await LibService.drop(source);
    }
    await LibService.initDb(source);
    sources.sqlite = source;

    const choice: DatabaseConnection = { type: 'sqlite', sqlitePath, ...LibService.motionConnection() };
    const row = await DesktopDatabaseEntity.fromDto(choice);
    await (LibService.isInitialConnection ? InsertQuery.do(row) : InsertQuery.orSync(row));
    sources.main = source;
    LibService.databaseConnection = choice;
  }

  /**
   * `prepare` writes what the database needs before it is chosen. Changes nothing when it cannot be opened or written, or
   * its password cannot be stored safely.
   */
  static async setPostgres(postgresConnection: PostgresConnection, prepare?: () => Promise<void>): Promise<void> {
    LogUtil.do(`Connecting to postgres database ${postgresConnection.database} on ${postgresConnection.host}`);
    // Only those who use it wait for its client to load.
    const { openPostgres } = await import('./source/open-postgres');
    const source = LibService.keep(await openPostgres(postgresConnection));
    await LibService.initDb(source);

    const choice: DatabaseConnection = { type: 'postgres', postgresConnection, ...LibService.motionConnection() };
    const former = sources.main;
    sources.main = source;
    try {
      await prepare?.();
      if (!LibService.isInitialConnection) await InsertQuery.orSync(await DesktopDatabaseEntity.fromDto(choice));
    } catch (failure) {
      sources.main = former;
      throw failure;
    }
    LibService.databaseConnection = choice;
  }

  static async setMotionBinPath(motionBinPath: string): Promise<void> {
    if (!LibService.isInitialConnection) {
      await UpdateQuery.byId(DesktopDatabaseEntity, { motionBinPath }, DesktopDatabaseEntity.onlyId);
    }
    if (LibService.databaseConnection) {
      LibService.databaseConnection.motionBinPath = motionBinPath;
    }
  }

  static motionConnection(): { motionBinPath: string; defaultMotionPath: string; motionBinAccess?: boolean } {
    return {
      motionBinPath: LibService.databaseConnection?.motionBinPath ?? Lib.config.motionBinPath,
      defaultMotionPath: Lib.config.motionBinPath,
      motionBinAccess: LibService.databaseConnection?.motionBinAccess,
    };
  }

  /** Drops every table of the main store and deletes the motion files. Refused in production. */
  static dropDb(): Promise<void> {
    return LibService.drop(sources.main);
  }

  static async close(): Promise<void> {
    const closing = LibService.opened.splice(0);
    sources.sqlite = sources.main = LibService.databaseConnection = undefined;
    await Promise.all(closing.map((source) => source.close()));
  }

  /** Only the server can tell a password in clear from one that was encrypted on another computer. */
  private static async reopenPostgres(stored: DesktopDatabaseEntity, connection: PostgresConnection): Promise<void> {
    const isAsStored = connection.password === stored.pgPassword;
    await LibService.setPostgres(connection).catch((failure: unknown) => {
      throw isAsStored && failureField(failure, 'code') === INVALID_PASSWORD ? UNREADABLE_PASSWORD : failure;
    });
    if (isAsStored) await stored.encryptPassword();
  }

  private static keep(source: DataSource): DataSource {
    LibService.opened.push(source);
    return source;
  }

  private static async initDb(source: DataSource): Promise<void> {
    // A motion folder on a drive that is gone must not keep the database shut; the motion scan reports it.
    await mkdir(LibService.motionConnection().motionBinPath, { recursive: true }).catch((error: unknown) =>
      LogUtil.do(`Cannot create the motion folder: ${error}`),
    );
    const migrate = () => runMigrations(source.db, source.kind, { log: (line) => LogUtil.do(line) });
    try {
      await migrate();
    } catch (error) {
      const failure = `Migration failed with error: ${error}.`;
      if (Lib.appType === 'prod') {
        throw failure;
      }
      LogUtil.do(`${failure} App is in ${Lib.appType} mode: database will be dropped and migrations rerun...`);
      await dropAllTables(source.db, source.kind);
      await migrate();
    }
    await continueUploadTimes(source);
  }

  private static async drop(source: DataSource | undefined): Promise<void> {
    LogUtil.do('Lib.dropDb');
    if (Lib.appType === 'prod' && !Lib.isAdmin) {
      throw ErrorEnum.CANNOT_DROP_IN_PROD;
    }
    if (source) {
      await dropAllTables(source.db, source.kind);
    }
    const folder = LibService.motionConnection().motionBinPath;
    const entries = existsSync(folder) ? await readdir(folder, { withFileTypes: true }) : [];
    for (const entry of entries.filter((entry) => entry.isFile())) {
      await rm(join(folder, entry.name));
    }
  }
}
