/*
 * Stores the camera number range of a device type and builds the full camera record from it. Name,
 * identifier and class live with the joined device type, and the formats are fetched by a query of
 * their own when the record is made.
 */
import type { CameraTypeDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import { SelectDtoQuery } from '../../queries/select/select-dto.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';
import { CameraFormatEntity } from './camera-format.entity';
import { DeviceTypeEntity } from './device-type.entity';

const FIELDS = ['minCameraId', 'maxCameraId'] as const;

/** Extends the device type of the same id with the range of its camera numbers. */
@Table('camera_type_entity')
export class CameraTypeEntity {
  @Column('text') id!: string;
  @Column('integer') minCameraId?: number;
  @Column('integer') maxCameraId?: number;
  @BelongsTo(() => DeviceTypeEntity, 'id') deviceType!: DeviceTypeEntity;

  static syncColumns() {
    return [...FIELDS];
  }

  /**
   * `toDto` calls methods of `deviceType`, so a row read without this join cannot be converted.
   */
  static joinColumns() {
    return ['deviceType', 'deviceType.deviceClass'];
  }

  static fromDto(dto: DeviceTypeDto): CameraTypeEntity {
    return rowOf(CameraTypeEntity, pick(dto, ['id', ...FIELDS]));
  }

  static fromDtos(dtos: readonly DeviceTypeDto[]): CameraTypeEntity[] {
    return dtos.map(CameraTypeEntity.fromDto);
  }

  /**
   * Makes a row without a number range, for when no more than the id is known.
   */
  static fromId(id: string): CameraTypeEntity {
    return rowOf(CameraTypeEntity, { id });
  }

  /**
   * Asynchronous because the formats are queried for each camera type. The order of the spreads
   * matters: where names coincide, the device type's own record wins over its base fields, and
   * both win over the range.
   */
  async toDto(): Promise<CameraTypeDto> {
    return present({
      ...pick(this, FIELDS),
      ...this.deviceType.baseIdToDto(),
      ...(await this.deviceType.toDto()),
      cameraFormats: await SelectDtoQuery.byId(CameraFormatEntity, this.id),
    });
  }
}
