import { ErrorEnum } from '#common/error.enum';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { retryDeadlocks } from '#desktop/database/queries/write/retry-deadlocks';
import { MotionDao } from '#desktop/motion/store/motion.dao';
import { CatchUtil } from '#desktop/support/catch.util';
import type { SyncConfig } from '#desktop/support/config/config';
import { ConvertUtil } from '#desktop/support/convert.util';
import { ProgressTextEnum, SyncProgressEnum, type SyncStep } from '#desktop/support/enums/progress.enum';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { TimeUtil } from '#desktop/support/time.util';
import { ParameterSync } from './catalogue/parameter.sync';
import { EventApi } from './clients/event.api';
import { downloadSettings } from './events/download-settings';
import { EventDownloadSync } from './events/event-download.sync';
import { EventPrepareSync } from './events/event-prepare.sync';
import { EventUploadSync } from './events/event-upload.sync';
import { ApiService } from './rest/api.service';
import { ChangeOrder } from './upload/change-order';
import { redoWaitingChanges } from './upload/redo-waiting-changes';
import { UploadHelp } from './upload/upload.help';
import { UserUploadSync } from './upload/user-upload.sync';
import { readLeftovers } from './upload/waiting-work';
import { UserDeleteSync } from './user-data/user-delete.sync';
import { type UserDownload, UserDownloadSync } from './user-data/user-download.sync';
import { UserInsertSync } from './user-data/user-insert.sync';

/** Brings the signed-in user's local data and the cloud into line. Each step keeps what it wrote when a later one fails. */
export class SyncService {
  /** When the last complete run ended. */
  static latest?: number;

  private static leftovers?: string;
  private static canceller?: AbortController;
  private static running: Promise<unknown> = Promise.resolve();

  static get maxDownloadRequests() {
    return downloadSettings.maxDownloadRequests;
  }

  static set maxDownloadRequests(value) {
    downloadSettings.maxDownloadRequests = value;
  }

  static get downloadSliceSize() {
    return downloadSettings.downloadSliceSize;
  }

  static set downloadSliceSize(value) {
    downloadSettings.downloadSliceSize = value;
  }

  static get gtId() {
    return downloadSettings.gtId;
  }

  static set gtId(value) {
    downloadSettings.gtId = value;
  }

  static set(config: SyncConfig): void {
    downloadSettings.maxDownloadRequests = config.maxDownloadRequests;
    downloadSettings.downloadSliceSize = config.downloadSliceSize;
    EventUploadSync.maxUploadRequests = config.maxUploadRequests;
    EventUploadSync.uploadSliceSize = config.uploadSliceSize;
  }

  static async setLatest(): Promise<void> {
    SyncService.latest = (await SelectQuery.own(UserEntity))?.syncTimestamp;
  }

  static getLatestSyncTimestamp(): string | undefined {
    return ConvertUtil.timeToString(SyncService.latest);
  }

  static getLatestSyncLeftovers(): string | undefined {
    const { leftovers } = SyncService;
    SyncService.leftovers = undefined;
    return leftovers;
  }

  static getLatestSyncUploadLimitReachedCollarIds(): number[] {
    return [...EventUploadSync.uploadLimitReachedCollarIds];
  }

  /** One run. The caller hands a failure to `CatchUtil.sync`, and closes the progress window after a success. */
  @LogUtil.done
  static do(startConnection = false): Promise<void> {
    const run = SyncService.run(startConnection);
    SyncService.running = run.catch(CatchUtil.ignore());
    return run;
  }

  /** Cancels a run that is under way. Completes when it no longer writes, which it does as the signed-in user. */
  static async end(): Promise<void> {
    SyncService.canceller?.abort(ErrorEnum.CANCEL);
    await SyncService.running;
    SyncService.leftovers = undefined;
  }

  private static async run(startConnection: boolean): Promise<void> {
    if (Lib.isAdmin) return SyncService.adminSync(startConnection);
    Lib.synchronizing = true;
    const cancellation = SyncService.openProgressWindow();
    const onProgress = ProgressWindowService.whileOpen(ProgressWindowService.progress);
    const finished = (step: SyncStep) => {
      cancellation.throwIfAborted();
      onProgress(SyncProgressEnum[step], ProgressTextEnum[step]);
    };
    const maxId = EventApi.maxId();
    // Its failure shows where it is awaited; an earlier failure ends the run before that.
    maxId.catch(CatchUtil.ignore());
    const motionScan = SyncService.startMotionScan();

    await ParameterSync.do();
    finished('PARAMETER');
    const download = await SyncService.withoutChanges(cancellation, async () => {
      await UserUploadSync.do(cancellation);
      finished('USER_UPLOAD');
      downloadSettings.gtId = await maxId;
      return LibService.getSource().alone(UploadHelp.dataLock, cancellation, async () => {
        const userDownload = await UserDownloadSync.do();
        const { items, deployments } = userDownload;
        await UserUploadSync.findAnswers((kind, id) =>
          (kind === 'deployment' ? deployments : (items.get(kind) ?? [])).some((one) => one.id === id),
        );
        finished('USER_DOWNLOAD');
        await SyncService.replaceUserData(userDownload);
        return userDownload;
      });
    });
    finished('USER_INSERT');
    // The user's rights on the devices are known from here on.
    if (startConnection) Lib.provider.devices.start().catch(CatchUtil.ignore());
    await EventUploadSync.do(cancellation);
    finished('EVENT_UPLOAD');
    await EventDownloadSync.do(await EventPrepareSync.do(download), cancellation);
    finished('POSITION_DATA');
    await motionScan;

    onProgress(100);
    const syncTimestamp = TimeUtil.now();
    await UpdateQuery.own(UserEntity, { syncTimestamp });
    SyncService.latest = syncTimestamp;
    SyncService.leftovers = await readLeftovers();
    Lib.synchronizing = false;
  }

  /** The administration tool keeps only the catalogue. */
  static async adminSync(startConnection = false): Promise<void> {
    Lib.synchronizing = true;
    const motionScan = SyncService.startMotionScan();
    await ParameterSync.do();
    if (startConnection) Lib.provider.devices.start().catch(CatchUtil.ignore());
    await motionScan;
    Lib.synchronizing = false;
  }

  /**
   * A change that came between the sending of the queue and the replacing of the data would overtake older ones, or be
   * lost. The user's other computers may work with the same queue.
   */
  private static withoutChanges<Result>(cancellation: AbortSignal, work: () => Promise<Result>): Promise<Result> {
    const source = LibService.getSource();
    return ChangeOrder.alone(() => source.alone(UploadHelp.lockName(), cancellation, work));
  }

  /**
   * All or nothing. Stopped half-way, it would leave a user in the field without collars and animals, and devices that
   * pass for up to date without their parameters.
   */
  private static async replaceUserData(download: UserDownload): Promise<void> {
    const passwordHash = await UserInsertSync.passwordHash();
    const replaced = await retryDeadlocks(() =>
      LibService.transaction(async () => {
        const ended = await UserDeleteSync.do();
        await UserInsertSync.do(download, passwordHash);
        return ended;
      }),
    );
    UploadHelp.remember(replaced);
    await redoWaitingChanges();
    Lib.provider.send('app', 'onNumbersGiven', UploadHelp.earlierNumbers());
  }

  /** The scan runs beside the steps. Its failure says nothing about the cloud, so it does not end the run. */
  private static async startMotionScan(): Promise<void> {
    if (!Lib.isMobile) await MotionDao.scanFiles().catch(CatchUtil.log('scanFiles'));
  }

  /** Cancelling ends the pending requests. The signal also stops a run that is between two requests just then. */
  private static openProgressWindow(): AbortSignal {
    const canceller = new AbortController();
    SyncService.canceller = canceller;
    const onCancel = () => {
      canceller.abort(ErrorEnum.CANCEL);
      ApiService.cancel();
    };
    ProgressWindowService.sync({ text: ProgressTextEnum.START, onCancel });
    return canceller.signal;
  }
}
