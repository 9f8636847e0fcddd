/*
 * Stores one rule of a schedule as a row and rebuilds its record. The place in the list is kept
 * only in the id, and the sequences are rows of their own that name this id as their ruleId.
 * Writing a rule therefore takes two steps, and toDto fetches the sequences unless the caller
 * passes them.
 */
import type { ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { ConvertUtil } from '#desktop/support/convert.util';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';
import { inInsertOrder, rankedId } from './rank';
import { ScheduleSequenceEntity } from './schedule-sequence.entity';

@Table('schedule_rule_entity')
export class ScheduleRuleEntity {
  @Column('text') id!: string;
  @Column('integer') startTime!: number;
  @Column('integer') endTime!: number;
  @Column('integer') skipCount?: number | null;
  @Column('integer') periodLength!: number;
  @Column('text') scheduleId!: string;

  static fromDto(dto: ScheduleRuleDto, rank: number, scheduleId: string): ScheduleRuleEntity {
    // For the schedule id "s", the third rule has rank 2 and gets the id "s_2". The record's
    // sequences are not taken over here.
    return rowOf(ScheduleRuleEntity, {
      id: rankedId(scheduleId, rank),
      startTime: ConvertUtil.stringToTime(dto.startTime),
      endTime: ConvertUtil.stringToTime(dto.endTime),
      ...pick(dto, ['skipCount', 'periodLength']),
      scheduleId,
    });
  }

  static fromDtos(dtos: readonly ScheduleRuleDto[], scheduleId: string): ScheduleRuleEntity[] {
    return dtos.map((dto, rank) => ScheduleRuleEntity.fromDto(dto, rank, scheduleId));
  }

  /**
   * Only the id is set, which is enough to look up the sequences; the times stay undefined.
   */
  static fromId(id: string): ScheduleRuleEntity {
    return rowOf(ScheduleRuleEntity, { id });
  }

  /**
   * An empty list counts as given, so it prevents the read.
   */
  async toDto(sequences?: ScheduleSequenceDto[]): Promise<ScheduleRuleDto> {
    return present({
      startTime: ConvertUtil.timeToDateString(this.startTime),
      endTime: ConvertUtil.timeToDateString(this.endTime),
      ...pick(this, ['skipCount', 'periodLength']),
      sequences: sequences ?? (await this.readSequences()),
    });
  }

  private async readSequences(): Promise<ScheduleSequenceDto[]> {
    const sequences = await SelectRowsQuery.byKey(ScheduleSequenceEntity, ['ruleId', this.id]);
    // The query asks for no order, so the generated ids restore it.
    return inInsertOrder(sequences).map((sequence) => sequence.toDto());
  }
}
