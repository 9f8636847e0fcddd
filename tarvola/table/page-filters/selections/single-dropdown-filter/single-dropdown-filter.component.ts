/*
 * Provides a drop-down with a single choice, either of collar attachment or of status, and ties
 * the opening of its list to the expansion of the filter.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import { openWhenExpanded } from '../../base/open-when-expanded';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';
import type { FilterOption } from '../../filter-option-lists';
import { FilterTitle } from '../../filter-title';
import { SelectFilter } from '../select-filter';

@Component({
  selector: 'quillmark-single-dropdown-filter',
  imports: [MatInputModule, MatSelectModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: '../select-filter.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SingleDropdownFilterComponent extends SelectFilter {
  /**
   * Has no result until the view exists; reading it earlier throws.
   */
  private readonly select = viewChild.required(MatSelect);

  constructor() {
    super();
    // Passes the signals themselves, not their values, because the select does not exist yet while
    // the constructor runs.
    openWhenExpanded(this.isExpanded, this.select);
  }

  /**
   * Every title other than the collar one gets the status list, so a new title needs its own case
   * here.
   */
  protected options(): FilterOption[] {
    return this.title() === FilterTitle.COLLAR_ATTACHED
      ? this.filterList.collarAttachedFilterList
      : this.filterList.statusFilterList;
  }
}
