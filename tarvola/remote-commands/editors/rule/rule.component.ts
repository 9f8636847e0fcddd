/*
 * Shows a single rule as a card with its settings and sequences, and writes each edit back to the
 * schedule service. The rule is found by its index; while it has no fields yet, a computed blank
 * stands in for it. An effect stores that blank once, so that the service and the editor agree.
 * Edits from the settings are then merged into the current rule, while fixes per transmission are
 * kept in a separate map.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, output, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { type DraftRule, hasFields, withChanges } from '../../model/rule-map';
import { DAY_MINUTES, PERMANENT_END_DATE, PERMANENT_START_DATE } from '../../model/schedule-limits';
import type { ScheduleService } from '../../schedules/services/schedule.service';
import { RuleCardComponent, type SummaryPart } from '../frame/rule-card/rule-card.component';
import { SequenceComponent } from '../sequence/sequence.component';
import { RuleDurationComponent } from './rule-duration/rule-duration.component';
import { RuleRepeatComponent } from './rule-repeat/rule-repeat.component';
import { RuleSkipComponent } from './rule-skip/rule-skip.component';
import { durationSummary, isPermanent, repeatSummary, skipSummary } from './rule-texts';
import { RuleTransmissionComponent } from './rule-transmission/rule-transmission.component';

/** Edits one rule of a rule-based schedule. The rule itself lives in the schedule service. */
@Component({
  selector: 'rc-rule',
  imports: [
    HeaderGroupComponent,
    MatButtonModule,
    MatIconModule,
    RuleCardComponent,
    RuleDurationComponent,
    RuleRepeatComponent,
    RuleSkipComponent,
    RuleTransmissionComponent,
    SequenceComponent,
  ],
  templateUrl: './rule.component.html',
  styleUrl: './rule.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleComponent {
  readonly scheduleService = input.required<ScheduleService>();
  /**
   * The rule's place in the service's list, which is also its key in the map of fixes per
   * transmission.
   */
  readonly index = input.required<number>();
  readonly order = input.required<number>();
  readonly readonly = input(false);
  readonly hasTransmissionCount = input(false);
  readonly maxTransmissionCount = input<number>();
  readonly hasDefaultSkipCount = input(true);
  readonly isRulesDeletable = input(false);
  readonly permanentStartDate = input<string>();
  readonly permanentEndDate = input<string>();
  readonly isNoCommunication = input(false);

  readonly remove = output<number>();

  /**
   * An empty text falls back to the constant as well, since the test is for a falsy value.
   */
  protected readonly permanentDates = computed(() => ({
    startTime: this.permanentStartDate() || PERMANENT_START_DATE,
    endTime: this.permanentEndDate() || PERMANENT_END_DATE,
  }));

  /** A new object when the permanent dates change too, so that the settings read it again. */
  protected readonly rule = computed((): DraftRule => {
    const service = this.scheduleService();
    // The device's default skip count holds for all rules or for none.
    const hasDefaultSkipCount = service.ruleList().some((rule) => hasFields(rule) && rule.skipCount == null);
    // Rules without fields are not asked. If no filled rule uses the default, as in a new
    // schedule, the blank starts with a skip count of 0.
    const skip = hasDefaultSkipCount ? {} : { skipCount: 0 };
    const blank = { ...this.permanentDates(), ...skip, periodLength: DAY_MINUTES, sequences: [] };
    const stored = service.rules()[this.index()];
    // The copy is what makes the object new even if the stored rule is the same one.
    return hasFields(stored) ? { ...stored } : blank;
  });
  protected readonly isPermanent = computed(() => isPermanent(this.rule(), this.permanentDates()));
  protected readonly sequences = computed(() => this.rule().sequences ?? []);

  /**
   * The skip count appears only for schedule types whose configuration has one.
   */
  protected readonly summary = computed((): SummaryPart[] => [
    { icon: 'schedule', text: durationSummary(this.rule(), this.permanentDates()) },
    { icon: 'repeat', text: repeatSummary(this.rule().periodLength) },
    ...(this.scheduleService().config.hasSkipCount
      ? [{ icon: 'skip_next', text: skipSummary(this.rule().skipCount) }]
      : []),
  ]);

  constructor() {
    // A newly added rule gets its first values from its editor.
    effect(() => {
      // These three reads are the effect's dependencies. The rest is untracked, so that storing
      // the blank does not start the effect again.
      const [service, index, readonly] = [this.scheduleService(), this.index(), this.readonly()];
      untracked(() => {
        const stored = service.rules()[index];
        // Both tests matter: an index without a rule is left alone, and a rule that already has
        // fields is not overwritten.
        if (stored && !hasFields(stored)) service.updateRule(index, this.rule(), readonly);
      });
    });
  }

  /**
   * Starts from the computed rule, so an edit to a rule without fields also carries the blank's
   * dates and period.
   */
  protected updateRule(changes: DraftRule): void {
    this.scheduleService().updateRule(this.index(), withChanges(this.rule(), changes), this.readonly());
  }

  /**
   * toSpliced builds a new list and leaves the stored one as it was. Removing position 1 of three
   * sequences keeps the first and the third.
   */
  protected removeSequence(position: number): void {
    this.updateRule({ sequences: this.sequences().toSpliced(position, 1) });
  }

  /**
   * A new map is returned, since a signal would not report a change made inside the old object.
   */
  protected setFixPerTransmission(count: number): void {
    this.scheduleService().fixPerTransmission.update((counts) => ({ ...counts, [this.index()]: count }));
  }
}
