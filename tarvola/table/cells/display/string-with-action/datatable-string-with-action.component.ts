/*
 * Declares a cell for one text with an action; cellActionClick carries the column key and the
 * whole row, so one listener can serve several columns and rows.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

@Component({
  selector: 'table-datatable-string-with-action',
  templateUrl: './datatable-string-with-action.component.html',
  styleUrl: '../../shared/cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableStringWithActionComponent<Row> {
  readonly value = input<string | null>();
  readonly key = input<string>();
  readonly row = input<Row>();

  readonly cellActionClick = output<{ key: string | undefined; row: Row | undefined }>();
}
