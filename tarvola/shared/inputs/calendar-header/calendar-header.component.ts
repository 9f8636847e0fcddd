import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCalendarHeader } from '@angular/material/datepicker';
import { MatIconModule } from '@angular/material/icon';
import type { DateTime } from 'luxon';

/** Like Material's header, but the period button's name begins with its text, so that voice control finds it. */
@Component({
  selector: 'quillmark-calendar-header',
  imports: [MatButtonModule, MatIconModule],
  templateUrl: './calendar-header.component.html',
  styleUrl: './calendar-header.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarHeaderComponent extends MatCalendarHeader<DateTime> {}
