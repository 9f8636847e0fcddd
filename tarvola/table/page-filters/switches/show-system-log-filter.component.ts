/*
 * A filter that is only a switch, tied to one fixed form field.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FilterHeaderComponent } from '../../filter-controls/filter-header/filter-header.component';
import { SwitchFilter } from './switch-filter';

@Component({
  selector: 'quillmark-show-system-log-filter',
  imports: [FilterHeaderComponent],
  templateUrl: './switch-filter.html',
  styleUrl: './switch-filter.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ShowSystemLogFilterComponent extends SwitchFilter {
  /**
   * Replaces the inherited field name, so the switch writes straight to the field that holds this
   * filter's value.
   */
  protected override enablingField(): string {
    return 'showSystemLog';
  }
}
