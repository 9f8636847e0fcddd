import { setTimeout } from 'node:timers/promises';
import { ErrorEnum } from '#common/error.enum';
import type { UserDto } from '#common/records/account/user';
import type { PostgresConnectionDto } from '#common/records/desktop';
import type { SuccessResult } from '#common/records/result';
import { CryptService } from '#desktop/database/crypt.service';
import { EventDao } from '#desktop/database/dao/event.dao';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { ActivityEntity } from '#desktop/database/entities/events/activity.entity';
import { LibService } from '#desktop/database/lib.service';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { cloudMessage } from '#desktop/support/failures/failure-text';
import { Lib } from '#desktop/support/lib';
import { ApiService } from '#desktop/sync/rest/api.service';
import { SyncService } from '#desktop/sync/sync.service';
import { ChangeOrder } from '#desktop/sync/upload/change-order';
import { readWaitingWork, type WaitingWork } from '#desktop/sync/upload/waiting-work';

/** Comes from the caller, because `AppService` loads the handlers of all changes, which ask this module first. */
type Synchronize = () => Promise<SuccessResult>;

const answerTimeLimit = 15_000;

/** The requests that store what devices have recorded. */
const recordingChannels = ['connectionCall.readData', 'event.fileImport', 'terminalConnection.downloadData'];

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

/**
 * Changes the database in use. While it is exchanged, nothing new is stored: it would stay behind in the old one, or be
 * split over both, and the new one may not know the user's devices yet. A change answers what the user has to know of it.
 */
export class DatabaseSwitch {
  private static running?: Promise<string>;

  static toPostgres(connection: PostgresConnectionDto, synchronize: Synchronize): Promise<string> {
    return DatabaseSwitch.do(synchronize, async () => {
      const known = (await SelectQuery.own(UserEntity))?.toDto();
      await LibService.setPostgres(connection, () => admitUser(known));
    });
  }

  static toSqlite(synchronize: Synchronize): Promise<string> {
    const connect = async () => {
      await LibService.setSqlite();
      await admitUser();
    };
    return DatabaseSwitch.do(synchronize, connect, true);
  }

  /** Completes when the database does not change any more. */
  static async settled(): Promise<void> {
    await DatabaseSwitch.running?.catch(() => undefined);
  }

  static checkChannel(name: string): void {
    if (recordingChannels.includes(name)) DatabaseSwitch.checkChange();
  }

  static checkChange(): void {
    if (DatabaseSwitch.running) throw 'The database is being changed. Try again when that is done.';
  }

  /**
   * What waits for the cloud is sent first, because nothing is sent from a database that is not in use. The switch also
   * waits for the imports and changes that have begun. The run after it decides only how recent the data are.
   */
  private static async do(synchronize: Synchronize, connect: () => Promise<void>, isWayBack = false): Promise<string> {
    refuseWhileStoring();
    const { loginEnd } = ApiService;
    const read = isWayBack ? readWhileAnswering : readSettledWork;
    const left = LibService.databaseConnection?.type === 'postgres' ? 'PostgreSQL' : 'SQLite';
    await EventDao.importsSettled();
    // Whether the run succeeds shows in what still waits after it.
    if ((await read()).unsent.length > 0) await synchronize();

    loginEnd.throwIfAborted();
    return DatabaseSwitch.during(async () => {
      refuseWhileStoring();
      Lib.synchronizing = true;
      const staying = await DatabaseSwitch.exchange(connect, read, isWayBack).finally(
        () => (Lib.synchronizing = false),
      );
      // The next sign-in synchronises.
      if (loginEnd.aborted) return '';
      const { success, error } = await synchronize();
      const state = SyncService.latest ? 'is as it was last synchronized' : 'has none of your data yet';
      const cause = cloudMessage(error).replace(/\.?$/, '.');
      const failure = `Synchronization failed, so this database ${state}. Cause: ${cause}`;
      return [
        ...(success ? [] : [error?.startsWith(ErrorEnum.PARTLY_SYNCHRONIZED) ? error : failure]),
        ...(staying ? [`Only in the ${left} database until you go back to it: ${staying}.`] : []),
      ].join(' ');
    });
  }

  private static during(work: () => Promise<string>): Promise<string> {
    // A second switch would end the refusals of the first.
    DatabaseSwitch.checkChange();
    DatabaseSwitch.running = work().finally(() => (DatabaseSwitch.running = undefined));
    return DatabaseSwitch.running;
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
}
