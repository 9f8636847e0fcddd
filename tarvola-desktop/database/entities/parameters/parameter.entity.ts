/*
 * Maps the definition of a parameter between its dto and its row, on top of the identity columns
 * that the base class handles. Most fields are copied by name from one shared list, while the
 * valid range and two of the codings pass through JSON text. The category and the subsystem are
 * held by id, and only the subsystem can be joined as an object.
 */
import type { ParameterDto, ValidValueRange } from '#common/records/catalogue/parameter';
import type { ParameterValueType } from '#common/records/enumerations/catalogue';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { AbstractBaseIdEntity } from '../catalogue/abstract-base-id.entity';
import { fromJson, toJson } from '../json-column';
import { pick, present, rowOf } from '../row-fields';
import { ParameterCategoryEntity } from './parameter-category.entity';
import { SubsystemEntity } from './subsystem.entity';

/**
 * One entry here makes a column synced, written and read. The three JSON columns are kept out
 * because they are text in the row but objects in the dto; coding is plain text and belongs here.
 */
const FIELDS = [
  'length',
  'write',
  'parameterType',
  'coding',
  'unit',
  'offset',
  'factor',
  'description',
  'value',
  'subcategory',
  'orderInSubcategory',
  'isAvailableAsUserParameter',
  'subsystemId',
  'subsystemIdentifier',
  'categoryId',
  'obsolete',
  'advanced',
] as const;

/** Devices name a parameter by its subsystem's identifier and its own; its own alone repeats across subsystems. */
@Table('parameter_entity')
export class ParameterEntity extends AbstractBaseIdEntity {
  @Column('text') validValueRange?: string;
  @Column('integer') length?: number;
  @Column('boolean') write?: boolean;
  @Column('text') parameterType?: string;
  @Column('text') enumCoding?: string;
  @Column('text') flagCoding?: string;
  @Column('text') coding?: string;
  @Column('text') unit?: string;
  @Column('integer') offset?: number;
  @Column('real') factor?: number;
  @Column('text') description?: string;
  @Column('text') subcategory?: string;
  @Column('integer') orderInSubcategory?: number;
  @Column('text') value?: ParameterValueType;
  @Column('boolean') isAvailableAsUserParameter?: boolean;
  /**
   * May be empty, unlike subsystemId, which is required.
   */
  @Column('text', { listedIn: () => ParameterCategoryEntity }) categoryId?: string;
  @Column('boolean') obsolete?: boolean;
  @Column('boolean') advanced?: boolean;
  /**
   * Kept beside subsystemId, so this number can be read without the join.
   */
  @Column('integer') subsystemIdentifier?: number;
  @Column('text', { listedIn: () => SubsystemEntity, required: true }) subsystemId!: string;
  @BelongsTo(() => SubsystemEntity, 'subsystemId') subsystem!: SubsystemEntity;

  static syncColumns() {
    // The JSON columns are added by name since FIELDS does not contain them.
    return [...ParameterEntity.baseIdSyncColumns(), ...FIELDS, 'validValueRange', 'enumCoding', 'flagCoding'];
  }

  static joinColumns() {
    return ['subsystem'];
  }

  static fromDto(dto: ParameterDto): ParameterEntity {
    // The deletion flag comes from the dto here, whereas categories and configurations are written
    // with false.
    return rowOf(ParameterEntity, {
      ...ParameterEntity.baseIdColumnsOf(dto),
      ...pick(dto, [...FIELDS, 'isDeleted']),
      validValueRange: toJson(dto.validValueRange),
      enumCoding: toJson(dto.enumCoding),
      flagCoding: toJson(dto.flagCoding),
    });
  }

  static fromDtos(dtos: readonly ParameterDto[]): ParameterEntity[] {
    return dtos.map(ParameterEntity.fromDto);
  }

  static fromId(id: string): ParameterEntity {
    return rowOf(ParameterEntity, { id });
  }

  toDto(): ParameterDto {
    // The joined subsystem object is not passed on, only its id and identifier.
    return present({
      ...this.baseIdToDto(),
      ...pick(this, [...FIELDS, 'isDeleted']),
      validValueRange: fromJson<ValidValueRange>(this.validValueRange),
      enumCoding: fromJson<Record<string, string>>(this.enumCoding),
      flagCoding: fromJson<object>(this.flagCoding),
    });
  }
}
