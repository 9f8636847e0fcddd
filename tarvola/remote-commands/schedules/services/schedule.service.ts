/*
 * Adds the editing of rules and their sequences to the general edited schedule, for the types that
 * consist of rules. The constructor derives the configuration from the type, and that decides
 * which fields are stored, which defaults apply and which checks run. Sequence edits build a new
 * rule and hand it to `updateRule`, so stored objects are not changed in place. The fixes per
 * transmission lie beside the rules under the same indexes, so whatever removes or clears rules
 * has to treat both alike.
 */
import { inject, signal } from '@angular/core';
import type { ScheduleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { CalendarCalculationService } from '../../model/calendar-calculation.service';
import { type DraftRule, hasFields } from '../../model/rule-map';
import { hasRate, type ScheduleConfig, scheduleConfigOf } from '../../model/schedule-config';
import {
  DAY_MINUTES,
  DEFAULT_FIX_RATE_SECONDS,
  PERMANENT_END_DATE,
  PERMANENT_START_DATE,
} from '../../model/schedule-limits';
import type { RuleScheduleType } from '../../model/schedule-types';
import { EditedSchedule } from './edited-schedule';
import { scheduleErrors } from './schedule-checks';

/** The schedule of one rule-based type while it is edited. */
export abstract class ScheduleService extends EditedSchedule<ScheduleRuleDto> {
  private readonly calendar = inject(CalendarCalculationService);

  readonly config: ScheduleConfig;
  /** By rule index, how many recorded fixes make one transmission: 0 none, absent 1. It is not sent. */
  readonly fixPerTransmission = signal<Readonly<Record<number, number | undefined>>>({});
  /** Guided tours show the calendar before the schedule is complete. */
  readonly forceShowCalendar = signal(false);

  protected constructor(readonly scheduleType: RuleScheduleType) {
    super();
    // Assigned only after the base constructor has run, so that constructor must not read
    // `isMandatory` or `hasEmptySchedule`, which both go through `config`.
    this.config = scheduleConfigOf(scheduleType);
  }

  get hasRuleFromNowToThreeYears(): boolean {
    return this.calendar.hasRuleFromNowToThreeYears(this.ruleList());
  }

  protected override get isMandatory(): boolean {
    return this.config.isMandatory;
  }

  protected override get hasEmptySchedule(): boolean {
    return this.config.hasEmptySchedule;
  }

  isRuleFilled(rule: DraftRule): boolean {
    // A period of 0 and an empty list of sequences count as not filled, just like missing ones.
    return !!(rule.startTime && rule.endTime && rule.periodLength && rule.sequences?.length);
  }

  toDeviceSchedule(): ScheduleDto {
    return { scheduleType: this.scheduleType, userDefined: true, rules: this.editedRules() };
  }

  override updateRule(index: number, rule: DraftRule, readonly = false): void {
    // Callers need not know whether the type has skip counts: `initializeRule` passes a count of 0
    // for every type, and it is dropped here where it does not apply.
    const { skipCount, ...withoutSkipCount } = rule;
    super.updateRule(index, this.config.hasSkipCount ? rule : withoutSkipCount, readonly);
  }

  /** A fix rate that is not a number is stored as absent. */
  updateSequence(ruleIndex: number, sequenceIndex: number, values: ScheduleSequenceDto, readonly = false): void {
    // An index without a stored sequence is ignored, so this cannot create one.
    const stored = this.rules()[ruleIndex]?.sequences?.[sequenceIndex];
    if (readonly || !stored) return;
    const sequence = { ...stored, ...values };
    // The test looks at the incoming values, not at the merged sequence. Values without a
    // `fixRate` therefore remove a stored rate of 900, and a caller that wants to keep it must
    // pass it again.
    if (!Number.isFinite(values.fixRate)) delete sequence.fixRate;
    this.replaceSequence(ruleIndex, sequenceIndex, sequence);
  }

  updateSequenceOffsetDuration(
    ruleIndex: number,
    sequenceIndex: number,
    offset: number,
    duration: number,
    readonly = false,
  ): void {
    const stored = this.rules()[ruleIndex]?.sequences?.[sequenceIndex];
    if (readonly || !stored) return;
    // Equal values leave the sequence as it is, but the rule is still marked as edited.
    if (stored.offset === offset && stored.duration === duration) {
      this.markEdited(ruleIndex);
    } else {
      this.replaceSequence(ruleIndex, sequenceIndex, { ...stored, offset, duration });
    }
  }

  /** Appends a sequence that fills the whole period. No rate is longer than that. */
  addDefaultSequenceToRule(index: number): void {
    const rule = this.rules()[index] ?? {};
    const duration = rule.periodLength || DAY_MINUTES;
    // The period is in minutes and the rate in seconds, hence the factor 60: a period of 10
    // minutes allows a rate of at most 600.
    const sequence = {
      offset: 0,
      duration,
      ...(hasRate(this.config) && { fixRate: Math.min(DEFAULT_FIX_RATE_SECONDS, duration * 60) }),
    };
    this.updateRule(index, { ...rule, sequences: [...(rule.sequences ?? []), sequence] });
  }

  /** Stores a daily rule without sequences. */
  initializeRule(index: number, startTime = PERMANENT_START_DATE, endTime = PERMANENT_END_DATE): void {
    this.updateRule(index, { startTime, endTime, skipCount: 0, periodLength: DAY_MINUTES, sequences: [] });
  }

  override onRemoveSchedule(): void {
    super.onRemoveSchedule();
    this.fixPerTransmission.set({});
  }

  override setEmptySchedule(): void {
    super.setEmptySchedule();
    this.fixPerTransmission.set({});
  }

  override setToDefaultSchedule(): void {
    super.setToDefaultSchedule();
    // Integer keys are listed in ascending order, so this looks at the default rule with the
    // lowest index.
    if (hasFields(Object.values(this.defaultRules())[0])) this.expandAllRules();
  }

  protected findErrors(): string[] {
    // Proximity is the one type that may leave part of the next three years without a rule.
    const needsThreeYears = this.scheduleType !== 'PROXIMITY';
    return scheduleErrors(this.ruleList(), { ...this.config, needsThreeYears }, this.calendar);
  }

  protected newRule(): DraftRule {
    return {};
  }

  /** The other rules are numbered from 0 again. */
  protected removeOneRule(index: number): void {
    // If the indexes are 0, 1 and 2 and rule 1 goes, 0 and 2 are kept, and what was stored under 2
    // moves to 1. All three records are renumbered from this one list, so they stay aligned.
    const kept = this.rulesIndexes().filter((other) => other !== index);
    // An index without an entry stays without one. For the fixes per transmission that keeps its
    // meaning of 1.
    const renumber = <Value>(byIndex: Readonly<Record<number, Value>>) =>
      Object.fromEntries(kept.flatMap((old, position) => (old in byIndex ? [[position, byIndex[old]] as const] : [])));
    this.fixPerTransmission.update(renumber);
    this.isRuleExpanded.update(renumber);
    this.replaceRules(renumber(this.rules()));
  }

  private replaceSequence(ruleIndex: number, sequenceIndex: number, sequence: ScheduleSequenceDto): void {
    const rule = this.rules()[ruleIndex];
    const sequences = rule.sequences?.map((other, position) => (position === sequenceIndex ? sequence : other));
    // Goes straight to the base method, so a skip count already in the stored rule is not filtered
    // again.
    super.updateRule(ruleIndex, { ...rule, sequences });
  }
}
