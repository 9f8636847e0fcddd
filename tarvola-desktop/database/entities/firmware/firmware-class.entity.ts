import type { FirmwareClassDto } from '#common/records/catalogue/firmware';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';
import { pick, rowOf } from '../row-fields';

const FIELDS = ['firmwareClass', 'firmwareClassVersion'] as const;

@Table('firmware_class_entity')
export class FirmwareClassEntity {
  @Column('text') id!: string;
  @Column('integer') firmwareClass!: number;
  @Column('integer') firmwareClassVersion!: number;
  @Column('text') pcbMajorVersions!: string;
  @Column('text') deviceTypeIds!: string;
  @Column('boolean') isDeleted?: boolean;

  static syncColumns() {
    return [...FIELDS, 'pcbMajorVersions', 'deviceTypeIds', 'isDeleted'];
  }

  static fromDto(dto: FirmwareClassDto): FirmwareClassEntity {
    return rowOf(FirmwareClassEntity, {
      ...pick(dto, ['id', ...FIELDS]),
      pcbMajorVersions: dto.pcbMajorVersions.join(),
      deviceTypeIds: dto.deviceTypeIds.join(),
      isDeleted: false,
    });
  }

  static fromDtos(dtos: readonly FirmwareClassDto[]): FirmwareClassEntity[] {
    return dtos.map(FirmwareClassEntity.fromDto);
  }

  static fromId(id: string): FirmwareClassEntity {
    return rowOf(FirmwareClassEntity, { id });
  }

  static fromIds(ids: readonly string[]): FirmwareClassEntity[] {
    return ids.map(FirmwareClassEntity.fromId);
  }

  toDto(): FirmwareClassDto {
    return {
      ...pick(this, ['id', ...FIELDS]),
      pcbMajorVersions: ConvertUtil.stringToNumberArray(this.pcbMajorVersions),
      deviceTypeIds: this.deviceTypeIds.split(','),
      isDeleted: this.isDeleted ?? null,
    };
  }
}
