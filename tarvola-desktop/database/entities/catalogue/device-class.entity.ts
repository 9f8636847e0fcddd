/*
 * Converts device class records to rows and back through the id columns of the base class, adding
 * only the rule that the placeholder row gives no record.
 */
import type { DeviceClassDto } from '#common/records/catalogue/device-type';
import { Table } from '../../schema/decorators';
import { rowOf } from '../row-fields';
import { AbstractBaseIdEntity, UNKNOWN_ID } from './abstract-base-id.entity';

@Table('device_class_entity')
export class DeviceClassEntity extends AbstractBaseIdEntity {
  static syncColumns() {
    return DeviceClassEntity.baseIdSyncColumns();
  }

  static fromDto(dto: DeviceClassDto): DeviceClassEntity {
    return rowOf(DeviceClassEntity, DeviceClassEntity.baseIdColumnsOf(dto));
  }

  static fromDtos(dtos: readonly DeviceClassDto[]): DeviceClassEntity[] {
    // `fromDto` can be passed without its class because it names `DeviceClassEntity` and does not
    // use `this`.
    return dtos.map(DeviceClassEntity.fromDto);
  }

  static fromId(id: string): DeviceClassEntity {
    return rowOf(DeviceClassEntity, { id });
  }

  /** Nothing for the placeholder. */
  toDto(): DeviceClassDto | undefined {
    return this.id === UNKNOWN_ID ? undefined : this.baseIdToDto();
  }
}
