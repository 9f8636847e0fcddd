/*
 * Gives the year, month and day views their common access to a schedule. The schedule type picks a
 * service, and rules and configuration are read from it, so a change of type carries through to
 * whatever is derived from them. Subclasses get the fixes of a day and the wording of a tooltip
 * from here.
 */
import { computed, Directive, inject, input } from '@angular/core';
import type { DateTime } from 'luxon';
import { RemoteCommandsService } from '../command/remote-commands.service';
import { CalendarCalculationService, type Fix } from '../model/calendar-calculation.service';
import { ruleEntries } from '../model/rule-map';
import type { RuleScheduleType } from '../model/schedule-types';
import { ScheduleServices } from '../schedules/schedule-services';

const uncertainSkipWarning =
  ', The exact skipped position depends on the time when the collar is turned on and might not be correct in the preview!';

/** Base of the calendar's views of a rule-based schedule. */
@Directive()
export abstract class ScheduleCalendarView {
  private readonly schedules = inject(ScheduleServices);
  private readonly remoteCommands = inject(RemoteCommandsService);
  protected readonly calculation = inject(CalendarCalculationService);

  readonly scheduleType = input.required<RuleScheduleType>();
  /** In UTC. */
  readonly selectedDate = input.required<DateTime>();

  protected readonly service = computed(() => this.schedules[this.scheduleType()]);
  protected readonly config = computed(() => this.service().config);

  /** Those of all rules, in rule order. */
  protected fixesInDay(date: number): Fix[] {
    // Its entries belong to rules by index. The index must be the one that comes with the rule
    // from the rule map, or a rule would be calculated with another's value.
    const fixPerTransmission = this.service().fixPerTransmission();
    return ruleEntries(this.service().rules()).flatMap(([index, rule]) =>
      this.calculation.schedulesInDay(rule, date, this.config(), fixPerTransmission[index]),
    );
  }

  protected tooltipOf(fix: Fix, label: string): string {
    // Depends on the configuration and the header format, not on the fix. Recorded fixes carry the
    // warning too, since a shifted skip would change which of them are recorded.
    const isUncertain = this.config().hasSkipCount && this.remoteCommands.hasNotShortHeaderFormat();
    return `${label}${fix.isSkipped ? ' (Skipped)' : ''}${isUncertain ? uncertainSkipWarning : ''}`;
  }
}
