import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DurationFields } from '../../model/duration-text';
import { hasRate } from '../../model/schedule-config';
import { WEEK_MINUTES } from '../../model/schedule-limits';
import { periodLabel, weekdayNames } from '../../preview/period-texts';
import type { ActiveWindow } from '../../preview/period-window';
import { type LegendItem, ScheduleLegendComponent } from '../../preview/schedule-legend/schedule-legend.component';
import { ScheduleRangeSliderComponent } from '../../preview/schedule-range-slider/schedule-range-slider.component';
import { SequencePreviewComponent } from '../../preview/sequence-preview/sequence-preview.component';
import type { ScheduleService } from '../../schedules/services/schedule.service';
import { UnitFieldsComponent } from '../unit-fields/unit-fields.component';
import { FixRateEntry } from './fix-rate';
import { SequenceTimeComponent } from './sequence-time/sequence-time.component';
import { endFields, endText, isDailyOrWeekly, startFields, withEnd, withStart } from './sequence-window';

/** Edits one sequence of a rule. It writes to the schedule service; the new values come back through the inputs. */
@Component({
  selector: 'rc-sequence',
  imports: [
    HeaderGroupComponent,
    HeaderItemComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    ScheduleLegendComponent,
    ScheduleRangeSliderComponent,
    SequencePreviewComponent,
    SequenceTimeComponent,
    UnitFieldsComponent,
  ],
  host: { '[class.expanded]': 'isRuleExpanded()' },
  templateUrl: './sequence.component.html',
  styleUrl: './sequence.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SequenceComponent {
  readonly scheduleService = input.required<ScheduleService>();
  readonly ruleIndex = input.required<number>();
  readonly sequenceIndex = input.required<number>();
  /** Seconds; the other lengths are minutes. */
  readonly fixRate = input<number>();
  readonly offset = input(0);
  readonly duration = input(0);
  readonly periodLength = input(0);
  readonly startDate = input<string>();
  readonly skipPosition = input<number>();
  readonly isDeletable = input(false);
  readonly isRuleExpanded = input(true);
  readonly readonly = input(false);
  readonly hasTransmissionCount = input(false);

  readonly remove = output<number>();
  readonly clickSummary = output();

  private readonly window = computed(() => ({ offset: this.offset() ?? 0, duration: this.duration() ?? 0 }));
  private readonly config = computed(() => this.scheduleService().config);
  protected readonly hasRate = computed(() => hasRate(this.config()));
  protected readonly isCommunication = computed(() => this.config().hasCommunicationInterval);
  protected readonly isBeacon = computed(() => this.scheduleService().scheduleType === 'VHF');
  protected readonly isWeekly = computed(() => this.periodLength() === WEEK_MINUTES);
  protected readonly hasClockHours = computed(() => isDailyOrWeekly(this.periodLength()));
  protected readonly weekdays = computed(() => (this.isWeekly() ? weekdayNames(this.startDate()) : []));

  /** An empty field leaves the sequence without a rate. */
  protected readonly noNumber = NaN;
  protected readonly rateEntry = computed(() => new FixRateEntry(this.periodLength(), this.isCommunication()));
  protected readonly rateText = computed(() => this.rateEntry().textOf(this.fixRate()));
  protected readonly startFields = computed(() => startFields(this.window(), this.periodLength()));
  protected readonly endFields = computed(() => endFields(this.window(), this.periodLength()));
  protected readonly startText = computed(() =>
    periodLabel(this.window().offset, this.periodLength(), this.startDate()),
  );
  protected readonly endText = computed(() => endText(this.window(), this.periodLength(), this.startDate()));

  protected readonly legend = computed((): (LegendItem | false)[] => [
    { label: 'Offset', tone: 'inactive' },
    this.hasRate() && {
      label: this.isCommunication() ? 'Transmissions' : 'Fix',
      tone: this.hasTransmissionCount() ? 'fix' : 'transmission',
    },
    this.config().hasSkipCount && { label: 'Skip', tone: 'skip' },
    this.hasTransmissionCount() && { label: 'Transmission', tone: 'transmission' },
    this.isBeacon() && { label: 'Active', tone: 'beacon' },
  ]);

  protected write(fixRate: number | undefined, window: ActiveWindow = this.window()): void {
    const [service, values] = [this.scheduleService(), { ...window, fixRate }];
    service.updateSequence(this.ruleIndex(), this.sequenceIndex(), values, this.readonly());
  }

  protected updateStart(fields: DurationFields): void {
    this.writeWindow(withStart(this.window(), fields, this.periodLength()));
  }

  protected updateEnd(fields: DurationFields): void {
    this.writeWindow(withEnd(this.window(), fields, this.periodLength()));
  }

  private writeWindow({ offset, duration }: ActiveWindow): void {
    const service = this.scheduleService();
    service.updateSequenceOffsetDuration(this.ruleIndex(), this.sequenceIndex(), offset, duration, this.readonly());
  }
}
