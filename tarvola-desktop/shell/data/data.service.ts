import { writeFile } from 'node:fs/promises';
import { setTimeout } from 'node:timers/promises';
import { ErrorEnum } from '#common/error.enum';
import type { DatabaseConnectionDto, PostgresConnectionDto } from '#common/records/desktop';
import type { UserDto } from '#common/records/account/user';
import type { SuccessResult } from '#common/records/result';
import { EventDao } from '#desktop/database/dao/event.dao';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { CryptService } from '#desktop/database/crypt.service';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { ActivityEntity } from '#desktop/database/entities/events/activity.entity';
import { LibService } from '#desktop/database/lib.service';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { filterFor } from '#desktop/platform/dialogs/file-filter';
import { Platform } from '#desktop/platform/platform';
import { replaceFile } from '#desktop/platform/system/whole-file';
import { CatchUtil } from '#desktop/support/catch.util';
import type { AppConfig, DbConfig } from '#desktop/support/config/config';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { ApiService } from '#desktop/sync/rest/api.service';
import { SyncService } from '#desktop/sync/sync.service';
import { ChangeOrder } from '#desktop/sync/upload/change-order';
import { readWaitingWork, type WaitingWork } from '#desktop/sync/upload/waiting-work';
import { AppService } from '../app/app.service';
import { WindowService } from '../windows/window.service';
import { DatabaseSwitch } from './database-switch';

const publicFields = ['host', 'port', 'database', 'username'] as const;

const answerTimeLimit = 15_000;

const isPort = (port: number) => Number.isInteger(port) && port > 0 && port <= 65_535;

/** A change that is still on its way may have to wait for the cloud too. Activity always stays, as the cloud takes none. */
async function readSettledWork(): Promise<WaitingWork> {
  await ChangeOrder.settled();
  const work = await readWaitingWork();
  const collarIds = await SelectQuery.event.deviceIdsOnlyHere(ActivityEntity);
  const activity = collarIds.length > 0 ? [`activity of collar ${collarIds.join(', ')}`] : [];
  return { ...work, local: [...work.local, ...activity] };
}

/** A server that is gone, or no longer answers, must not block the way back to the file. */
function readWhileAnswering(): Promise<WaitingWork> {
  const unknown: WaitingWork = { unsent: [], local: ['changes that cannot be read now'], notices: [] };
  const silence = setTimeout(answerTimeLimit, unknown, { ref: false });
  return Promise.race([readSettledWork(), silence]).catch(() => unknown);
}

/** Both would go on in the other database. */
function refuseWhileStoring(): void {
  if (Lib.synchronizing) throw ErrorEnum.ALREADY_SYNCHRONIZING;
  if (ConnectionService.getActiveDownloads().length > 0) {
    throw 'A download from a device is running. Try again when it has ended.';
  }
}

/**
 * Lets the user sign in offline to the database in use. The one that was left may be silent, so the hash is made anew. A
 * change of the account that waits here stays.
 */
async function admitUser(known: UserDto = { email: Lib.userEmail }): Promise<void> {
  const user = (await SelectQuery.own(UserEntity)) ?? UserEntity.fromDto(known);
  user.passwordHash = await CryptService.createHash(Lib.provider.getUserPassword());
  await InsertQuery.orSync(user);
}

/** Where the local data lives, the files that pages hand over, and the file dialogs. */
export class DataService {
  private static markerIconDir: string;
  private static sqlitePath: string;
  private static readonly markerIconFiles = new Set<string>();

  static set(app: AppConfig, db: DbConfig): void {
    DataService.markerIconDir = app.markerIcons;
    DataService.sqlitePath = db.sqlitePath;
    DataService.markerIconFiles.clear();
  }

  @CatchUtil.success
  static async connectToPostgres(connection: PostgresConnectionDto): Promise<SuccessResult> {
    const isComplete = publicFields.every((field) => connection?.[field]);
    if (!isComplete || !isPort(connection.port)) throw ErrorEnum.INVALID_INPUT;
    const current = LibService.databaseConnection?.postgresConnection;
    const isSameServer = publicFields.every((field) => String(current?.[field]) === String(connection[field]));
    if (isSameServer && (current?.password ?? '') === (connection.password ?? '')) throw ErrorEnum.DB_ALREADY_CONNECTED;

    return DataService.switchDatabase(async () => {
      const known = (await SelectQuery.own(UserEntity))?.toDto();
      await LibService.setPostgres(connection, () => admitUser(known));
    });
  }

  @CatchUtil.success
  static async connectToSqlite(): Promise<SuccessResult> {
    if (LibService.databaseConnection?.type === 'sqlite') throw ErrorEnum.DB_ALREADY_CONNECTED;
    return DataService.switchDatabase(async () => {
      await LibService.setSqlite();
      await admitUser();
    }, true);
  }

  static getDatabaseConnection(): DatabaseConnectionDto {
    const { type = 'sqlite', postgresConnection } = LibService.databaseConnection ?? {};
    const connection = { type, sqlitePath: DataService.sqlitePath, ...LibService.motionConnection() };
    if (!postgresConnection) return connection;
    const { host = '', port = 0, database = '', username = '' } = postgresConnection;
    return { ...connection, postgresConnection: { host, port, database, username } };
  }

  @CatchUtil.success
  static async setMotionBinPath(): Promise<SuccessResult> {
    const folder = await DataService.selectDir();
    if (!folder) throw ErrorEnum.CANCEL;
    return DataService.applyMotionBinPath(folder);
  }

  @CatchUtil.success
  static resetMotionBinPath(): Promise<SuccessResult> {
    return DataService.applyMotionBinPath(Lib.config.motionBinPath);
  }

  @CatchUtil.success
  static async openPath(path?: string): Promise<SuccessResult> {
    const folder = path || LibService.motionConnection().motionBinPath;
    if (!folder || !FileUtil.access(folder)) throw ErrorEnum.NO_ACCESS;
    const failure = await Platform.app.openPath(folder);
    if (failure) throw failure;
    return { success: true };
  }

  @CatchUtil.success
  static async saveFile(content: string | Uint8Array, fileName = '', title?: string): Promise<SuccessResult> {
    const path = await DataService.selectSavePath(fileName, title);
    if (!path) throw ErrorEnum.CANCEL;
    await replaceFile(path, (temporary) => writeFile(temporary, content));
    return { success: true };
  }

  @CatchUtil.success
  static async createMarkerIconFile(id: number, color: string): Promise<SuccessResult> {
    // Drawing comes first: it refuses a number or colour that could lead out of the folder.
    const svg = FileUtil.svg(id, color);
    const name = `${id}${color}.svg`;
    if (!DataService.markerIconFiles.has(name)) {
      FileUtil.write(DataService.markerIconDir, name, svg);
      DataService.markerIconFiles.add(name);
    }
    return { success: true };
  }

  static selectSavePath(fileName: string, title = 'Save File'): Promise<string | undefined> {
    const parent = WindowService.tarvola;
    return Platform.dialogs.save({ title, parent, defaultPath: fileName, filter: filterFor(fileName) });
  }

  static selectDir(title = 'Select Directory'): Promise<string | undefined> {
    return Platform.dialogs.openFolder({ title, parent: WindowService.tarvola });
  }

  static selectFiles(extensions: string[], title = 'Select Files'): Promise<string[]> {
    const filter = { name: 'Allowed Files', extensions };
    return Platform.dialogs.openFiles({ title, parent: WindowService.tarvola, filter });
  }

  /**
   * What waits for the cloud is sent first, because nothing is sent from a database that is not in use. The switch also
   * waits for the imports and changes that have begun. The run after it decides only how recent the data are.
   */
  private static async switchDatabase(connect: () => Promise<void>, isWayBack = false): Promise<SuccessResult> {
    refuseWhileStoring();
    const { loginEnd } = ApiService;
    const read = isWayBack ? readWhileAnswering : readSettledWork;
    const left = LibService.databaseConnection?.type === 'postgres' ? 'PostgreSQL' : 'SQLite';
    await EventDao.importsSettled();
    // Whether the run succeeds shows in what still waits after it.
    if ((await read()).unsent.length > 0) await AppService.sync(false);

    loginEnd.throwIfAborted();
    return DatabaseSwitch.during(async () => {
      refuseWhileStoring();
      Lib.synchronizing = true;
      const staying = await DataService.exchange(connect, read, isWayBack).finally(() => (Lib.synchronizing = false));
      // The next sign-in synchronises.
      if (loginEnd.aborted) return { success: true };
      const { success, error } = await AppService.sync(false);
      const state = SyncService.latest ? 'is as it was last synchronized' : 'has none of your data yet';
      const failure = `Synchronization failed, so this database ${state}.`;
      const notice = [
        ...(success ? [] : [error?.startsWith(ErrorEnum.PARTLY_SYNCHRONIZED) ? error : failure]),
        ...(staying ? [`Only in the ${left} database until you go back to it: ${staying}.`] : []),
      ].join(' ');
      if (notice) AppService.send('app', 'onLog', notice, 'info');
      return { success: true };
    });
  }

  /** Answers what only the database that is left holds. */
  private static async exchange(
    connect: () => Promise<void>,
    read: () => Promise<WaitingWork>,
    isWayBack: boolean,
  ): Promise<string> {
    await EventDao.importsSettled();
    const { unsent, local, notices } = await read();
    if (unsent.length > 0 && !isWayBack) {
      throw `${unsent.join(' and ')} must reach the cloud first. Synchronize and try again.`;
    }
    const left = LibService.getSource();
    await connect();
    await WorkNoticeDao.bringWorkNotices(notices, left);
    await SyncService.setLatest();
    return [...unsent, ...local].join(', ');
  }

  private static async applyMotionBinPath(folder: string): Promise<SuccessResult> {
    if (!FileUtil.access(folder)) throw ErrorEnum.NO_ACCESS;
    if (folder === LibService.motionConnection().motionBinPath) throw ErrorEnum.PATH_ALREADY_SET;
    await LibService.setMotionBinPath(folder);
    await MotionDao.scanFiles(true);
    return { success: true };
  }
}
