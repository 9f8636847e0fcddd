/*
 * Builds the tree of types, rules and sequences in which each row holds one value per device. The
 * types are gathered first, then each device's schedule of that type is looked up and the rules
 * are lined up by position; the format service turns them into rows. Rows without any value are
 * removed, and with them the rules and types that become empty.
 */
import { inject, Injectable } from '@angular/core';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { filterSchedules } from '../../model/filter-schedules';
import { scheduleTypeLabel } from '../../model/schedule-types';
import { ScheduleFormatService } from './schedule-format.service';
import {
  byPosition,
  type ComparedDevice,
  type DiffRow,
  MISSING_VALUE,
  type RuleGroup,
  type ScheduleTypeGroup,
} from './schedule-groups';

/** Groups the schedules of several devices by type, rule and sequence. */
@Injectable({ providedIn: 'root' })
export class ScheduleCompareService {
  private readonly scheduleFormat = inject(ScheduleFormatService);

  buildScheduleTypeGroups(collars: readonly ComparedDevice[]): ScheduleTypeGroup[] {
    return this.collectScheduleTypes(collars)
      .map((scheduleType) => ({
        scheduleType,
        label: scheduleTypeLabel(scheduleType),
        rules: this.filterEmptyRules(this.buildRules(collars, scheduleType)),
      }))
      .filter(({ rules }) => rules.length > 0);
  }

  /** In order of first appearance. */
  collectScheduleTypes(collars: readonly ComparedDevice[]): ScheduleType[] {
    // This looks at the unfiltered schedules. A type of which filtering leaves nothing has no
    // values to show and is dropped by the caller.
    return [...new Set(collars.flatMap(({ schedules }) => schedules ?? []).map(({ scheduleType }) => scheduleType))];
  }

  findCollarSchedule(collar: ComparedDevice, type: ScheduleType): ScheduleDto | undefined {
    // Filtering comes before the search, so the match is the first schedule that survives it, not
    // the first in the device's list.
    return filterSchedules(collar.schedules ?? []).find(({ scheduleType }) => scheduleType === type);
  }

  isFieldEmpty(row: DiffRow): boolean {
    return row.values.every((value) => value === MISSING_VALUE);
  }

  filterEmptyRules(rules: RuleGroup[]): RuleGroup[] {
    return keepRows(rules, (row) => !this.isFieldEmpty(row));
  }

  private buildRules(collars: readonly ComparedDevice[], type: ScheduleType): RuleGroup[] {
    // Holds one slot per device, undefined where it has no such schedule, so that values stay in
    // the order of the columns.
    const schedules = collars.map((collar) => this.findCollarSchedule(collar, type));
    const groups =
      type === 'CAMERA'
        ? byPosition(schedules.map((schedule) => schedule?.cameraScheduleRules)).map((rules) => ({
            fields: this.scheduleFormat.buildCameraRuleFields(rules),
            sequences: [],
          }))
        : byPosition(schedules.map((schedule) => schedule?.rules)).map((rules) => ({
            fields: this.scheduleFormat.buildRuleFields(rules),
            sequences: this.scheduleFormat.buildSequenceGroups(rules, type === 'COMMUNICATION'),
          }));
    // Numbers are given before empty rules are removed: if the first rule goes, the next one is
    // still called "Rule 2".
    return groups.map((group, position) => ({ ...group, label: `Rule ${position + 1}` }));
  }
}

/** Drops the other rows, then the sequences and the rules of which nothing is left. */
export function keepRows<Rule extends RuleGroup>(rules: Rule[], isKept: (row: DiffRow) => boolean): Rule[] {
  // Works on copies, so the same groups can be filtered again with another condition. A rule with
  // no fields of its own stays as long as one of its sequences has a row.
  return rules
    .map((rule) => ({
      ...rule,
      fields: rule.fields.filter(isKept),
      sequences: rule.sequences
        .map((sequence) => ({ ...sequence, fields: sequence.fields.filter(isKept) }))
        .filter(({ fields }) => fields.length > 0),
    }))
    .filter(({ fields, sequences }) => fields.length + sequences.length > 0);
}
