import { ChangeDetectionStrategy, Component, model } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** A button that opens into the preview card. Put the content under `@if (showPreview())`, so that it rests while hidden. */
@Component({
  selector: 'rc-calendar-card',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  host: { '[class.surface]': 'showPreview()' },
  templateUrl: './calendar-card.component.html',
  styleUrl: './calendar-card.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarCardComponent {
  readonly showPreview = model(false);
}
