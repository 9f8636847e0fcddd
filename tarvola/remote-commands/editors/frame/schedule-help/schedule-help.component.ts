import { OverlayModule } from '@angular/cdk/overlay';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { debounce, of, Subject, timer } from 'rxjs';
import { HelpService } from '#web/core/services/help.service';

const closeDelayMilliseconds = 300;

/** A help icon whose popover stays open long enough for the pointer to reach its links. */
@Component({
  selector: 'rc-schedule-help',
  imports: [MatButtonModule, MatIconModule, OverlayModule],
  templateUrl: './schedule-help.component.html',
  styleUrl: './schedule-help.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleHelpComponent {
  protected readonly help = inject(HelpService);

  readonly label = input.required<string>();

  protected readonly isVisited$ = new Subject<boolean>();
  protected readonly isOpen = toSignal(
    this.isVisited$.pipe(debounce((isVisited) => (isVisited ? of(0) : timer(closeDelayMilliseconds)))),
    { initialValue: false },
  );
}
