/*
 * Stores the head of a schedule and puts the whole record together again from three levels of
 * rows. The head holds no lists: rules and camera rules point to it by scheduleId, and each rule
 * in turn reads its own sequences. Callers that already have the lists pass them to toDto and save
 * the queries.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CameraScheduleRuleDto, ScheduleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';
import { ScheduleHelp } from '#common/schedule-help';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { Column, Table } from '../../schema/decorators';
import { present, rowOf } from '../row-fields';
import { CameraScheduleRuleEntity } from './camera-schedule-rule.entity';
import { inInsertOrder, inRankOrder } from './rank';
import { ScheduleRuleEntity } from './schedule-rule.entity';

/** A collar has at most one user schedule and one factory schedule of each type. */
@Table('schedule_entity')
export class ScheduleEntity {
  @Column('text') id!: string;
  @Column('text') scheduleType!: ScheduleType;
  @Column('boolean') userDefined?: boolean;
  @Column('integer') collarId!: number;

  static fromDto({ scheduleType, userDefined }: ScheduleDto, collarId: number): ScheduleEntity {
    // A record that does not say whether it is user-defined gets the id of a user schedule, but
    // its column stays undefined.
    const id = ScheduleHelp.toId(scheduleType, collarId, userDefined ?? true);
    return rowOf(ScheduleEntity, { id, scheduleType, userDefined, collarId });
  }

  static fromDtos(dtos: readonly ScheduleDto[], collarId: number): ScheduleEntity[] {
    return dtos.map((dto) => ScheduleEntity.fromDto(dto, collarId));
  }

  /**
   * A missing or empty id gives no row. Otherwise the id itself supplies further fields, without a
   * query.
   */
  static fromId(id?: string): ScheduleEntity | undefined {
    return id ? rowOf(ScheduleEntity, { id, ...ScheduleHelp.fromId(id) }) : undefined;
  }

  /** Reads the lists that are not given. */
  async toDto(rules?: ScheduleRuleDto[], cameraRules?: CameraScheduleRuleDto[]): Promise<ScheduleDto> {
    // An empty list is turned into undefined below, so that a schedule without camera rules has no
    // such field.
    const cameraScheduleRules = cameraRules ?? (await this.readCameraRules());
    return present({
      userDefined: this.userDefined,
      scheduleType: this.scheduleType,
      rules: rules ?? (await this.readRules()),
      cameraScheduleRules: cameraScheduleRules.length > 0 ? cameraScheduleRules : undefined,
    });
  }

  private async readRules(): Promise<ScheduleRuleDto[]> {
    const rules = await SelectRowsQuery.byKey(ScheduleRuleEntity, ['scheduleId', this.id]);
    // The rules load side by side, and Promise.all still returns them in rank order.
    return Promise.all(inRankOrder(rules).map((rule) => rule.toDto()));
  }

  private async readCameraRules(): Promise<CameraScheduleRuleDto[]> {
    const rules = await SelectRowsQuery.byKey(CameraScheduleRuleEntity, ['scheduleId', this.id]);
    // Camera rules have generated ids without a rank, so insertion order stands for list order.
    return inInsertOrder(rules).map((rule) => rule.toDto());
  }
}
