import { sql } from 'kysely';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import { UpdateRowsQuery } from '../../queries/update-rows.query';
import { Column, Table } from '../../schema/decorators';
import type { DatabaseConnection } from '../../source/database-connection';
import { sourceOf } from '../../source/sources';

export const NO_SECURE_STORAGE = 'the database password cannot be stored, because this system offers no secure storage';

export const UNREADABLE_PASSWORD =
  'the stored database password cannot be read: it comes from another computer, or the secure storage of this system is locked or missing';

/** The stored choice of database and motion folder. */
@Table('desktop_database_entity')
export class DesktopDatabaseEntity {
  static readonly onlyId = 1;

  @Column('integer') id = 1;
  @Column('text') databaseType?: DatabaseConnection['type'];
  @Column('integer') pgPort?: number;
  @Column('text') pgDatabase?: string;
  @Column('text') pgUsername?: string;
  /** Encrypted by the system's secure storage, as Base64. */
  @Column('text') pgPassword?: string;
  @Column('text') pgHost?: string;
  @Column('text') motionBinPath!: string;

  static async fromDto({
    type,
    motionBinPath,
    postgresConnection,
  }: DatabaseConnection): Promise<DesktopDatabaseEntity> {
    const row = new DesktopDatabaseEntity();
    row.databaseType = type;
    row.motionBinPath = motionBinPath;
    if (type === 'postgres' && postgresConnection) {
      row.pgPort = postgresConnection.port;
      row.pgDatabase = postgresConnection.database;
      row.pgUsername = postgresConnection.username;
      row.pgHost = postgresConnection.host;
      row.pgPassword = postgresConnection.password ? await encrypt(postgresConnection.password) : undefined;
    }
    return row;
  }

  static syncColumns() {
    return ['pgPort', 'pgDatabase', 'pgUsername', 'pgPassword', 'pgHost', 'databaseType', 'motionBinPath'];
  }

  static isSqliteOnly() {
    return true;
  }

  /** The record holds the password in clear: it is for the shell's own use. */
  async toDto(): Promise<DatabaseConnection> {
    const { pgPort: port, pgDatabase: database, pgUsername: username, pgHost: host } = this;
    return ConvertUtil.deleteEmpty({
      type: this.databaseType ?? 'sqlite',
      motionBinPath: this.motionBinPath,
      postgresConnection:
        this.databaseType === 'postgres'
          ? { port, database, username, password: this.pgPassword && (await decrypt(this.pgPassword)), host }
          : undefined,
      defaultMotionPath: Lib.config.motionBinPath,
    });
  }

  /** For a password that is still in clear. */
  async encryptPassword(): Promise<void> {
    if (!this.pgPassword || !(await Lib.provider.secureStorage.isAvailable())) return;
    this.pgPassword = await encrypt(this.pgPassword);
    await UpdateRowsQuery.instanceById(this);
    // Until a checkpoint, the file itself would keep the old page.
    await sql`pragma wal_checkpoint(truncate)`.execute(sourceOf(DesktopDatabaseEntity).db);
  }
}

async function encrypt(password: string): Promise<string> {
  const { secureStorage } = Lib.provider;
  if (!(await secureStorage.isAvailable())) {
    throw NO_SECURE_STORAGE;
  }
  return (await secureStorage.encrypt(password)).toString('base64');
}

/** What cannot be decrypted is taken as it is: earlier versions stored the password in clear. */
function decrypt(stored: string): Promise<string> {
  return Lib.provider.secureStorage.decrypt(Buffer.from(stored, 'base64')).catch(() => stored);
}
