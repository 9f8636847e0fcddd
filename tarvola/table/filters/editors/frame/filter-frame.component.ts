/*
 * Frames a filter editor with a header and reports toggling to its owner.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FilterHeaderComponent } from '../../../filter-controls/filter-header/filter-header.component';

/** A filter's header, and below it, while it is open, the projected fields. */
@Component({
  selector: 'table-filter-frame',
  imports: [FilterHeaderComponent],
  templateUrl: './filter-frame.component.html',
  styleUrl: '../../../filter-controls/filter-body.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilterFrameComponent {
  readonly heading = input.required<string>();
  /**
   * An input, so the frame cannot change it: after toggled is emitted, the owner must pass the new
   * state.
   */
  readonly expanded = input.required<boolean>();
  readonly showToggle = input(true);
  readonly disabled = input(false);

  readonly toggled = output();
}
