import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { CameraScheduleRuleEntity } from '../../entities/schedules/camera-schedule-rule.entity';
import { ScheduleRuleEntity } from '../../entities/schedules/schedule-rule.entity';
import { ScheduleSequenceEntity } from '../../entities/schedules/schedule-sequence.entity';
import { ScheduleEntity } from '../../entities/schedules/schedule.entity';
import { VirtualFenceCoordinateEntity } from '../../entities/schedules/virtual-fence-coordinate.entity';
import { VirtualFenceRuleEntity } from '../../entities/schedules/virtual-fence-rule.entity';
import { InsertRowsQuery } from '../insert-rows.query';

export function scheduleRows(dto: ScheduleDto, collarId: number) {
  const schedule = ScheduleEntity.fromDto(dto, collarId);
  const ruleDtos = dto.rules ?? [];
  const rules = ScheduleRuleEntity.fromDtos(ruleDtos, schedule.id);
  return {
    schedules: [schedule],
    rules,
    cameraRules: CameraScheduleRuleEntity.fromDtos(dto.cameraScheduleRules ?? [], schedule.id),
    sequences: rules.flatMap(({ id }, rank) => ScheduleSequenceEntity.fromDtos(ruleDtos[rank].sequences ?? [], id)),
  };
}

export function fenceRows(dtos: readonly VirtualFenceConstructionRuleDto[], collarId: number) {
  const rules = VirtualFenceRuleEntity.fromDtos(dtos, collarId);
  return {
    rules,
    coordinates: rules.flatMap(({ id }, rank) => VirtualFenceCoordinateEntity.fromRuleDto(dtos[rank], id)),
  };
}

export function insertSchedules(schedules: readonly ReturnType<typeof scheduleRows>[]): Promise<void> {
  return insertLists(schedules, ['schedules', 'rules', 'cameraRules', 'sequences']);
}

export function insertFences(fences: readonly ReturnType<typeof fenceRows>[]): Promise<void> {
  return insertLists(fences, ['rules', 'coordinates']);
}

async function insertLists<Name extends string>(sets: readonly Record<Name, object[]>[], order: Name[]): Promise<void> {
  for (const name of order) {
    await InsertRowsQuery.do(sets.flatMap((set) => set[name]));
  }
}
