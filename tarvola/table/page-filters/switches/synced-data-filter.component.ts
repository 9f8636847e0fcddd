/*
 * A filter that is only a switch, with a tooltip and a fixed form field.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FilterHeaderComponent } from '../../filter-controls/filter-header/filter-header.component';
import { SwitchFilter } from './switch-filter';

@Component({
  selector: 'quillmark-synced-data-filter',
  imports: [FilterHeaderComponent],
  templateUrl: './switch-filter.html',
  styleUrl: './switch-filter.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SyncedDataFilterComponent extends SwitchFilter {
  protected override readonly tooltip = 'Hides data that is synchronized with Tarvola Web';

  /**
   * The field states the opposite of the tooltip: hiding synchronized data means keeping only
   * local data.
   */
  protected override enablingField(): string {
    return 'onlyLocalData';
  }
}
