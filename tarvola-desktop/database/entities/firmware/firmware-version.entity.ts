import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { DeviceFeature } from '#common/records/enumerations/catalogue';
import { ConvertUtil } from '#desktop/support/convert.util';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { pick, present, rowOf } from '../row-fields';
import { AbstractVersionEntity } from './abstract-version.entity';
import { FirmwareClassEntity } from './firmware-class.entity';

const FIELDS = ['binarySize', 'binaryChecksum', 'officialChangelog', 'releaseForCustomer'] as const;

@Table('firmware_version_entity')
export class FirmwareVersionEntity extends AbstractVersionEntity {
  @Column('text', { listedIn: () => FirmwareClassEntity }) firmwareClassId?: string;
  @Column('integer') binarySize?: number;
  @Column('text') binaryChecksum?: string;
  @Column('integer') releaseDate?: number;
  @Column('text') officialChangelog?: string;
  @Column('boolean') releaseForCustomer?: boolean;
  @Column('text') availableDeviceFeatures?: string;
  @BelongsTo(() => FirmwareClassEntity, 'firmwareClassId') firmwareClass?: FirmwareClassEntity;

  static syncColumns() {
    const columns = [...FIELDS, 'firmwareClassId', 'releaseDate', 'availableDeviceFeatures'];
    return [...FirmwareVersionEntity.versionSyncColumns(), ...columns];
  }

  /** A class once known stays, but the cloud can list it later than its versions. */
  static guardedColumns() {
    return [{ columns: ['firmwareClassId'], condition: 'firmware_version_entity."firmwareClassId" is null' }];
  }

  static joinColumns() {
    return ['firmwareClass'];
  }

  static fromDto(dto: FirmwareVersionDto): FirmwareVersionEntity {
    return rowOf(FirmwareVersionEntity, {
      ...FirmwareVersionEntity.versionColumnsOf(dto),
      ...pick(dto, [...FIELDS, 'firmwareClassId']),
      releaseDate: ConvertUtil.stringToTime(dto.releaseDate),
      availableDeviceFeatures: toJson(dto.availableDeviceFeatures),
    });
  }

  static fromDtos(dtos: readonly FirmwareVersionDto[]): FirmwareVersionEntity[] {
    return dtos.map(FirmwareVersionEntity.fromDto);
  }

  static fromId(id: string): FirmwareVersionEntity {
    return rowOf(FirmwareVersionEntity, { id });
  }

  static fromIds(ids: readonly string[]): FirmwareVersionEntity[] {
    return ids.map(FirmwareVersionEntity.fromId);
  }

  toDto(): FirmwareVersionDto {
    return present({
      ...this.versionToDto(),
      ...pick(this, [...FIELDS, 'firmwareClassId']),
      releaseDate: ConvertUtil.timeToString(this.releaseDate),
      availableDeviceFeatures: fromJson<DeviceFeature[]>(this.availableDeviceFeatures),
    });
  }
}
