import { ErrorEnum } from '#common/error.enum';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { SuccessResult } from '#common/records/result';
import { RoleEnum } from '#common/records/role';
import { SyncDao } from '#desktop/database/dao/sync.dao';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import { CollarDownloadEntity } from '#desktop/database/entities/downloads/collar-download.entity';
import type { AbstractEventEntity } from '#desktop/database/entities/events/abstract-event.entity';
import { ActivityEntity } from '#desktop/database/entities/events/activity.entity';
import { CollarLogEntity } from '#desktop/database/entities/events/collar-log.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { EventHelp } from '#desktop/database/help/event.help';
import { RoleHelp } from '#desktop/database/help/role.help';
import { collarQueries } from '#desktop/database/queries/collar-queries';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { InsertCustomQuery } from '#desktop/database/queries/write/insert-custom.query';
import { slices } from '#desktop/database/queries/write/slices';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { EventApi } from '../clients/event.api';
import { workOff } from './work-off';

const pendingOf = (collarIds: number[]) =>
  [
    ['idDevice', collarIds],
    ['isLocal', true],
    ['isUploaded', false],
  ] as const;

const uploadKinds = (): EventClass[] => [...EventHelp.upload(), ...(Lib.isAdmin ? [ActivityEntity] : [])];

/** An event read from the device itself counts as the collar's own, whichever way the collar had meant to send it. */
function toUploadDto(row: AbstractEventEntity): AnyEventDto {
  const dto = row.toDto();
  return dto.downloadTs && dto.originCode !== 'TERMINAL' ? { ...dto, originCode: 'COLLAR' } : dto;
}

/** Sends the events that were read from collars or imported here, and that the cloud does not have yet. */
export class EventUploadSync {
  static maxUploadRequests: number;
  static uploadSliceSize: number;
  /** The collars that have met the cloud's event limit since the last step began. */
  static readonly uploadLimitReachedCollarIds = new Set<number>();

  /** The step of a synchronisation. A failed upload does not end it; its events stay pending. */
  @LogUtil.done
  static async do(cancellation?: AbortSignal): Promise<void> {
    if (Lib.isAdmin) return;
    EventUploadSync.uploadLimitReachedCollarIds.clear();
    const managed = await SelectQuery.share.ownIds('collar', ...RoleHelp.allHigher(RoleEnum.READER));
    const collarIds = await SelectQuery.id.byKey(CollarDownloadEntity, ['id', managed], ['doUpload', true]);
    if (collarIds.length === 0) return;
    const disabled = await SelectQuery.id.byKey(DesktopDeviceEntity, ['id', collarIds], ['disableSync', true]);

    const met = new Set<number>();
    for (const target of uploadKinds()) {
      const candidates = new Set(collarIds.filter((id) => target === CollarLogEntity || !disabled.includes(id)));
      while (candidates.size > 0) {
        const event = await SelectQuery.oneByKey(target, ...pendingOf([...candidates]));
        if (!event) break;
        met.add(event.idDevice);
        candidates.delete(event.idDevice);
        LogUtil.do(`Uploading ${EventHelp.toPathString(target)} events of collar ${event.idDevice}...`);
        await EventUploadSync.doSingle(target, event.idDevice, cancellation).catch(CatchUtil.ignore());
        cancellation?.throwIfAborted();
      }
    }
    await InsertCustomQuery.disableUploads(collarIds.filter((id) => !met.has(id)));
  }

  /** Uploads a collar's pending events of one kind, and fails when a slice of them did. */
  static async doSingle(target: EventClass, deviceId: number, cancellation?: AbortSignal): Promise<void> {
    if (target === ActivityEntity && (await collarQueries.isFernwayCollar(deviceId))) return;
    await EventUploadSync.parallelUpload(
      target,
      deviceId,
      await SelectQuery.event.uploadKeys(target, deviceId),
      cancellation,
    );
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
        // Another upload of the collar may have sent some of them meanwhile.
        const rows = await SelectQuery.byKey(target, ['composite', [...slice]], ['isUploaded', false]);
        if (rows.length === 0) return;
        const result = await EventUploadSync.call(target, rows.map(toUploadDto));
        if (!result.success) failures.push(String(result.error));
        else
          await UpdateQuery.byKey(target, { isUploaded: true }, ['composite', rows.map(({ composite }) => composite)]);
      },
    );

    const limitFailure = failures.find((failure) => failure.includes(ErrorEnum.TOO_MANY_EVENTS_TAG));
    if (limitFailure) {
      if (!Lib.isAdmin) await SyncDao.disableCollarSync(deviceId);
      EventUploadSync.uploadLimitReachedCollarIds.add(deviceId);
    }
    if (failures.length > 0) throw limitFailure ?? failures.at(-1);
  }

  @CatchUtil.success
  static async call(target: EventClass, dtos: AnyEventDto[]): Promise<SuccessResult> {
    await EventApi.upload(EventHelp.toType(target), dtos);
    return { success: true };
  }
}
