/*
 * Takes the drop-off values of a row for display and declares the event that asks for the drop-off
 * to be shown.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

@Component({
  selector: 'table-datatable-drop-off-string',
  templateUrl: './datatable-drop-off-string.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactModeActivated()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableDropOffStringComponent {
  readonly dropOffId = input<number | null>();
  readonly collarId = input<number>();
  readonly type = input<string>();
  readonly value = input<string | null>();
  readonly isCompactModeActivated = input(false);

  /**
   * The id must be a number here, although the input may be null or undefined, so it has to be
   * checked before emitting.
   */
  readonly showDropOff = output<{ dropOffId: number; collarId: number | undefined; type: string | undefined }>();
}
