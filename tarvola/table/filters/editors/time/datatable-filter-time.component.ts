/*
 * Edits a time filter that is either a span between two moments, in UTC or local time, or a recent
 * stretch given as a count and a unit. The handlers read `currentValue`, build the changed fields
 * and pass them to `change`, which merges and emits them. Nothing is stored here, so the display
 * follows once the new value comes back through the input.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, untracked } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatSelectModule } from '@angular/material/select';
import { DateHelper } from '#web/shared/dates/date-helper';
import { TimeService } from '#web/shared/dates/time.service';
import { optionalNumber } from '#web/shared/forms/optional-number';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import {
  initialRecentUnit,
  type RecentUnit,
  recentUnits,
  type TimeFilterMode,
  type TimeFilterOptions,
  type TimeFilterValue,
} from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';

const choices: { mode: TimeFilterMode; label: string }[] = [
  { mode: 'utc', label: 'Time Span [UTC]' },
  { mode: 'lmt', label: 'Time Span [LMT]' },
  { mode: 'recent', label: 'Recent' },
];

@Component({
  selector: 'table-datatable-filter-time',
  imports: [DatepickerComponent, FilterFrameComponent, MatInputModule, MatRadioModule, MatSelectModule],
  templateUrl: './datatable-filter-time.component.html',
  styleUrl: './datatable-filter-time.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterTimeComponent extends ExpandableFilterEditor<TimeFilterValue> {
  readonly options = input<TimeFilterOptions>();

  private readonly timeService = inject(TimeService);

  protected readonly units = recentUnits;
  protected readonly currentValue = computed(() => this.value() ?? {});
  /**
   * Without configured modes all three are offered, but `lmt` also needs the time service's
   * consent: `utc` and `lmt` shrink to `utc` while local time is not shown.
   */
  protected readonly choices = computed(() =>
    choices.filter(
      ({ mode }) =>
        (this.options()?.modes?.includes(mode) ?? true) && (mode !== 'lmt' || this.timeService.shouldShowLocalTime()),
    ),
  );

  constructor() {
    super();
    // A single allowed mode leaves nothing to choose, so it is set here. Once the value comes back
    // with that mode, the condition fails and the cycle ends. Emitting untracked keeps signals
    // read by listeners from becoming dependencies of this effect.
    effect(() => {
      const modes = this.options()?.modes;
      if (modes?.length === 1 && this.currentValue().mode !== modes[0])
        untracked(() => this.change({ mode: modes[0] }));
    });
  }

  protected onModeChange(mode: TimeFilterMode): void {
    const { mode: previous, start, end, recent } = this.currentValue();
    if (mode === previous) return;
    if (mode === 'recent') {
      // A count and unit entered earlier survive the switch; without a unit it becomes `d`.
      this.change({ mode, recent: { ...recent, unit: recent?.unit ?? initialRecentUnit } });
    } else if (previous === 'utc' || previous === 'lmt') {
      // The picked days stay the same, so their bounds move by the zone's offset.
      const shift = mode === 'utc' ? DateHelper.toTimezone : DateHelper.fromTimezone;
      const zone = this.timeService.localTimeZone();
      // A bound that is not set stays that way instead of being shifted.
      this.change({ mode, start: start && shift(start, zone), end: end && shift(end, zone) });
    } else {
      this.change({ mode });
    }
  }

  /**
   * The unit is carried along because `change` replaces `recent` as a whole: typing 3 before any
   * unit was picked gives value 3 with unit `d`.
   */
  protected onRecentCount(text: string): void {
    this.change({
      mode: 'recent',
      recent: { value: optionalNumber(text), unit: this.currentValue().recent?.unit ?? initialRecentUnit },
    });
  }

  protected onRecentUnit(unit: RecentUnit): void {
    this.change({ mode: 'recent', recent: { value: this.currentValue().recent?.value, unit } });
  }

  /**
   * The merge is shallow, so a nested object must be passed complete, while top-level fields left
   * out keep their value.
   */
  protected change(fields: TimeFilterValue): void {
    this.valueChange.emit({ ...this.currentValue(), ...fields });
  }
}
