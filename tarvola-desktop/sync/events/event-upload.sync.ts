import { ErrorEnum } from '#common/error.enum';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { SuccessResult } from '#common/records/result';
import { SyncDao } from '#desktop/database/dao/sync.dao';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import type { AbstractEventEntity } from '#desktop/database/entities/events/abstract-event.entity';
import { ActivityEntity } from '#desktop/database/entities/events/activity.entity';
import { CollarLogEntity } from '#desktop/database/entities/events/collar-log.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { LibService } from '#desktop/database/lib.service';
import { collarQueries } from '#desktop/database/queries/collar-queries';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { retryDeadlocks } from '#desktop/database/queries/write/retry-deadlocks';
import { InsertCustomQuery } from '#desktop/database/queries/write/insert-custom.query';
import { slices } from '#desktop/database/queries/write/slices';
import { CalculateHardware } from '#desktop/device-facts/calculate.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { EventApi } from '../clients/event.api';
import { workOff } from './work-off';

const uploadKinds = (): EventClass[] => [...EventHelp.upload(), ...(Lib.isAdmin ? [ActivityEntity] : [])];

export const lockName = (target: EventClass, deviceId: number) => `${EventHelp.toType(target)} ${deviceId}`;

/** An event read from the device itself counts as the collar's own, whichever way the collar had meant to send it. */
function toUploadDto(row: AbstractEventEntity): AnyEventDto {
  const dto = row.toDto();
  return dto.downloadTs && dto.originCode !== 'TERMINAL' ? { ...dto, originCode: 'COLLAR' } : dto;
}

/** Judges anew the positions that a slow clock has made invalid, as they lay in the future when they were read. */
async function judgeAnew(rows: AbstractEventEntity[]): Promise<void> {
  const invalid = rows
    .filter((row) => row instanceof PositionEntity)
    .filter((row) => !row.isValid && row.idData == null);
  for (const row of invalid) CalculateHardware.valid(row);
  const keys = invalid.filter(({ isValid }) => isValid).map(({ composite }) => composite);
  if (keys.length > 0) await UpdateQuery.byKey(PositionEntity, { isValid: true }, ['composite', keys]);
}

/** Sends the events that were read from collars or imported here, and that the cloud does not have yet. */
export class EventUploadSync {
  static maxUploadRequests: number;
  static uploadSliceSize: number;
  /** The collars that have met the cloud's event limit since the last step began. */
  static readonly uploadLimitReachedCollarIds = new Set<number>();
  /** The latest upload of each collar and kind. */
  private static readonly uploads = new Map<string, Promise<void>>();

  /** The step of a synchronisation. A failed upload does not end it; its events stay pending. */
  @LogUtil.done
  static async do(cancellation: AbortSignal): Promise<void> {
    if (Lib.isAdmin) return;
    EventUploadSync.uploadLimitReachedCollarIds.clear();
    const collarIds = await SelectQuery.event.findUploadDeviceIds();
    if (collarIds.length === 0) return;
    const disabled = await SelectQuery.id.byKey(DesktopDeviceEntity, ['id', collarIds], ['disableSync', true]);
    const enabled = collarIds.filter((id) => !disabled.includes(id));
    for (const target of uploadKinds()) {
      const candidates = target === CollarLogEntity ? collarIds : enabled;
      for (const id of await SelectQuery.event.waitingDeviceIds(target, candidates)) {
        LogUtil.do(`Uploading ${EventHelp.toPathString(target)} events of collar ${id}...`);
        await EventUploadSync.doSingle(target, id, cancellation).catch(CatchUtil.ignore());
        cancellation.throwIfAborted();
      }
    }
    await EventUploadSync.clearMarks(collarIds);
  }

  /**
   * Uploads a collar's pending events of one kind, and fails when a slice of them did. A call during another one waits
   * for it, and sends what is left then. What another desktop on the same server is sending is left to that one, and
   * what then still waits to the next synchronisation.
   */
  static doSingle(target: EventClass, deviceId: number, cancellation?: AbortSignal): Promise<void> {
    const key = lockName(target, deviceId);
    const former = EventUploadSync.uploads.get(key);
    const upload = async () => {
      await former?.catch(CatchUtil.ignore());
      if (target === ActivityEntity && (await collarQueries.isFernwayCollar(deviceId))) return;
      await LibService.getSource().unlessTaken(key, async () => {
        const keys = await SelectQuery.event.uploadKeys(target, deviceId);
        await EventUploadSync.parallelUpload(target, deviceId, keys, cancellation);
      });
    };
    const latest = upload();
    EventUploadSync.uploads.set(key, latest);
    return latest;
  }

  static async doAllSingle(deviceId: number): Promise<void> {
    for (const target of uploadKinds()) await EventUploadSync.doSingle(target, deviceId);
  }

  static async parallelUpload(
    target: EventClass,
    deviceId: number,
    keys: readonly string[],
    cancellation?: AbortSignal,
  ): Promise<void> {
    const failures: string[] = [];
    await workOff(
      [...slices(keys, EventUploadSync.uploadSliceSize)],
      EventUploadSync.maxUploadRequests,
      async (slice) => {
        cancellation?.throwIfAborted();
        // Another computer that uses the same database may have sent some of them meanwhile.
        const rows = await SelectQuery.byKey(target, ['composite', [...slice]], ['isUploaded', false]);
        if (rows.length === 0) return;
        await judgeAnew(rows);
        const result = await EventUploadSync.call(target, rows.map(toUploadDto));
        if (!result.success) return void failures.push(String(result.error));
        const keys = rows.map(({ composite }) => composite);
        await retryDeadlocks(() => UpdateQuery.byKey(target, { isUploaded: true }, ['composite', keys]));
      },
    );

    const limitFailure = failures.find((failure) => failure.includes(ErrorEnum.TOO_MANY_EVENTS_TAG));
    if (limitFailure) {
      if (!Lib.isAdmin) await SyncDao.disableCollarSync(deviceId);
      EventUploadSync.uploadLimitReachedCollarIds.add(deviceId);
    }
    if (failures.length > 0) throw limitFailure ?? failures.at(-1);
  }

  /** Events are stored together with their mark. So what is seen after the marks are gone is all that they stood for. */
  private static clearMarks(collarIds: readonly number[]): Promise<void> {
    return LibService.transaction(async () => {
      await InsertCustomQuery.disableUploads(collarIds);
      for (const target of uploadKinds()) {
        await InsertCustomQuery.enableUploads(await SelectQuery.event.waitingDeviceIds(target, collarIds));
      }
    });
  }

  @CatchUtil.success
  static async call(target: EventClass, dtos: AnyEventDto[]): Promise<SuccessResult> {
    await EventApi.upload(EventHelp.toType(target), dtos);
    return { success: true };
  }
}
