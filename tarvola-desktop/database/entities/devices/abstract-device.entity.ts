import type { DeviceTarget } from '#common/channel/item-help-generic';
import type { DeviceDto, DeviceItemDto } from '#common/records/items/device';
import type { ShareDto } from '#common/records/items/share';
import { Column } from '../../schema/decorators';
import type { DeviceEntity, LoadParameters } from '../catalogue/device.entity';
import { idOfItem } from '../items/item-kind';
import type { ItemEntity } from '../items/item.entity';
import type { ShareEntity } from '../items/share.entity';
import type { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { rowOf } from '../row-fields';

/** Ties a device's number to its item row and its device row, which are written first and separately. */
export abstract class AbstractDeviceEntity {
  declare static readonly target: DeviceTarget;

  @Column('integer') id!: number;
  @Column('text') itemId!: string;
  @Column('text') deviceId!: string;
  // Each kind declares these two relations itself, because a base class may import no other row class.
  abstract item: ItemEntity;
  abstract device: DeviceEntity;

  static syncColumns(): string[] {
    return [];
  }

  static joinColumns(): string[] {
    return [
      'item',
      'device',
      'device.deviceType',
      'device.firmwareVersion',
      'device.bootloaderVersion',
      'deviceType.deviceClass',
    ];
  }

  static fromDto({ id }: DeviceItemDto): AbstractDeviceEntity {
    return rowOf<AbstractDeviceEntity>(this, this.keysOf(id));
  }

  static fromDtos(dtos: readonly DeviceItemDto[]): AbstractDeviceEntity[] {
    return dtos.map((dto) => this.fromDto(dto));
  }

  static fromId(id: number): AbstractDeviceEntity {
    return this.fromDto({ id });
  }

  static fromIds(ids: readonly number[]): AbstractDeviceEntity[] {
    return ids.map((id) => this.fromId(id));
  }

  protected static keysOf(id: number) {
    const itemId = idOfItem(this, id);
    return { id, itemId, deviceId: itemId };
  }

  /** What every device record has. Whatever is not given is read. */
  async deviceToDto(
    loadParameters?: LoadParameters,
    share?: ShareEntity,
    shareDtos?: ShareDto[],
    parameterDatas?: ParameterDataEntity[],
    beaconFrequencyValue?: string | null,
  ): Promise<DeviceDto> {
    return {
      id: this.id,
      ...(await this.device.toDto(loadParameters, parameterDatas, beaconFrequencyValue)),
      ...(await this.item.toDto(share, shareDtos)),
    };
  }
}
