/*
 * Wraps the shared status select as a table cell and adds no logic. The type parameter ties the
 * value, the options and the emitted choice together.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import {
  StatusSelectComponent,
  type StatusSelectOption,
} from '#web/shared/inputs/status-select/status-select.component';

@Component({
  selector: 'table-datatable-status-select',
  imports: [StatusSelectComponent],
  templateUrl: './datatable-status-select.component.html',
  styleUrl: './datatable-status-select.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableStatusSelectComponent<Value> {
  readonly value = input<Value | null>();
  readonly options = input<readonly StatusSelectOption<Value>[]>();
  readonly editable = input<boolean>();
  readonly placeholder = input<string>();
  readonly emptySymbol = input<string>();
  readonly searchable = input<boolean>();

  /**
   * Its type leaves out the null that the value input accepts, which stands for no choice yet.
   */
  readonly valueChange = output<Value>();
}
