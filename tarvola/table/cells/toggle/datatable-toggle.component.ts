import { ChangeDetectionStrategy, Component, input } from '@angular/core';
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
}
