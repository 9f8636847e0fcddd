/*
 * Passes a list of texts to a chip row and, while the cell is editable, answers a click that
 * reaches it by emitting the list.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ChipRowComponent } from '../../shared/chip-row/chip-row.component';

@Component({
  selector: 'table-datatable-multi-values-content',
  imports: [ChipRowComponent],
  templateUrl: './datatable-multi-values-content.component.html',
  styleUrls: ['../../shared/cell.scss', './datatable-multi-values-content.component.scss'],
  host: { '[class.compact]': 'isCompactMode()', '[class.editable]': 'editable()', '(click)': 'onClick($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableMultiValuesContentComponent {
  /**
   * Turns null and undefined into an empty list, so the spread in onClick() needs no check of its
   * own.
   */
  readonly values = input([], { transform: (values: readonly string[] | null | undefined) => values ?? [] });
  readonly editable = input<boolean>();
  readonly emptySymbol = input<string>();
  readonly isCompactMode = input(false);

  readonly cellClick = output<string[]>();

  protected onClick(event?: Event): void {
    // A cell that is not editable leaves the click alone, so it goes on bubbling.
    if (!this.editable()) return;
    event?.stopPropagation();
    // Listeners get a copy and can change it without touching the input.
    this.cellClick.emit([...this.values()]);
  }
}
