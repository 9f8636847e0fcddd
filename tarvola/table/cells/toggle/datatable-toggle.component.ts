/*
 * Draws a switch that follows `value` but can be moved in between. `isOn` starts over from `value`
 * whenever its source changes. That source is a new array at each run, so a new `row` object
 * resets the switch even if `value` is equal.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DatatableColumnToggle } from '../../config/datatable-column';

@Component({
  selector: 'table-datatable-toggle',
  imports: [MatSlideToggleModule, MatTooltipModule],
  templateUrl: './datatable-toggle.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableToggleComponent<Row> {
  readonly toggle = input.required<DatatableColumnToggle<Row>>();
  readonly row = input.required<Row>();
  readonly value = input(false);
  readonly label = input('');

  /** A row that is put back unchanged, as after a failed save, moves the switch back. */
  protected readonly isOn = linkedSignal({ source: () => [this.row(), this.value()], computation: () => this.value() });
}
