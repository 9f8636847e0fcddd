import { computed, signal, untracked } from '@angular/core';
import { Subject } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { findScheduleFault } from '#common/schedule-fault';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { hasFields, ruleEntries, type RuleMap, toRuleMap } from '../../model/rule-map';
import { storedScheduleType } from '../../model/schedule-types';

/**
 * One schedule while it is edited: what the rule-based types and the camera have in common.
 *
 * A published rule map is never changed afterwards. Whether the schedule was touched is kept; whether it is sound
 * follows from its rules, also while no editor shows them.
 */
export abstract class EditedSchedule<Rule> {
  abstract readonly scheduleType: ScheduleType;

  private readonly published = signal<RuleMap<Rule>>({});
  readonly rules = this.published.asReadonly();
  /** For an answer that must not overwrite what has come after its request. */
  readonly rulesChanged$ = new Subject<void>();
  /** The rules in index order. */
  readonly ruleList = computed(() => Object.values(this.rules()));
  readonly rulesIndexes = computed(() => indexesOf(this.rules()));
  /** The highest index handed out so far. */
  lastIndex = 0;

  /** Grows with each template or file: what is being typed for a rule must not reach the one that replaces it. */
  readonly loadCount = signal(0);

  /** The rules that the device holds. */
  readonly defaultRules = signal<RuleMap<Rule>>({});
  readonly hasDefaultValue = signal(false);
  /** Several devices that differ give no rules, although they hold some that can be removed. */
  private doDevicesDiffer = false;

  /** The user edited the schedule, or copied it, and so means it to be sent. */
  readonly isEdited = signal(false);

  readonly isRuleExpanded = signal<Readonly<Record<number, boolean>>>({});
  readonly isScheduleExpanded = signal(false);
  /** Edited for a remote command, not for a connected device. */
  readonly isRemote = signal(false);
  /** It goes to a collar or a terminal at hand, not through the cloud, and the shell checks it first. */
  readonly isWrittenByShell = signal(false);

  readonly errors = computed(() => {
    const errors = this.findErrors();
    const fault = errors.length === 0 && this.isWrittenByShell() && this.findWriteFault();
    return fault ? [fault] : errors;
  });
  readonly isValid = computed(() => this.errors().length === 0);

  readonly isEmptyScheduleSignal = computed(() => this.isEmptySchedule);
  readonly isFilled = computed(() =>
    this.ruleList().length === 0 ? this.isEmptyScheduleSignal() : this.areAllRulesFilled(),
  );
  /** The schedule is sound and goes into the command. */
  readonly isFilledAndChanged = computed(() => this.isEdited() && this.isValid() && this.areAllRulesFilled());
  /** Why the edited schedule cannot be sent. */
  readonly objection = computed(() =>
    this.isEdited() && !this.isFilledAndChanged() ? (this.errors().at(0) ?? 'A rule is not complete') : undefined,
  );
  readonly canExport = computed(() => this.ruleList().some(hasFields));
  readonly isChanged = computed(
    () => this.differsFromDefault() || (this.isEmptyScheduleSignal() && this.isFilledAndChanged()),
  );

  /** A schedule without rules: sent to a device, it removes the schedule there. */
  get isEmptySchedule(): boolean {
    return this.ruleList().length === 0 && !this.isMandatory;
  }

  protected get isMandatory(): boolean {
    return false;
  }

  /** A schedule without rules can be sent, which removes it from the device. */
  protected abstract get hasEmptySchedule(): boolean;

  abstract isRuleFilled(rule: Partial<Rule>): boolean;

  protected abstract findErrors(): string[];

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
    this.adjustRule(index, rule);
    this.markEdited(index);
  }

  /** Stores what an editor had to change by itself, which makes no edit of an untouched schedule. */
  adjustRule(index: number, rule: Partial<Rule>): void {
    this.publish({ ...untracked(this.rules), [index]: rule });
  }

  onClickAddRule(): void {
    this.lastIndex++;
    this.updateRule(this.lastIndex, this.newRule());
  }

  onRemoveRule(index: number, readonly = false): void {
    if (readonly) return;
    if (this.ruleList().length > 1) {
      this.removeOneRule(index);
      this.isEdited.set(true);
    } else if (this.isRemote() || this.isMandatory || !this.isStored()) {
      this.onRemoveSchedule();
      // The device keeps a mandatory schedule, so the removal is an edit that cannot be written.
      this.isEdited.set(this.isMandatory && this.isChanged());
    } else {
      this.setEmptySchedule();
    }
  }

  /** Back to the untouched state: one rule without fields. */
  onRemoveSchedule(): void {
    this.isEdited.set(false);
    this.hasDefaultValue.set(false);
    this.isScheduleExpanded.set(false);
    this.isRuleExpanded.set({});
    this.replaceRules({ 0: {} });
  }

  setEmptySchedule(): void {
    this.isScheduleExpanded.set(false);
    this.isEdited.set(true);
    this.replaceRules({});
  }

  onAddSchedule(): void {
    if (this.isEmptySchedule) this.onRemoveSchedule();
    this.isScheduleExpanded.set(true);
    this.markEdited(0);
  }

  removeDefaultSchedule(): void {
    this.defaultRules.set({ 0: {} });
    this.doDevicesDiffer = false;
  }

  setToDefaultSchedule(): void {
    const defaults = Object.values(this.defaultRules());
    this.isEdited.set(false);
    if (defaults.length > 0) this.replaceRules(structuredClone(this.defaultRules()));
    this.isScheduleExpanded.set(hasFields(defaults[0]));
  }

  /** Replaces the schedule by that of a template or a file. */
  loadRules(rules: readonly Partial<Rule>[] | null | undefined): void {
    if (!rules) return;
    this.loadCount.update((count) => count + 1);
    this.replaceRules(toRuleMap(rules));
    this.expandAllRules();
    this.isScheduleExpanded.set(true);
    this.isEdited.set(true);
  }

  /** Loads the rules that a host opens with into an untouched schedule. */
  initialize(rules: readonly Rule[], markEdited: boolean, keepDefaultsEmpty: boolean): void {
    if (!keepDefaultsEmpty) this.defaultRules.set(toRuleMap(rules));
    this.replaceRules(toRuleMap(rules));
    this.hasDefaultValue.set(true);
    this.expandAllRules();
    this.isEdited.set(markEdited && (rules.length > 0 || this.hasEmptySchedule));
  }

  /** The device holds this schedule now. What the editor shows stays, as an edit where it differs. */
  markStored(written: ScheduleDto): void {
    const isShown = sortedJson(this.toDeviceSchedule()) === sortedJson(written);
    if (isShown || this.canExport()) this.isEdited.set(!isShown);
    // It was taken back while it was written, so it is there to be removed now.
    else if (!this.isMandatory) this.setEmptySchedule();
  }

  /** Takes the rules that the device holds now, if any. What has been edited stays, as an edit where it differs. */
  follow(stored: readonly Rule[] | null | undefined, doDevicesDiffer: boolean): void {
    this.defaultRules.set(stored ? toRuleMap(stored) : { 0: {} });
    this.doDevicesDiffer = doDevicesDiffer;
    const isRemoved = this.isEmptySchedule && !this.isStored();
    if (!this.differsFromDefault()) {
      this.isEdited.set(false);
    } else if (!this.isEdited() || isRemoved) {
      this.onRemoveSchedule();
      if (stored) this.initialize(stored, false, false);
    }
  }

  /** Sets the edited schedule aside. The answer puts it back. */
  toDraft(): () => void {
    const [rules, isRuleExpanded, isScheduleExpanded] = [
      this.rules(),
      this.isRuleExpanded(),
      this.isScheduleExpanded(),
    ];
    return () => {
      this.replaceRules(rules);
      this.isRuleExpanded.set(isRuleExpanded);
      this.isScheduleExpanded.set(isScheduleExpanded);
      this.isEdited.set(true);
    };
  }

  toggleRule(index: number): void {
    this.setRuleExpanded(index, !this.isRuleExpanded()[index]);
  }

  /** Notes an edit of one rule, which is then open. */
  protected markEdited(index: number): void {
    this.isEdited.set(true);
    this.setRuleExpanded(index, true);
  }

  /** A copy of the rules, without those that were never edited. */
  protected editedRules(): Rule[] {
    return structuredClone(this.ruleList().filter((rule) => hasFields<Rule>(rule)));
  }

  protected replaceRules(rules: RuleMap<Rule>): void {
    this.lastIndex = indexesOf(rules).at(-1) ?? -1;
    this.publish(rules);
  }

  protected publish(rules: RuleMap<Rule>): void {
    this.published.set(rules);
    this.rulesChanged$.next();
  }

  protected expandAllRules(): void {
    this.isRuleExpanded.set(Object.fromEntries(this.rulesIndexes().map((index) => [index, true])));
  }

  private setRuleExpanded(index: number, isExpanded: boolean): void {
    this.isRuleExpanded.update((flags) => ({ ...flags, [index]: isExpanded }));
  }

  /** What is untouched stays on the device, and a schedule without rules is only removed there. */
  private findWriteFault(): string | undefined {
    const isWritten = this.isEdited() && this.ruleList().length > 0 && this.areAllRulesFilled();
    return isWritten ? findScheduleFault(this.toDeviceSchedule()) : undefined;
  }

  private isStored(): boolean {
    return this.doDevicesDiffer || Object.values(this.defaultRules()).some(hasFields);
  }

  private differsFromDefault(): boolean {
    return sortedJson(this.ruleList()) !== sortedJson(Object.values(this.defaultRules()));
  }

  private areAllRulesFilled(): boolean {
    return this.ruleList().every((rule) => this.isRuleFilled(rule));
  }
}

function indexesOf<Rule>(rules: RuleMap<Rule>): number[] {
  return ruleEntries(rules).map(([index]) => index);
}
