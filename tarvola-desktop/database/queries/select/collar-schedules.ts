import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { CameraScheduleRuleEntity } from '../../entities/schedules/camera-schedule-rule.entity';
import { inInsertOrder, inRankOrder } from '../../entities/schedules/rank';
import { ScheduleRuleEntity } from '../../entities/schedules/schedule-rule.entity';
import { ScheduleSequenceEntity } from '../../entities/schedules/schedule-sequence.entity';
import { ScheduleEntity } from '../../entities/schedules/schedule.entity';
import { VirtualFenceCoordinateEntity } from '../../entities/schedules/virtual-fence-coordinate.entity';
import { VirtualFenceRuleEntity } from '../../entities/schedules/virtual-fence-rule.entity';
import { SelectRowsQuery } from '../select-rows.query';

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);

/** The schedules of many collars, by collar, from one read of each table. */
export async function schedulesByCollar(collarIds: readonly number[]): Promise<Map<number, ScheduleDto[]>> {
  const schedules = await SelectRowsQuery.byKey(ScheduleEntity, ['collarId', collarIds]);
  const [rules, cameraRules] = await Promise.all([
    SelectRowsQuery.byKey(ScheduleRuleEntity, ['scheduleId', idsOf(schedules)]),
    SelectRowsQuery.byKey(CameraScheduleRuleEntity, ['scheduleId', idsOf(schedules)]),
  ]);
  const sequences = await SelectRowsQuery.byKey(ScheduleSequenceEntity, ['ruleId', idsOf(rules)]);

  const sequencesOf = await dtosBy(inInsertOrder(sequences), 'ruleId', (row) => row.toDto());
  const rulesOf = await dtosBy(inRankOrder(rules), 'scheduleId', (row) => row.toDto(sequencesOf.get(row.id) ?? []));
  const cameraRulesOf = await dtosBy(inInsertOrder(cameraRules), 'scheduleId', (row) => row.toDto());
  return dtosBy(schedules, 'collarId', (row) => row.toDto(rulesOf.get(row.id) ?? [], cameraRulesOf.get(row.id) ?? []));
}

/** The fences of many collars, by collar. */
export async function fencesByCollar(
  collarIds: readonly number[],
): Promise<Map<number, VirtualFenceConstructionRuleDto[]>> {
  const rules = await SelectRowsQuery.byKey(VirtualFenceRuleEntity, ['collarId', collarIds]);
  const ruleIds = idsOf(rules);
  const points = inInsertOrder(
    await SelectRowsQuery.eitherKey(VirtualFenceCoordinateEntity, ['insideRuleId', ruleIds], ['fenceRuleId', ruleIds]),
  );
  const insideOf = await dtosBy(points, 'insideRuleId', (row) => row.toDto());
  const cornersOf = await dtosBy(points, 'fenceRuleId', (row) => row.toDto());
  return dtosBy(inRankOrder(rules), 'collarId', (row) =>
    row.toDto(insideOf.get(row.id)?.at(-1), cornersOf.get(row.id) ?? []),
  );
}

/** Converts the rows and groups the records by one column, keeping their order. */
async function dtosBy<Row, Column extends keyof Row, Dto>(
  rows: readonly Row[],
  column: Column,
  convert: (row: Row) => Dto | Promise<Dto>,
): Promise<Map<Row[Column], Dto[]>> {
  const dtos: Dto[] = await Promise.all(rows.map(async (row) => convert(row)));
  return Map.groupBy(dtos, (_dto, index) => rows[index][column]);
}
