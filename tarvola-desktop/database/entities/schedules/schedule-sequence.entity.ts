/*
 * Stores the sequences of a schedule rule and turns them back into records. A row names its rule
 * by ruleId, which the record leaves out, and its place in the list shows only in the generated
 * id, so sequences must be inserted in list order.
 */
import type { ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf } from '../row-fields';

const FIELDS = ['offset', 'duration', 'fixRate'] as const;

@Table('schedule_sequence_entity')
export class ScheduleSequenceEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('integer') offset!: number;
  @Column('integer') duration!: number;
  @Column('integer') fixRate?: number | null;
  @Column('text') ruleId!: string;

  static fromDto(dto: ScheduleSequenceDto, ruleId: string): ScheduleSequenceEntity {
    return rowOf(ScheduleSequenceEntity, { ...pick(dto, FIELDS), ruleId });
  }

  static fromDtos(dtos: readonly ScheduleSequenceDto[], ruleId: string): ScheduleSequenceEntity[] {
    return dtos.map((dto) => ScheduleSequenceEntity.fromDto(dto, ruleId));
  }

  toDto(): ScheduleSequenceDto {
    return present(pick(this, FIELDS));
  }
}
