/*
 * Declares a checkbox cell that keeps no state of its own: the value and the disabled flag come in
 * as inputs, and changes go out as a plain boolean.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';

@Component({
  selector: 'table-datatable-edit-checkbox',
  imports: [MatCheckboxModule],
  templateUrl: './datatable-edit-checkbox.component.html',
  styleUrl: '../../shared/checkbox-cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableEditCheckboxComponent {
  readonly value = input<boolean | null>();
  readonly disabled = input<boolean>();

  readonly checkBoxChange = output<boolean>();
}
