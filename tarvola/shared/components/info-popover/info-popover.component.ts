import { OverlayModule } from '@angular/cdk/overlay';
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';

/** An info icon that shows its content in a popover while the pointer or the focus rests on it. */
@Component({
  selector: 'quillmark-info-popover',
  imports: [MatIconModule, OverlayModule],
  templateUrl: './info-popover.component.html',
  styleUrl: './info-popover.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InfoPopoverComponent {
  /** The icon's name for screen readers. */
  readonly label = input.required<string>();

  protected readonly isOpen = signal(false);
}
