import { setImmediate } from 'node:timers/promises';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { CollarDto, DeviceDto, TrapDto } from '#common/records/items/device';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { Lib } from '#desktop/support/lib';
import { UserEntity } from '../../entities/account/user.entity';
import { DeviceEntity } from '../../entities/catalogue/device.entity';
import { CollarEntity } from '../../entities/devices/collar.entity';
import { CollarDownloadEntity } from '../../entities/downloads/collar-download.entity';
import type { AbstractEventEntity } from '../../entities/events/abstract-event.entity';
import { BootloaderVersionEntity } from '../../entities/firmware/bootloader-version.entity';
import { FirmwareVersionEntity } from '../../entities/firmware/firmware-version.entity';
import { NotificationAddressEntity } from '../../entities/forwarding/notification-address.entity';
import { NotificationRuleEntity } from '../../entities/forwarding/notification-rule.entity';
import { AnimalEntity } from '../../entities/items/animal.entity';
import { DeploymentEntity } from '../../entities/items/deployment.entity';
import { ItemEntity } from '../../entities/items/item.entity';
import { AnimalLastDataEntity, CollarLastDataEntity } from '../../entities/items/last-data.entity';
import { ShareEntity } from '../../entities/items/share.entity';
import { ParameterDataEntity } from '../../entities/parameters/parameter-data.entity';
import { ScheduleEntity } from '../../entities/schedules/schedule.entity';
import { DeviceHelp } from '../../help/device.help';
import { EventHelp } from '../../help/event.help';
import { type ItemClass, ItemHelp, type ItemKind } from '../../help/item.help';
import { SensorHelp } from '../../help/sensor.help';
import { classOf } from '../../schema/row-class';
import { sourceOf } from '../../source/sources';
import { DeleteRowsQuery } from '../delete-rows.query';
import { InsertRowsQuery } from '../insert-rows.query';
import { RelationQuery } from '../relation.query';
import { SelectIdQuery } from '../select/select-id.query';
import { DeleteCustomQuery } from './delete-custom.query';
import { retryDeadlocks } from './retry-deadlocks';
import { fenceRows, insertFences, insertSchedules, scheduleRows } from './schedule-rows';
import { slices } from './slices';

const LOCAL_EVENTS_PER_COMMIT = 4000;

/** Stores transfer records that spread over several tables, the parent rows first. */
export class InsertCustomQuery {
  static async itemDtos(kind: ItemClass | ItemTarget, dtos: readonly AnyItemDto[]): Promise<void> {
    const itemClass = ItemHelp.fromString(kind);
    const isCollar = itemClass === CollarEntity;
    if (ItemHelp.isDevice(kind)) {
      await InsertCustomQuery.deviceDtos(kind, dtos);
    }
    await InsertRowsQuery.orSync(ItemEntity.fromDtos(kind, dtos));
    await InsertRowsQuery.orSync(ShareEntity.fromItemDtos(kind, dtos));
    await InsertRowsQuery.do(UserEntity.otherFromItemDtos(dtos));
    await InsertRowsQuery.orUpdate(ShareEntity.otherFromItemDtos(kind, dtos), 'role');
    if (ItemHelp.hasLastData(kind)) {
      await InsertRowsQuery.orSync(ItemHelp.toLastData(kind).fromItemDtos(dtos));
    }
    if (isCollar) {
      await SensorHelp.addIds(dtos);
    }
    await InsertRowsQuery.orSync(itemClass.fromDtos(dtos));
    const memberKind = ItemHelpGeneric.toMember(itemClass.target);
    if (ItemHelp.isGroup(kind) && memberKind) {
      // A group can still name a member to which the user has lost access, and which so has no row to link to.
      const storedIds = new Set(await SelectIdQuery.all(ItemHelp.fromString(memberKind)));
      for (const { id, membersIds } of dtos) {
        await RelationQuery.update(
          itemClass,
          id,
          (membersIds ?? []).filter((memberId) => storedIds.has(memberId)),
        );
      }
    }
    if (DeviceHelp.hasNotification(kind)) {
      await InsertCustomQuery.notificationDeviceDtos(dtos);
    }
    if (isCollar) {
      await InsertCustomQuery.scheduleCollarDtos(dtos);
      await InsertCustomQuery.virtualFenceCollarDtos(dtos);
    }
  }

  static async deviceDtos(kind: ItemKind, dtos: readonly DeviceDto[]): Promise<void> {
    await InsertCustomQuery.removeUnknownVersionIds(dtos);
    await InsertRowsQuery.orSync(DeviceEntity.fromDtos(kind, dtos));
    await InsertRowsQuery.orSync(ParameterDataEntity.fromDeviceDtos(kind, dtos));
  }

  /** Takes the versions that the catalogue lacks out of the records, because a device row cannot refer to them. */
  static async removeUnknownVersionIds(dtos: readonly DeviceDto[]): Promise<void> {
    if (dtos.length === 0) {
      return;
    }
    const [firmwareIds, bootloaderIds] = await Promise.all([
      SelectIdQuery.all(FirmwareVersionEntity),
      SelectIdQuery.all(BootloaderVersionEntity),
    ]);
    const known = { firmwareVersionId: new Set(firmwareIds), bootloaderVersionId: new Set(bootloaderIds) };
    for (const dto of dtos) {
      for (const field of ['firmwareVersionId', 'bootloaderVersionId'] as const) {
        if (!known[field].has(dto[field] ?? '')) {
          delete dto[field];
        }
      }
    }
  }

  /** Replaces the devices' notification rules by those that their records carry. */
  static notificationDeviceDtos(dtos: readonly (CollarDto | TrapDto)[]): Promise<void> {
    const rules = dtos.flatMap(({ notifications }) => notifications ?? []);
    return sourceOf().transaction(async () => {
      await DeleteRowsQuery.byKey(NotificationRuleEntity, ['deviceId', dtos.map(({ id }) => id)]);
      await InsertRowsQuery.orSync(NotificationAddressEntity.fromRuleDtos(rules));
      await InsertRowsQuery.orSync(NotificationRuleEntity.fromDtos(rules));
    });
  }

  /** Replaces the collars' schedules. Of two that would be stored under one id, the first counts. */
  static async scheduleCollarDtos(collars: readonly CollarDto[]): Promise<void> {
    const all = collars.flatMap(({ id, schedules }) => (schedules ?? []).map((dto) => ({ dto, collarId: id })));
    const byId = Map.groupBy(all, ({ dto, collarId }) => ScheduleEntity.fromDto(dto, collarId).id);
    if (byId.size < all.length) {
      console.log(`skipped ${all.length - byId.size} duplicate schedules`);
    }
    const rows = [...byId.values()].map(([{ dto, collarId }]) => scheduleRows(dto, collarId));
    await sourceOf().transaction(async () => {
      await DeleteCustomQuery.scheduleCollarDtos(collars);
      await insertSchedules(rows);
    });
  }

  static scheduleInserts(dto: ScheduleDto, collarId: number) {
    return scheduleRows(dto, collarId);
  }

  /** The caller has deleted the schedule that this one replaces. */
  static scheduleDto(dto: ScheduleDto, collarId: number): Promise<void> {
    return insertSchedules([scheduleRows(dto, collarId)]);
  }

  /** Replaces the collars' fences. */
  static virtualFenceCollarDtos(collars: readonly CollarDto[]): Promise<void> {
    const rows = collars.map(({ id, virtualFenceConstructionRules: rules }) => fenceRows(rules ?? [], id));
    return sourceOf().transaction(async () => {
      await DeleteCustomQuery.fenceRules(collars.map(({ id }) => id));
      await insertFences(rows);
    });
  }

  static virtualFenceInserts(rules: readonly VirtualFenceConstructionRuleDto[], collarId: number) {
    return fenceRows(rules, collarId);
  }

  /** The caller has deleted the collar's old fences. */
  static virtualFenceDtos(rules: readonly VirtualFenceConstructionRuleDto[], collarId: number): Promise<void> {
    return insertFences([fenceRows(rules, collarId)]);
  }

  /** An animal or a collar that the user does not see gets placeholder rows for the deployment to refer to. */
  static async deploymentDtos(dtos: readonly DeploymentDto[]): Promise<void> {
    await InsertCustomQuery.animalsFromDeploymentDtos(dtos);
    await InsertCustomQuery.collarsFromIdDtos(dtos);
    await InsertRowsQuery.orSync(DeploymentEntity.fromDtos(dtos));
  }

  static async animalsFromDeploymentDtos(dtos: readonly DeploymentDto[]): Promise<void> {
    const ids = [...new Set(dtos.map(({ animalId }) => animalId))];
    await InsertRowsQuery.do(AnimalLastDataEntity.fromIds(ids));
    // A deployment that does not name its animal must not wipe the stored name.
    await InsertRowsQuery.orUpdate(
      ItemEntity.fromDeploymentAnimalDtos(dtos.filter(({ animalName }) => animalName != null)),
      'name',
    );
    await InsertRowsQuery.do(ItemEntity.fromIds(AnimalEntity, ids));
    await InsertRowsQuery.do(AnimalEntity.fromIds(ids));
  }

  static async collarsFromIdDtos(dtos: readonly { collarId?: number }[]): Promise<void> {
    const ids = [...new Set(dtos.flatMap(({ collarId }) => collarId ?? []))];
    await InsertRowsQuery.do(CollarLastDataEntity.fromIds(ids));
    await InsertRowsQuery.do(ItemEntity.fromIds(CollarEntity, ids));
    await InsertRowsQuery.do(DeviceEntity.fromIds(CollarEntity, ids));
    await InsertRowsQuery.do(CollarEntity.fromIds(ids));
  }

  /**
   * Stores events that were read or imported here. Each slice goes together with the marks that have it uploaded, so that
   * no synchronisation sees the one without the other, and none is forgotten when the rest never comes.
   */
  static async localEvents(events: readonly AbstractEventEntity[]): Promise<void> {
    for (const slice of slices(events, LOCAL_EVENTS_PER_COMMIT)) {
      const kind = classOf(slice[0]);
      const collarIds = [...new Set(slice.map(({ idDevice }) => idDevice))].toSorted();
      const isForCloud = EventHelp.isUpload(kind) && !Lib.isAdmin;
      await retryDeadlocks(() =>
        sourceOf().transaction(async () => {
          // Also keeps out whoever else stores events of these collars.
          if (isForCloud) await InsertCustomQuery.enableUploads(collarIds);
          await EventHelp.updateExtendedMessageType(kind, slice);
          await InsertRowsQuery.orSync(slice);
        }),
      );
      // SQLite works synchronously; this lets the shell answer in between.
      await setImmediate();
    }
  }

  /** Marks the collars as having events to upload. */
  static enableUploads(deviceIds: readonly number[]): Promise<void> {
    return markUploads(deviceIds, true);
  }

  static enableUpload(deviceId: number): Promise<void> {
    return markUploads([deviceId], true);
  }

  static disableUploads(deviceIds: readonly number[]): Promise<void> {
    return markUploads(deviceIds, false);
  }

  static disableUpload(deviceId: number): Promise<void> {
    return markUploads([deviceId], false);
  }
}

function markUploads(deviceIds: readonly number[], doUpload: boolean): Promise<void> {
  const markers = deviceIds.map((id) => new CollarDownloadEntity(id, 0, doUpload));
  return InsertRowsQuery.orUpdate(markers, 'doUpload');
}
