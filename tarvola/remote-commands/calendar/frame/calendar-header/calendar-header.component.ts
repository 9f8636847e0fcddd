/*
 * Chooses a date pattern and a back label for the unit shown, and works out the neighbouring date
 * when asked to move. It keeps no date of its own: the new one is emitted, and the title changes
 * once the owner passes it back in.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DateTime } from 'luxon';
import type { CalendarView } from '../calendar-navigation';

/**
 * The year has no back label, as no view lies above it.
 */
const looks: Record<CalendarView, { pattern: string; backLabel?: string }> = {
  year: { pattern: 'yyyy' },
  month: { pattern: 'yyyy-MM', backLabel: 'back to year' },
  day: { pattern: 'yyyy-MM-dd', backLabel: 'back to month' },
};

/** A view's title, with the buttons that lead back and to its neighbours. */
@Component({
  selector: 'rc-calendar-header',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  host: { class: 'row' },
  templateUrl: './calendar-header.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarHeaderComponent {
  readonly unit = input.required<CalendarView>();
  readonly selectedDate = input.required<DateTime>();

  readonly dateChange = output<DateTime>();
  readonly back = output();

  protected readonly look = computed(() => looks[this.unit()]);

  protected move(steps: number): void {
    // The unit doubles as the key of Luxon's duration. One month back from 31 March is the last
    // day of February, not a day in March.
    this.dateChange.emit(this.selectedDate().plus({ [this.unit()]: steps }));
  }
}
