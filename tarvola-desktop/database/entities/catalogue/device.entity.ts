import type { ActivityChannelOrientations } from '#common/records/catalogue/device-type';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceDto, DeviceHardwareDto } from '#common/records/items/device';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { ConvertUtil } from '#desktop/support/convert.util';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { SelectCustomQuery } from '../../queries/select/select-custom.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { BootloaderVersionEntity } from '../firmware/bootloader-version.entity';
import { FirmwareVersionEntity } from '../firmware/firmware-version.entity';
import { idOfItem, type ItemKind } from '../items/item-kind';
import { fromJson } from '../json-column';
import { ParameterConfigEntity } from '../parameters/parameter-config.entity';
import { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { present, rowOf } from '../row-fields';
import { UNKNOWN_ID } from './abstract-base-id.entity';
import { DeviceTypeEntity } from './device-type.entity';

/** Which parameter values a device record carries: none, all ("local"), or all but those readable only at the desk. */
export type LoadParameters = 'none' | 'remote' | 'local';

/** The type and versions of one device of any kind. */
@Table('device_entity')
export class DeviceEntity {
  /** For each device type, the parameters that may only be read at the desk. Kept for the life of the process. */
  static readonly readLocalIdsCache = new Map<string, Set<string>>();

  /** The item id. */
  @Column('text') id!: string;
  @Column('integer') updateTs?: number;
  /** The cloud's `updateTs` of the parameter values that were last downloaded. */
  @Column('integer') syncTs?: number;
  @Column('text') firmwareVersionId?: string;
  @Column('text') bootloaderVersionId?: string;
  @Column('text', { default: UNKNOWN_ID, listedIn: () => DeviceTypeEntity }) deviceTypeId!: string;
  @Column('text') pcbTypeId?: string;
  @BelongsTo(() => DeviceTypeEntity, 'deviceTypeId') deviceType?: DeviceTypeEntity;
  @BelongsTo(() => FirmwareVersionEntity, 'firmwareVersionId') firmwareVersion?: FirmwareVersionEntity;
  @BelongsTo(() => BootloaderVersionEntity, 'bootloaderVersionId') bootloaderVersion?: BootloaderVersionEntity;

  static syncColumns() {
    return ['firmwareVersionId', 'bootloaderVersionId', 'updateTs', 'deviceTypeId', 'pcbTypeId'];
  }

  static joinColumns() {
    return ['deviceType', 'firmwareVersion', 'bootloaderVersion'];
  }

  static fromDto(kind: ItemKind, dto: DeviceDto): DeviceEntity {
    return rowOf(DeviceEntity, {
      id: idOfItem(kind, dto.id),
      deviceTypeId: dto.deviceTypeId || UNKNOWN_ID,
      pcbTypeId: dto.pcbTypeId,
      firmwareVersionId: dto.firmwareVersionId || undefined,
      bootloaderVersionId: dto.bootloaderVersionId || undefined,
      updateTs: ConvertUtil.stringToTime(dto.updateTs),
    });
  }

  static fromDtos(kind: ItemKind, dtos: readonly DeviceDto[]): DeviceEntity[] {
    return dtos.map((dto) => DeviceEntity.fromDto(kind, dto));
  }

  /** Notes which state of the device its downloaded parameter values show, by the cloud's clock alone. */
  static withParameterData(kind: ItemKind, { id, updateTs }: DeviceDto): DeviceEntity {
    return Object.assign(DeviceEntity.fromId(kind, id), { syncTs: ConvertUtil.stringToTime(updateTs) ?? 0 });
  }

  static fromId(kind: ItemKind, id: number): DeviceEntity {
    return rowOf(DeviceEntity, { id: idOfItem(kind, id), deviceTypeId: UNKNOWN_ID });
  }

  static fromIds(kind: ItemKind, ids: readonly number[]): DeviceEntity[] {
    return ids.map((id) => DeviceEntity.fromId(kind, id));
  }

  /** Reads the values that are not given; an empty or null beacon frequency counts as given. */
  async toDto(
    loadParameters: LoadParameters = 'remote',
    parameterDatas?: ParameterDataEntity[],
    beaconFrequencyValue?: string | null,
  ): Promise<DeviceHardwareDto> {
    const beaconFrequency =
      beaconFrequencyValue === undefined
        ? await SelectCustomQuery.parameterData(this.id, ...IdentifierHardware.beaconFrequency())
        : beaconFrequencyValue;
    return present({
      deviceTypeId: this.deviceTypeId === UNKNOWN_ID ? undefined : this.deviceTypeId,
      deviceTypeCustomerName: this.deviceType?.customerName,
      deviceTypeActivityChannelOrientations: fromJson<ActivityChannelOrientations>(
        this.deviceType?.activityChannelOrientations,
      ),
      pcbTypeId: this.pcbTypeId,
      firmwareVersionId: this.firmwareVersion?.id,
      bootloaderVersionId: this.bootloaderVersion?.id,
      parameterDataList: await this.parameterDataList(loadParameters, parameterDatas),
      beaconFrequency: beaconFrequency ? Number(beaconFrequency) : undefined,
      updateTs: ConvertUtil.timeToString(this.updateTs),
    });
  }

  private async parameterDataList(
    mode: LoadParameters,
    given?: ParameterDataEntity[],
  ): Promise<ParameterDataEntry[] | undefined> {
    const rows =
      given ??
      (mode === 'none' ? undefined : await SelectRowsQuery.lazyByKey(ParameterDataEntity, ['deviceId', this.id]));
    const hidden = mode === 'remote' ? await readLocalIds(this.deviceTypeId) : undefined;
    return rows?.filter(({ parameterId }) => !hidden?.has(parameterId)).map((row) => row.toDto());
  }
}

/**
 * Only finished lookups are shared. A pending one can wait for SQLite's connection, and a transaction that holds the
 * connection would wait for it in turn, for good.
 */
async function readLocalIds(deviceTypeId: string): Promise<Set<string>> {
  const known = DeviceEntity.readLocalIdsCache.get(deviceTypeId);
  if (known) return known;
  const access = ['userAccess', 'READ_LOCAL'] as const;
  const configs = await SelectRowsQuery.lazyByKey(ParameterConfigEntity, ['deviceTypeId', deviceTypeId], access);
  const ids = new Set(configs.map(({ parameterId }) => parameterId));
  DeviceEntity.readLocalIdsCache.set(deviceTypeId, ids);
  return ids;
}
