/*
 * Shows one rule-based schedule with its rules, calendar, menus and warnings, and passes the
 * user's actions to the service of that type. The type given by the host selects the service, and
 * the computed signals read it again whenever the type or the service's state changes. Reasons for
 * disabling come from the host, the base class and the limit on schedules, and are merged into one
 * flag. Adding a schedule and loading a template both write to the shared services, from which the
 * view then follows.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { of } from 'rxjs';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { CalendarComponent } from '../../calendar/calendar.component';
import type { RuleScheduleType } from '../../model/schedule-types';
import { ScheduleServices } from '../../schedules/schedule-services';
import { NO_RULE_MESSAGE } from '../../schedules/services/schedule-checks';
import { ScheduleEditor } from '../frame/schedule-editor';
import { ScheduleHeaderComponent } from '../frame/schedule-header/schedule-header.component';
import { ScheduleLoadMenuComponent } from '../frame/schedule-load-menu/schedule-load-menu.component';
import { ScheduleRemovalWarningComponent } from '../frame/schedule-removal-warning/schedule-removal-warning.component';
import { ScheduleSaveMenuComponent } from '../frame/schedule-save-menu/schedule-save-menu.component';
import { RuleComponent } from '../rule/rule.component';
import { buildScheduleOverwriteWarnings } from './overwrite-warnings';

/** Edits the schedule of one rule-based type. Every result stays in the type's service, where the host reads it. */
@Component({
  selector: 'rc-generic-schedule',
  imports: [
    AlertComponent,
    CalendarComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    NgTemplateOutlet,
    RuleComponent,
    ScheduleHeaderComponent,
    ScheduleLoadMenuComponent,
    ScheduleRemovalWarningComponent,
    ScheduleSaveMenuComponent,
  ],
  host: {
    '[class.changed]': '!readonly() && service().isFilledAndChanged() && service().isChanged()',
    '[class.greyed-out]': '!readonly() && isDisabled()',
    '[attr.data-schedule-type]': 'scheduleType()',
  },
  templateUrl: './generic-schedule.component.html',
  styleUrl: './generic-schedule.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GenericScheduleComponent extends ScheduleEditor {
  private readonly schedules = inject(ScheduleServices);

  readonly scheduleType = input.required<RuleScheduleType>();
  readonly title = input('Schedule');
  readonly addScheduleText = input('Add Schedule');

  /** Not all selected devices support the type; `allowedCollars` names those that do. */
  readonly isDisabledByScheduleResponse = input(false);
  /**
   * Stays undefined when the host names no devices.
   */
  readonly allowedCollars = input<readonly number[]>();

  readonly allowEmptySchedule = input(false);
  readonly showLoadTessaryXFile = input(false);
  /**
   * When set, a newly added schedule starts with a first rule that already holds a sequence.
   */
  readonly initializeSequenceByAddSchedule = input(false);

  readonly errorMessages = input<readonly string[]>();

  // Passed on to the rule editors.
  readonly permanentStartDate = input<string>();
  readonly permanentEndDate = input<string>();
  readonly hasTransmissionCount = input(false);
  readonly maxTransmissionCount = input<number>();
  readonly hasDefaultSkipCount = input(false);
  readonly isNoCommunication = input(false);

  /**
   * Looked up by type on each change, so the same component instance can move from one schedule
   * type to another.
   */
  protected readonly service = computed(() => this.schedules[this.scheduleType()]);
  /**
   * While the rules are hidden, the message about a missing rule is left out; other errors still
   * show.
   */
  protected readonly errors = computed(() =>
    this.service()
      .errors()
      .filter((error) => !this.hideRules() || error !== NO_RULE_MESSAGE),
  );
  protected readonly overwriteWarnings = computed(() => buildScheduleOverwriteWarnings(this.scheduleType()));

  /**
   * Both are needed: the host must permit an empty schedule, and the service must currently hold
   * one.
   */
  protected readonly isAllowedEmpty = computed(() => this.allowEmptySchedule() && this.service().isEmptySchedule);
  /**
   * Rules show once expanded and whenever the editor is read-only. A default value also brings
   * them up, unless the schedule is empty and may be so.
   */
  protected readonly showsRules = computed(
    () =>
      this.service().isScheduleExpanded() ||
      this.readonly() ||
      (this.service().hasDefaultValue() && !this.isAllowedEmpty()),
  );
  /**
   * The service can force the calendar before the schedule is filled. An empty schedule still
   * hides it when the type's configuration knows empty schedules.
   */
  protected readonly showsCalendar = computed(() => {
    const service = this.service();
    return (
      (service.isFilled() || service.forceShowCalendar()) &&
      !(service.isEmptySchedule && service.config.hasEmptySchedule)
    );
  });

  /**
   * Narrower than isDisabled: it holds only where missing device support is the reason to tell the
   * user, not in read-only mode or when the empty schedule already disables the editor.
   */
  protected readonly isUnavailable = computed(
    () => this.isDisabledByScheduleResponse() && !this.readonly() && !this.isDisabledByEmptySchedule(),
  );
  /**
   * At the limit, a schedule that has been edited stays open to further changes, while an
   * untouched one is closed.
   */
  private readonly isMaxSchedulesReachedAndIsNotEdited = computed(
    () => this.remoteCommands.isMaxSchedulesReached() && !this.service().isEdited(),
  );
  /**
   * True in read-only mode as well, which is why the greyed-out class on the host element tests
   * readonly separately.
   */
  protected readonly isDisabled = computed(
    () =>
      this.readonly() ||
      this.isDisabledByScheduleResponse() ||
      this.isDisabledByEmptySchedule() ||
      this.isMaxSchedulesReachedAndIsNotEdited(),
  );

  /**
   * The order matters: the service adds the schedule first, then rule 0 gets its dates, and only
   * then is a default sequence put into that rule.
   */
  protected onAddSchedule(): void {
    const service = this.service();
    service.onAddSchedule();
    if (this.initializeSequenceByAddSchedule()) {
      service.initializeRule(0, this.permanentStartDate(), this.permanentEndDate());
      service.addDefaultSequenceToRule(0);
    }
  }

  /**
   * The template is already at hand, so of() wraps its schedule for loadSchedule, which takes an
   * observable.
   */
  protected onTemplateSelected(template: ScheduleTemplateDto): void {
    this.schedules.loadSchedule(this.scheduleType(), of(template.schedule)).subscribe();
  }
}
