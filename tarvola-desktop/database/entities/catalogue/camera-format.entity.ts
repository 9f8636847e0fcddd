/*
 * Maps the picture and video formats that a camera type offers between records and rows. The
 * record does not say which camera type it belongs to, so the caller hands that id in, and it is
 * dropped again on the way out.
 */
import type { CameraFormatDto } from '#common/records/catalogue/device-type';
import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = [
  'cameraScheduleRuleType',
  'information',
  'currentPhaseOne',
  'currentPhaseTwoHQ',
  'currentPhaseTwoMQ',
  'currentPhaseTwoLQ',
  'dataRateHQ',
  'dataRateMQ',
  'dataRateLQ',
  'dataStorage',
] as const;

/** One format number can be offered twice by a camera type: for pictures and for videos. */
@Table('camera_format_entity')
export class CameraFormatEntity {
  /**
   * Joins camera type, format number and rule type, so that the same number can be stored once for
   * each rule type. Type `A` with format 2 and rule type `X` gives `A2X`.
   */
  @Column('text') composite!: string;
  /** The camera type. */
  @Column('text') id!: string;
  @Column('integer') formatId!: number;
  @Column('text') cameraScheduleRuleType!: CameraScheduleRuleType;
  @Column('text') information!: string;
  @Column('integer') currentPhaseOne?: number;
  @Column('integer') currentPhaseTwoHQ?: number;
  @Column('integer') currentPhaseTwoMQ?: number;
  @Column('integer') currentPhaseTwoLQ?: number;
  @Column('integer') dataRateHQ?: number;
  @Column('integer') dataRateMQ?: number;
  @Column('integer') dataRateLQ?: number;
  @Column('integer') dataStorage?: number;

  /**
   * The camera type and the format number are not listed: both are part of `composite`, so they
   * already agree in a row with the same one.
   */
  static syncColumns() {
    return [...FIELDS];
  }

  static fromDto(dto: CameraFormatDto, cameraTypeId: string): CameraFormatEntity {
    return rowOf(CameraFormatEntity, {
      composite: `${cameraTypeId}${dto.formatId}${dto.cameraScheduleRuleType}`,
      id: cameraTypeId,
      ...pick(dto, ['formatId', ...FIELDS]),
    });
  }

  static fromDtos(dtos: readonly CameraFormatDto[], cameraTypeId: string): CameraFormatEntity[] {
    // Needs the arrow function: passed on its own, `fromDto` would get the array index as its
    // camera type.
    return dtos.map((dto) => CameraFormatEntity.fromDto(dto, cameraTypeId));
  }

  /**
   * Formats without some of the currents or data rates yield a record without those fields.
   */
  toDto(): CameraFormatDto {
    return present(pick(this, ['formatId', ...FIELDS]));
  }
}
