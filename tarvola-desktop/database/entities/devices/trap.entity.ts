/*
 * Maps trap rows to and from transfer records. The outgoing record is put together from the device
 * conversion, the airtime columns, the last data and the notifications of the item's own share.
 */
import type { TrapDto } from '#common/records/items/device';
import { SelectDtoQuery } from '../../queries/select/select-dto.query';
import { BelongsTo, Table } from '../../schema/decorators';
import { DeviceEntity, type LoadParameters } from '../catalogue/device.entity';
import { TrapGroupEntity } from '../items/group.entity';
import { ItemEntity } from '../items/item.entity';
import { TrapLastDataEntity } from '../items/last-data.entity';
import { present, rowOf } from '../row-fields';
import { AbstractLongRangeDeviceEntity } from './abstract-long-range-device.entity';

@Table('trap_entity')
export class TrapEntity extends AbstractLongRangeDeviceEntity {
  static override readonly target = 'trap';

  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;
  @BelongsTo(() => DeviceEntity, 'deviceId') device!: DeviceEntity;
  @BelongsTo(() => TrapLastDataEntity, 'lastDataId') lastData!: TrapLastDataEntity;

  static toGroup(): typeof TrapGroupEntity {
    return TrapGroupEntity;
  }

  static override fromDto(dto: TrapDto): TrapEntity {
    return rowOf(TrapEntity, TrapEntity.longRangeColumnsOf(dto));
  }

  async toDto(loadParameters?: LoadParameters): Promise<TrapDto> {
    // The share is fetched once and used twice, for the device fields and for the notifications.
    // Both `item` and `lastData` are used without a check, so they must be loaded before this
    // call.
    const share = await this.item.ownShare();
    // Where two sources have the same field, the later one wins.
    return present({
      ...(await this.deviceToDto(loadParameters, share)),
      ...this.airtimeToDto(),
      ...this.lastData.toDto(),
      notifications: await SelectDtoQuery.notificationsByShare(share),
    });
  }
}
