/*
 * Checks the requests of pages that concern local storage and passes them on: database changes to
 * DatabaseSwitch, the motion folder to LibService, and dialogs to the platform. Refusals are
 * thrown as ErrorEnum values before anything is changed. The paths and the record of written icons
 * are static, so set has to run before they are used.
 */
import { writeFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import type { DatabaseConnectionDto, PostgresConnectionDto } from '#common/records/desktop';
import type { SuccessResult } from '#common/records/result';
import { LibService } from '#desktop/database/lib.service';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { filterFor } from '#desktop/platform/dialogs/file-filter';
import { Platform } from '#desktop/platform/platform';
import { replaceFile } from '#desktop/platform/system/whole-file';
import { CatchUtil } from '#desktop/support/catch.util';
import type { AppConfig, DbConfig } from '#desktop/support/config/config';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { AppService } from '../app/app.service';
import { WindowService } from '../windows/window.service';
import { DatabaseSwitch } from './database-switch';

const publicFields = ['host', 'port', 'database', 'username'] as const;

/**
 * Whole numbers from 1 to 65,535 pass. A port given as text is refused, because Number.isInteger
 * does not convert.
 */
const isPort = (port: number) => Number.isInteger(port) && port > 0 && port <= 65_535;

/**
 * Handed to the switch as a function, so that DatabaseSwitch decides when the synchronisation
 * runs.
 */
const synchronize = () => AppService.sync(false);

/**
 * Waits for the change and passes its message to the pages as a log line. An empty message means
 * there is nothing to tell, and a failed change rejects here without one.
 */
async function announce(change: Promise<string>): Promise<SuccessResult> {
  const notice = await change;
  if (notice) AppService.send('app', 'onLog', notice, 'info');
  return { success: true };
}

/** Where the local data lives, the files that pages hand over, and the file dialogs. */
export class DataService {
  private static markerIconDir: string;
  private static sqlitePath: string;
  /**
   * Names of the icon files written since the last call of set, so that the same icon is not
   * written again.
   */
  private static readonly markerIconFiles = new Set<string>();

  static set(app: AppConfig, db: DbConfig): void {
    DataService.markerIconDir = app.markerIcons;
    DataService.sqlitePath = db.sqlitePath;
    // The folder may be another one now, so files noted earlier say nothing about it.
    DataService.markerIconFiles.clear();
  }

  @CatchUtil.success
  static async connectToPostgres(connection: PostgresConnectionDto): Promise<SuccessResult> {
    // An empty text or port 0 counts as missing. The password is not among these fields and may be
    // left out.
    const isComplete = publicFields.every((field) => connection?.[field]);
    if (!isComplete || !isPort(connection.port)) throw ErrorEnum.INVALID_INPUT;
    const current = LibService.databaseConnection?.postgresConnection;
    // Compared as text, so the port 5432 equals '5432'.
    const isSameServer = publicFields.every((field) => String(current?.[field]) === String(connection[field]));
    // A missing password equals an empty one. The same server with a different password is not
    // refused, so changed credentials can be applied.
    if (isSameServer && (current?.password ?? '') === (connection.password ?? '')) throw ErrorEnum.DB_ALREADY_CONNECTED;

    return announce(DatabaseSwitch.toPostgres(connection, synchronize));
  }

  @CatchUtil.success
  static async connectToSqlite(): Promise<SuccessResult> {
    if (LibService.databaseConnection?.type === 'sqlite') throw ErrorEnum.DB_ALREADY_CONNECTED;
    return announce(DatabaseSwitch.toSqlite(synchronize));
  }

  static getDatabaseConnection(): DatabaseConnectionDto {
    const { type = 'sqlite', postgresConnection } = LibService.databaseConnection ?? {};
    const connection = { type, sqlitePath: DataService.sqlitePath, ...LibService.motionConnection() };
    if (!postgresConnection) return connection;
    const { host = '', port = 0, database = '', username = '' } = postgresConnection;
    // The fields are picked one by one so that the password does not go out with them.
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
    // Goes through the same checks as a chosen folder, so a reset is refused when the configured
    // folder is already in use.
    return DataService.applyMotionBinPath(Lib.config.motionBinPath);
  }

  @CatchUtil.success
  static async openPath(path?: string): Promise<SuccessResult> {
    // Without a path, the current motion folder is opened.
    const folder = path || LibService.motionConnection().motionBinPath;
    if (!folder || !FileUtil.access(folder)) throw ErrorEnum.NO_ACCESS;
    const failure = await Platform.app.openPath(folder);
    // openPath reports a failure as its result instead of rejecting, so it has to be thrown here.
    if (failure) throw failure;
    return { success: true };
  }

  @CatchUtil.success
  static async saveFile(content: string | Uint8Array, fileName = '', title?: string): Promise<SuccessResult> {
    const path = await DataService.selectSavePath(fileName, title);
    // A dialog closed without a choice gives no path, which counts as a cancellation and not as a
    // success.
    if (!path) throw ErrorEnum.CANCEL;
    // The content is written to the temporary path that replaceFile supplies, not straight to the
    // chosen one.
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
      // Noted after the write, so that an icon whose writing throws is tried again next time.
      DataService.markerIconFiles.add(name);
    }
    return { success: true };
  }

  static selectSavePath(fileName: string, title = 'Save File'): Promise<string | undefined> {
    const parent = WindowService.tarvola;
    // The suggested name also determines the file filter of the dialog.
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
   * Both checks come before the path is stored, so a refused folder leaves the setting as it was.
   * The scan has to follow the change, because it is meant for the files of the new folder.
   */
  private static async applyMotionBinPath(folder: string): Promise<SuccessResult> {
    if (!FileUtil.access(folder)) throw ErrorEnum.NO_ACCESS;
    if (folder === LibService.motionConnection().motionBinPath) throw ErrorEnum.PATH_ALREADY_SET;
    await LibService.setMotionBinPath(folder);
    await MotionDao.scanFiles(true);
    return { success: true };
  }
}
