import { computed, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, filter, startWith } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { hasFields, ruleEntries, type RuleMap, toRuleMap } from '../../model/rule-map';
import { storedScheduleType } from '../../model/schedule-types';

/** An editor's state, set aside. */
export interface ScheduleDraft {
  restore(): void;
}

/**
 * One schedule while it is edited: what the rule-based types and the camera have in common.
 *
 * A published rule map is never changed afterwards. `rules$` notifies at once, and an attached editor answers each map
 * with `checkValidity`, so the filled flag that is worked out next already goes by the new errors.
 */
export abstract class EditedSchedule<Rule> {
  abstract readonly scheduleType: ScheduleType;

  readonly rules$ = new BehaviorSubject<RuleMap<Rule>>({});
  readonly rules = toSignal(this.rules$, { requireSync: true });
  /** The rules in index order. */
  readonly ruleList = computed(() => Object.values(this.rules()));
  readonly rulesIndexes = computed(() => indexesOf(this.rules()));
  /** The highest index handed out so far. */
  lastIndex = 0;

  /** The rules that the device holds. */
  readonly defaultRules = signal<RuleMap<Rule>>({});
  readonly defaultRulesIndexes = computed(() => indexesOf(this.defaultRules()));
  readonly hasDefaultValue = signal(false);

  /** True, and at once false again, when the schedule is reset. */
  readonly isRemovedSchedule$ = new BehaviorSubject(false);
  /** The schedule is complete and goes into the command. */
  readonly isFilledAndChanged$ = new BehaviorSubject(false);
  readonly isFilledAndChanged = toSignal(this.isFilledAndChanged$, { requireSync: true });

  readonly isRuleExpanded = signal<Readonly<Record<number, boolean>>>({});
  readonly isScheduleExpanded = signal(false);
  /** Edited for a remote command, not for a connected device. */
  readonly isRemote = signal(false);

  readonly errors = signal<readonly string[]>([]);
  readonly isValid = computed(() => this.errors().length === 0);

  readonly isEmptyScheduleSignal = computed(() => this.isEmptySchedule);
  readonly isFilled = computed(() =>
    this.ruleList().length === 0 ? this.isEmptyScheduleSignal() : this.areAllRulesFilled(),
  );
  readonly canExport = computed(() => this.ruleList().some(hasFields));
  readonly isChanged = computed(
    () =>
      sortedJson(this.rules()) !== sortedJson(this.defaultRules()) ||
      (this.isEmptyScheduleSignal() && this.isFilledAndChanged()),
  );

  /** Nothing at once, then every rule map that is an empty schedule or holds a complete rule. */
  readonly rulesUpdatedAndFilled$ = this.rules$.pipe(
    filter((rules) => this.isEmptySchedule || Object.values(rules).some((rule) => this.isRuleFilled(rule))),
    startWith(undefined),
  );

  /** A schedule without rules: sent to a device, it removes the schedule there. */
  get isEmptySchedule(): boolean {
    return this.ruleList().length === 0 && !this.isMandatory;
  }

  protected get isMandatory(): boolean {
    return false;
  }

  abstract isRuleFilled(rule: Partial<Rule>): boolean;

  /** Recomputes `errors`. */
  abstract checkValidity(): void;

  /** The schedule under its own type, as a command or a device takes it. */
  abstract toDeviceSchedule(): ScheduleDto;

  protected abstract newRule(): Partial<Rule>;

  /** Takes one of several rules out. */
  protected abstract removeOneRule(index: number): void;

  /** The schedule as templates and files keep it. */
  toSchedule(): ScheduleDto {
    return { ...this.toDeviceSchedule(), scheduleType: storedScheduleType(this.scheduleType) };
  }

  updateRule(index: number, rule: Partial<Rule>, readonly = false): void {
    if (readonly) return;
    this.rules$.next({ ...this.rules(), [index]: structuredClone(rule) });
    this.updateIsFilled(index);
  }

  onClickAddRule(): void {
    this.lastIndex++;
    this.updateRule(this.lastIndex, this.newRule());
  }

  onRemoveRule(index: number, readonly = false): void {
    if (readonly) return;
    if (this.ruleList().length > 1) {
      this.removeOneRule(index);
      this.updateIsFilled(this.lastIndex, true);
    } else if (this.isRemote() || this.isMandatory) {
      this.onRemoveSchedule();
    } else {
      this.setEmptySchedule();
    }
  }

  /** Back to the untouched state: one rule without fields. */
  onRemoveSchedule(): void {
    // Errors that an earlier editor left would otherwise decide the filled flag of the next schedule.
    this.errors.set([]);
    this.isFilledAndChanged$.next(false);
    this.hasDefaultValue.set(false);
    this.isScheduleExpanded.set(false);
    this.isRuleExpanded.set({});
    this.replaceRules({ 0: {} });
    this.isRemovedSchedule$.next(true);
    this.isRemovedSchedule$.next(false);
  }

  setEmptySchedule(): void {
    this.isScheduleExpanded.set(false);
    this.isFilledAndChanged$.next(true);
    this.replaceRules({});
  }

  onAddSchedule(): void {
    if (this.isEmptySchedule) this.onRemoveSchedule();
    this.isScheduleExpanded.set(true);
    this.setRuleExpanded(0, true);
  }

  removeDefaultSchedule(): void {
    this.defaultRules.set({ 0: {} });
  }

  setToDefaultSchedule(): void {
    const defaults = Object.values(this.defaultRules());
    this.isFilledAndChanged$.next(false);
    if (defaults.length > 0) this.replaceRules(structuredClone(this.defaultRules()));
    this.isScheduleExpanded.set(hasFields(defaults[0]));
  }

  /** Replaces the schedule by that of a template or a file. */
  loadRules(rules: readonly Partial<Rule>[] | null | undefined): void {
    if (!rules) return;
    this.replaceRules(toRuleMap(rules));
    this.expandAllRules();
    this.isScheduleExpanded.set(true);
    this.updateIsFilled(this.lastIndex, true);
  }

  /** Loads the rules that a host opens with into an untouched schedule. */
  initialize(rules: readonly Rule[], markFilled: boolean, keepDefaultsEmpty: boolean): void {
    if (!keepDefaultsEmpty) this.defaultRules.set(toRuleMap(rules));
    this.replaceRules(toRuleMap(rules));
    this.hasDefaultValue.set(true);
    this.expandAllRules();
    if (markFilled && rules.length > 0) this.updateIsFilled(this.lastIndex, true);
  }

  toDraft(): ScheduleDraft {
    const { lastIndex } = this;
    const rules = structuredClone(this.rules());
    const isScheduleExpanded = this.isScheduleExpanded();
    const isFilledAndChanged = this.isFilledAndChanged();
    return {
      restore: () => {
        this.lastIndex = lastIndex;
        this.rules$.next(rules);
        this.isScheduleExpanded.set(isScheduleExpanded);
        this.isFilledAndChanged$.next(isFilledAndChanged);
      },
    };
  }

  toggleRule(index: number): void {
    this.setRuleExpanded(index, !this.isRuleExpanded()[index]);
  }

  updateIsFilled(index: number, keepExpansion = false): void {
    this.isFilledAndChanged$.next(this.isValid() && this.areAllRulesFilled());
    if (!keepExpansion) this.setRuleExpanded(index, true);
  }

  /** A copy of the rules, without those that were never edited. */
  protected editedRules(): Rule[] {
    return structuredClone(this.ruleList().filter((rule) => hasFields<Rule>(rule)));
  }

  protected replaceRules(rules: RuleMap<Rule>): void {
    this.lastIndex = indexesOf(rules).at(-1) ?? -1;
    this.rules$.next(rules);
  }

  protected expandAllRules(): void {
    this.isRuleExpanded.set(Object.fromEntries(this.rulesIndexes().map((index) => [index, true])));
  }

  private setRuleExpanded(index: number, isExpanded: boolean): void {
    this.isRuleExpanded.update((flags) => ({ ...flags, [index]: isExpanded }));
  }

  private areAllRulesFilled(): boolean {
    return this.ruleList().every((rule) => this.isRuleFilled(rule));
  }
}

function indexesOf<Rule>(rules: RuleMap<Rule>): number[] {
  return ruleEntries(rules).map(([index]) => index);
}
