/*
 * Converts camera schedule rules between the records that are exchanged and the rows that are
 * stored. One list of field names drives both directions, while the start and end times are
 * converted separately because a row holds them as numbers and a record as text. Rows point to
 * their schedule by scheduleId, and the schedule reads them back in the order of their generated
 * ids.
 */
import type { CameraScheduleRuleMainTrigger, CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import { CAMERA_RULE_CONDITIONS, type CameraScheduleRuleDto } from '#common/records/schedules/schedule';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

/**
 * These fields are copied unchanged both ways and are also named by syncColumns. A name added here
 * therefore needs a column of the same name in the class below, or the schema test reports it.
 */
const FIELDS = [
  'cameraFormatId',
  'cameraScheduleRuleMainTrigger',
  'cameraScheduleRuleType',
  'cycleTime',
  'mainTriggerValue',
  'onTime',
  'pictureInterval',
  'size',
  'videoRecordMode',
  ...CAMERA_RULE_CONDITIONS,
] as const;

@Table('camera_schedule_rule_entity')
export class CameraScheduleRuleEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('text') cameraScheduleRuleType!: CameraScheduleRuleType;
  @Column('text') cameraScheduleRuleMainTrigger!: CameraScheduleRuleMainTrigger;
  @Column('integer') mainTriggerValue?: number;
  @Column('integer') size!: number;
  @Column('integer') pictureInterval?: number | null;
  @Column('integer') startTime!: number;
  @Column('integer') endTime!: number;
  @Column('integer') onTime!: number;
  @Column('integer') cycleTime!: number;
  @Column('boolean') ruleOnlyValidOnProximityState?: boolean;
  @Column('boolean') ruleOnlyValidOnNoProximityState?: boolean;
  @Column('boolean') ruleOnlyValidInsideVirtualFence?: boolean;
  @Column('boolean') ruleOnlyValidOutsideVirtualFence?: boolean;
  @Column('boolean') ruleOnlyValidVitNotExpelledState?: boolean;
  @Column('boolean') ruleOnlyValidVitExpelledState?: boolean;
  @Column('boolean') ruleOnlyValidVitContactState?: boolean;
  @Column('boolean') ruleOnlyValidVitNoContactState?: boolean;
  @Column('integer') videoRecordMode?: number;
  @Column('integer') cameraFormatId?: number;
  @Column('text') scheduleId!: string;

  /**
   * The id and scheduleId are left out, so an upsert that meets an existing row keeps both.
   */
  static syncColumns() {
    return [...FIELDS, 'startTime', 'endTime'];
  }

  /** Times without a zone are UTC. The record itself is completed, because it goes on to the cloud and the pages. */
  static fromDto(dto: CameraScheduleRuleDto, scheduleId: string): CameraScheduleRuleEntity {
    // Both texts are completed before they are parsed below, so the row and the passed-on record
    // name the same instant.
    dto.startTime = TimeUtil.appendZ(dto.startTime);
    dto.endTime = TimeUtil.appendZ(dto.endTime);
    // pick names every field, so one that the record lacks is set on the row as undefined.
    return rowOf(CameraScheduleRuleEntity, {
      ...pick(dto, FIELDS),
      startTime: ConvertUtil.stringToTime(dto.startTime),
      endTime: ConvertUtil.stringToTime(dto.endTime),
      scheduleId,
    });
  }

  static fromDtos(dtos: readonly CameraScheduleRuleDto[], scheduleId: string): CameraScheduleRuleEntity[] {
    return dtos.map((dto) => CameraScheduleRuleEntity.fromDto(dto, scheduleId));
  }

  /**
   * Fields without a value are missing from the record, so a reader must treat a missing condition
   * as unset.
   */
  toDto(): CameraScheduleRuleDto {
    return present({
      ...pick(this, FIELDS),
      startTime: ConvertUtil.timeToSecondsString(this.startTime),
      endTime: ConvertUtil.timeToSecondsString(this.endTime),
    });
  }
}
