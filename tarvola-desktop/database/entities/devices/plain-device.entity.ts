/*
 * Gives five device tables a row class each. The abstract base declares the item and device
 * relations and passes the conversion straight to the inherited one, so a concrete class adds no
 * more than its table name and its target.
 */
import type { DeviceDto } from '#common/records/items/device';
import { BelongsTo, Table } from '../../schema/decorators';
import { DeviceEntity, type LoadParameters } from '../catalogue/device.entity';
import { ItemEntity } from '../items/item.entity';
import { AbstractDeviceEntity } from './abstract-device.entity';

/** The device kinds that have no columns of their own. */
abstract class PlainDeviceEntity extends AbstractDeviceEntity {
  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;
  @BelongsTo(() => DeviceEntity, 'deviceId') device!: DeviceEntity;

  /**
   * Only the load parameters go through. A kind that has to add fields, or to pass on a share or
   * parameter rows already at hand, needs its own conversion, as the drop-off has.
   */
  toDto(loadParameters?: LoadParameters): Promise<DeviceDto> {
    return this.deviceToDto(loadParameters);
  }
}

@Table('camera_entity')
export class CameraEntity extends PlainDeviceEntity {
  static override readonly target = 'camera';
}

@Table('configuration_device_entity')
export class ConfigurationDeviceEntity extends PlainDeviceEntity {
  static override readonly target = 'configurationDevice';
}

@Table('data_logger_entity')
export class DataLoggerEntity extends PlainDeviceEntity {
  static override readonly target = 'dataLogger';
}

@Table('external_sensor_entity')
export class ExternalSensorEntity extends PlainDeviceEntity {
  static override readonly target = 'externalSensor';
}

@Table('kx9_sensor_entity')
export class KX9SensorEntity extends PlainDeviceEntity {
  static override readonly target = 'kx9Sensor';
}
