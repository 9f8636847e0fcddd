import type { BootloaderVersionDto } from '#common/records/catalogue/firmware';
import { Column, Table } from '../../schema/decorators';
import { UNKNOWN_ID } from '../catalogue/abstract-base-id.entity';
import { DeviceTypeEntity } from '../catalogue/device-type.entity';
import { present, rowOf } from '../row-fields';
import { AbstractVersionEntity } from './abstract-version.entity';

@Table('bootloader_version_entity')
export class BootloaderVersionEntity extends AbstractVersionEntity {
  @Column('text', { listedIn: () => DeviceTypeEntity }) deviceTypeId?: string;

  static syncColumns() {
    return [...BootloaderVersionEntity.versionSyncColumns(), 'deviceTypeId'];
  }

  /** A type once known stays, but the cloud can list it later than its bootloaders. */
  static guardedColumns() {
    return [{ columns: ['deviceTypeId'], condition: 'bootloader_version_entity."deviceTypeId" is null' }];
  }

  static fromDto(dto: BootloaderVersionDto): BootloaderVersionEntity {
    return rowOf(BootloaderVersionEntity, {
      ...BootloaderVersionEntity.versionColumnsOf(dto),
      deviceTypeId: dto.deviceTypeId || undefined,
    });
  }

  static fromDtos(dtos: readonly BootloaderVersionDto[]): BootloaderVersionEntity[] {
    return dtos.map(BootloaderVersionEntity.fromDto);
  }

  static fromId(id?: string): BootloaderVersionEntity | undefined {
    return id ? rowOf(BootloaderVersionEntity, { id }) : undefined;
  }

  static fromIds(ids: readonly string[]): BootloaderVersionEntity[] {
    return ids.flatMap((id) => BootloaderVersionEntity.fromId(id) ?? []);
  }

  toDto(): BootloaderVersionDto {
    return present({
      ...this.versionToDto(),
      deviceTypeId: this.deviceTypeId === UNKNOWN_ID ? undefined : this.deviceTypeId,
    });
  }
}
