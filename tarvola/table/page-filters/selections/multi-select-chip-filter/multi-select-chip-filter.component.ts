/*
 * Connects a chip list to one field of the filter form: the choices come from the parent, the
 * picked values from the form.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ChipsFilterWithHeaderComponent } from '../../../filter-controls/chips-filter-with-header/chips-filter-with-header.component';
import type { FilterItem } from '../../../filter-controls/filter-item';
import { FilterBaseComponent } from '../../base/filter-base.component';

/** Values picked as chips. Unlike the other filters, it drops them when it is switched off. */
@Component({
  selector: 'quillmark-multi-select-chip-filter',
  imports: [ChipsFilterWithHeaderComponent],
  templateUrl: './multi-select-chip-filter.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiSelectChipFilterComponent extends FilterBaseComponent {
  /**
   * Undefined until the parent binds a list.
   */
  readonly availableFilterItems = input<readonly FilterItem[]>();

  /**
   * Read from the form on demand, so no second copy of the picks can drift from it.
   */
  protected readonly picked = computed(() => this.read<unknown[]>(this.controlName()));
}
