/*
 * Provides drop-downs with several choices, whose options depend on the filter's title and, for
 * the event filter, on the page. The option tables are built once when the module loads, and
 * `options` only looks them up.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';
import { type FilterOption, FilterOptionLists } from '../../filter-option-lists';
import { FilterTitle } from '../../filter-title';
import { SelectFilter } from '../select-filter';

const { mortalityStatusFilterList, mortalityTypeFilterList, separationTypeFilterList, vaginalImplantFilterList } =
  FilterOptionLists;

/**
 * The status list has another shape than the rest, so its `item` and `label` are renamed to the
 * `value` and `name` of an option.
 */
const optionsByTitle: Partial<Record<string, FilterOption[]>> = {
  [FilterTitle.MORTALITY_STATUS]: mortalityStatusFilterList.map(({ item, label }) => ({ name: label, value: item })),
  [FilterTitle.MORTALITY_TYPE]: mortalityTypeFilterList,
};

/**
 * The keys must match the page names exactly; a page known under two names needs an entry for
 * each.
 */
const eventOptionsByPage: Partial<Record<string, FilterOption[]>> = {
  Separation: separationTypeFilterList,
  Separations: separationTypeFilterList,
  VaginalImplant: vaginalImplantFilterList,
  'Vaginal Implants': vaginalImplantFilterList,
};

@Component({
  selector: 'quillmark-multi-select-filter',
  imports: [MatInputModule, MatSelectModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: '../select-filter.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiSelectFilterComponent extends SelectFilter {
  protected override readonly isMultiple = true;

  protected options(): FilterOption[] {
    // An event title on a page without an entry, or an unlisted title, gives an empty drop-down
    // instead of an error.
    return (
      (this.title() === FilterTitle.EVENT ? eventOptionsByPage[this.pageName() ?? ''] : optionsByTitle[this.title()]) ??
      []
    );
  }
}
