import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { OriginCode } from '#common/records/enumerations/event';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { DeviceEntity } from '#desktop/database/entities/catalogue/device.entity';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import type { AbstractEventEntity } from '#desktop/database/entities/events/abstract-event.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { ItemEntity } from '#desktop/database/entities/items/item.entity';
import { ParameterDataEntity } from '#desktop/database/entities/parameters/parameter-data.entity';
import { DeviceHelp } from '#desktop/database/help/device.help';
import { EventHelp } from '#desktop/database/help/event.help';
import { ScheduleHelp } from '#common/schedule-help';
import { LibService } from '#desktop/database/lib.service';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import type { DeviceRecord } from '#desktop/hardwareInterop/contract/records';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware } from '../conversion/convert.hardware';
import { QueryHardware } from '../query.hardware';
import type { FullDeviceParameterResult } from './device-parameter';
import { filterCollarLogs, filterEvents } from './event-filters';

const REPORTED_COLUMNS = ['deviceTypeId', 'firmwareVersionId', 'bootloaderVersionId', 'updateTs'] as const;

/** Writes into the local database what was read from a device or written to it. */
export class DatabasePipeHardware {
  static readonly filterEvents = filterEvents;
  static readonly filterCollarLogs = filterCollarLogs;

  static deviceParameter({ baseConnection, target, visibleList }: FullDeviceParameterResult): Promise<void> {
    const { deviceId: id, deviceType, firmwareVersion, bootloaderVersion, pcbType, cameraId } = baseConnection;
    const device = DeviceEntity.fromDto(target, {
      id,
      deviceTypeId: deviceType.id,
      firmwareVersionId: firmwareVersion?.id,
      bootloaderVersionId: bootloaderVersion?.id,
      pcbTypeId: pcbType?.id,
    });
    return LibService.transaction(async () => {
      // A board that the catalogue does not know leaves the stored one in place.
      await InsertQuery.orUpdate(device, ...REPORTED_COLUMNS, ...(pcbType?.id ? (['pcbTypeId'] as const) : []));
      if (Lib.isAdmin) return;
      if (target.target === 'configurationDevice') {
        await InsertQuery.do(ItemEntity.fromId(target, id));
        await InsertQuery.do(target.fromId(id));
      }
      await DeleteQuery.parameterDatas(target, id);
      await InsertQuery.do(ParameterDataEntity.fromDtos(target, visibleList, id));
      if (target === CollarEntity) await UpdateQuery.byId(CollarEntity, { cameraId: cameraId ?? null }, id);
    });
  }

  /** Stores what is left of a chunk of so many records. */
  static async data(
    kind: EventClass,
    deviceId: number,
    records: DeviceRecord[],
    chunkLength: number,
    originCode: OriginCode = 'COLLAR',
  ): Promise<void> {
    const common = {
      idDevice: deviceId,
      scts: TimeUtil.nowString(),
      originCode,
      ...(EventHelp.doSctsCheckAndAddExtendedMessageType(kind) && { extendedMessageType: 'STATUS' as const }),
    };
    const events: AbstractEventEntity[] = records.map((record) => new kind({ ...record, ...common }));
    const distinct = [...new Map(events.map((event) => [event.composite, event])).values()];
    await InsertQuery.localEvents(distinct);

    const invalidPositions = events.filter((event) => event instanceof PositionEntity && !event.isValid).length;
    const counts = Object.entries({
      invalid: chunkLength - records.length + invalidPositions,
      duplicates: events.length - distinct.length,
      sctsUpdates: distinct.filter(({ scts, downloadTs }) => scts !== downloadTs).length,
    });
    const remarks = counts.map(([name, count]) => (count ? `, ${name}: ${count}` : ''));
    LogUtil.do(`${kind.name} downloaded: ${chunkLength}${remarks.join('')}`);
  }

  /** Replaces the stored schedule, or removes it. */
  static schedule(scheduleId: string, schedule?: ScheduleDto): Promise<void> {
    const { collarId, userDefined } = ScheduleHelp.fromId(scheduleId);
    return LibService.transaction(async () => {
      await DeleteQuery.schedule(scheduleId);
      if (!schedule) return;
      // A device's times name no zone, and would be taken for local ones.
      const [inUtc] = ConvertHardware.scheduleDates([structuredClone(schedule)]);
      await InsertQuery.scheduleDto({ ...inUtc, userDefined }, collarId);
    });
  }

  /** Replaces the stored fence, or removes it. */
  static virtualFence(collarId: number, rules?: VirtualFenceConstructionRuleDto[]): Promise<void> {
    return LibService.transaction(async () => {
      await DeleteQuery.fenceRules(collarId);
      if (rules) await InsertQuery.virtualFenceDtos(rules, collarId);
    });
  }

  static async parameter(
    { deviceType, deviceId }: Pick<DeviceConnection, 'deviceType' | 'deviceId'>,
    entries: ParameterDataEntry[],
  ): Promise<void> {
    const target = DeviceHelp.idPoolToDeviceItem(deviceType?.deviceClassWithOwnIdPool);
    await InsertQuery.orSync(ParameterDataEntity.fromDtos(target, entries, deviceId));
    if (target === 'collar') await QueryHardware.updateCameraIdInDatabaseCollar(deviceId, entries);
  }
}
