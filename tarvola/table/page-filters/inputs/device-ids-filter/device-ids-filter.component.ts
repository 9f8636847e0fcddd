/*
 * Lets the user filter by a list of device numbers. The converter stands between the typed text
 * and the number array, and the array itself lives in the shared form.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { stringToNumberArrayFilterConverter } from '../../../filter-controls/filter-converters';
import { InputFilterWithHeaderComponent } from '../../../filter-controls/input-filter-with-header/input-filter-with-header.component';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';

/** Device numbers typed as a list. Switching the filter off empties it. */
@Component({
  selector: 'quillmark-device-ids-filter',
  imports: [InputFilterWithHeaderComponent, PageFilterFrameComponent],
  templateUrl: './device-ids-filter.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceIdsFilterComponent extends FilterBaseComponent {
  protected readonly converter = stringToNumberArrayFilterConverter;

  protected readonly deviceIds = computed(() => {
    const ids = this.read<number[]>(this.controlName());
    // An empty list is reported as undefined, so it reads the same as no list.
    return ids?.length ? ids : undefined;
  });

  override toggleShowFilter(): void {
    // Has to run before the base method toggles, while `isExpanded` still tells whether the filter
    // is being closed.
    if (this.isExpanded()) this.write(this.controlName(), undefined);
    super.toggleShowFilter();
  }
}
