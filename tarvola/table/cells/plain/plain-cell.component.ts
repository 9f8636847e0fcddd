/*
 * Derives a cell's raw value and its display text from the row and the column's settings, and
 * passes presses on the column's icons to their handlers.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltipModule } from '@angular/material/tooltip';
import { datatableValue, headerNameOf, plainValue } from '../../config/column-values';
import type { DatatableColumn, DatatableColumnIcon } from '../../config/datatable-column';
import { iconColor } from '../../config/icon-color';
import { DatatableToggleComponent } from '../toggle/datatable-toggle.component';

/** The cell of a column that names no component: a switch, an editor, or the value with its trimmings. */
@Component({
  selector: 'table-plain-cell',
  imports: [DatatableToggleComponent, MatIconModule, MatProgressSpinnerModule, MatSelectModule, MatTooltipModule],
  templateUrl: './plain-cell.component.html',
  styleUrl: './plain-cell.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlainCellComponent<Row> {
  readonly row = input.required<Row>();
  readonly column = input.required<DatatableColumn<Row>>();
  readonly isCompact = input(false);

  /**
   * Recomputed when another row or column object is passed in; a field changed in place does not
   * trigger it.
   */
  protected readonly value = computed(() => plainValue(this.row(), this.column()));
  protected readonly text = computed(() => datatableValue(this.row(), this.column(), this.isCompact()));
  /**
   * Templates reach only class members, so the imported functions are exposed as fields.
   */
  protected readonly iconColor = iconColor;
  protected readonly headerNameOf = headerNameOf;

  protected press(icon: DatatableColumnIcon<Row>, event: Event): void {
    // An icon without a handler lets the click pass on to the elements around it.
    if (!icon.onClick) return;
    event.stopPropagation();
    // A disabled icon has already stopped the event, so pressing it does nothing at all.
    if (!icon.doDisable?.(this.row())) icon.onClick(this.row(), event);
  }
}
