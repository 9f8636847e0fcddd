import type { CameraScheduleRuleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';

/** A rule while it is edited: any field may still be missing. */
export type DraftRule = Partial<ScheduleRuleDto>;
export type DraftCameraRule = Partial<CameraScheduleRuleDto>;

/** The rules of a schedule by index. A rule that was added and not yet edited has no fields. */
export type RuleMap<Rule> = Readonly<Record<number, Partial<Rule>>>;

export function hasFields<Rule>(rule: Partial<Rule> | undefined): rule is Rule {
  return Object.keys(rule ?? {}).length > 0;
}

export function toRuleMap<Rule>(rules: readonly Partial<Rule>[]): RuleMap<Rule> {
  return Object.fromEntries(structuredClone(rules).entries());
}

/** The rules with their indexes, in index order. */
export function ruleEntries<Rule>(rules: RuleMap<Rule>): [number, Partial<Rule>][] {
  return Object.entries(rules).map(([index, rule]) => [Number(index), rule]);
}

/** A copy with the changes applied. A field that is set to undefined leaves the rule. */
export function withChanges<Rule extends object>(rule: Partial<Rule>, changes: Partial<Rule>): Partial<Rule> {
  const changed = { ...rule, ...changes };
  for (const field in changed) if (changed[field] === undefined) delete changed[field];
  return changed;
}
