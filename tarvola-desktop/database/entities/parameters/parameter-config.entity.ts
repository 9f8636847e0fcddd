/*
 * Translates the settings that a device type has for its parameters into rows and back. Ranges,
 * firmware versions and lists change form on the way, while the names in FIELDS are copied
 * unchanged in both directions. The device type is supplied by the caller when writing and is not
 * part of the dto that comes back.
 */
import type { ParameterConfigDto, ValidValueRange } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { ConvertUtil } from '#desktop/support/convert.util';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { pick, present, rowOf } from '../row-fields';
import { ParameterEntity } from './parameter.entity';

/**
 * Also part of the sync columns. A column whose row form differs from its dto form must stay out,
 * because pick would copy it unconverted.
 */
const FIELDS = ['note', 'defaultValue', 'minPcbTypeId', 'userAccess'] as const;

/** How one device type uses one parameter. */
@Table('parameter_config_entity')
export class ParameterConfigEntity {
  @Column('text') composite!: string;
  @Column('text') validValueRange?: string;
  @Column('text') minFirmwareVersion?: string;
  @Column('text') minPcbTypeId?: string;
  @Column('text') defaultValue?: string;
  @Column('text') parsedMin?: string;
  @Column('text') parsedMax?: string;
  @Column('text') parsedList?: string;
  @Column('text') note?: string;
  @Column('text') userAccess?: UserAccess;
  @Column('boolean') isDeleted?: boolean;
  @Column('text') deviceTypeId!: string;
  @Column('text', { listedIn: () => ParameterEntity, required: true }) parameterId!: string;
  @BelongsTo(() => ParameterEntity, 'parameterId') parameter!: ParameterEntity;

  /**
   * Leaves out composite, deviceTypeId and parameterId, which say what the row is about; the rest
   * is its content.
   */
  static syncColumns() {
    return [...FIELDS, 'validValueRange', 'minFirmwareVersion', 'parsedMin', 'parsedMax', 'parsedList', 'isDeleted'];
  }

  static joinColumns() {
    return ['parameter', 'parameter.subsystem'];
  }

  static fromDto(dto: ParameterConfigDto, deviceTypeId: string): ParameterConfigEntity {
    // The composite puts the device type first and uses no separator: type ab with parameter c
    // gives abc.
    return rowOf(ParameterConfigEntity, {
      composite: deviceTypeId + dto.parameterId,
      deviceTypeId,
      ...pick(dto, ['parameterId', ...FIELDS]),
      validValueRange: toJson(dto.validValueRange),
      minFirmwareVersion: ConvertUtil.fromVersion(dto.minFirmwareVersion),
      parsedMin: ConvertUtil.toValidUtf8(dto.parsedMin),
      parsedMax: ConvertUtil.toValidUtf8(dto.parsedMax),
      parsedList: ConvertUtil.toValidUtf8(dto.parsedList?.join()),
      isDeleted: false,
    });
  }

  static fromDtos(dtos: readonly ParameterConfigDto[], deviceTypeId: string): ParameterConfigEntity[] {
    return dtos.map((dto) => ParameterConfigEntity.fromDto(dto, deviceTypeId));
  }

  toDto(): ParameterConfigDto {
    // Splitting at commas undoes the join in fromDto, so a,b becomes two entries. A missing list
    // stays undefined.
    return present({
      ...pick(this, ['parameterId', ...FIELDS, 'parsedMin', 'parsedMax', 'isDeleted']),
      validValueRange: fromJson<ValidValueRange>(this.validValueRange),
      minFirmwareVersion: ConvertUtil.toVersion(this.minFirmwareVersion),
      parsedList: this.parsedList?.split(','),
    });
  }
}
