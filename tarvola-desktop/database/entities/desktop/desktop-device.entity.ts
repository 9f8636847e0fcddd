import { Column, Table } from '../../schema/decorators';

export interface DesktopDeviceDto {
  id: number;
  deviceTypeId?: string;
  disableSync?: boolean;
}

/** This installation's own settings for one device. */
@Table('desktop_device_entity')
export class DesktopDeviceEntity {
  @Column('text') composite: string;
  @Column('integer') id: number;
  @Column('text') deviceTypeId?: string;
  /** Switches off the automatic upload of the device's new local data. */
  @Column('boolean') disableSync: boolean;

  constructor({ id, deviceTypeId, disableSync }: DesktopDeviceDto) {
    this.composite = `${id}${deviceTypeId ?? ''}`;
    this.id = id;
    this.deviceTypeId = deviceTypeId;
    this.disableSync = disableSync ?? false;
  }

  static fromDto(dto: DesktopDeviceDto): DesktopDeviceEntity {
    return new DesktopDeviceEntity(dto);
  }
}
