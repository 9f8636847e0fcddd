/*
 * Offers the map fix type modes in the shared drop-down template, without a switch of its own.
 * Since the user cannot switch it on, the component does that itself during set-up and opens the
 * filter as well.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';
import type { FilterOption } from '../../filter-option-lists';
import { SelectFilter } from '../select-filter';

/** Always starts switched on, whatever the stored form says. */
@Component({
  selector: 'quillmark-map-fix-type-filter',
  imports: [MatInputModule, MatSelectModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: '../select-filter.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapFixTypeFilterComponent extends SelectFilter {
  protected override readonly hasSwitch = false;

  override ngOnInit(): void {
    super.ngOnInit();
    // Both writes must follow the base set-up, so that theirs is the last word on the switch and
    // the expansion.
    this.writeQuietly(this.filterEnableControl(), true);
    this.isExpanded.set(true);
  }

  protected options(): FilterOption[] {
    return this.filterList.mapFixTypeModeList;
  }
}
