/*
 * Joins a drop-down and a date picker in one filter on the last reception. The date itself stays
 * in the form, from where it is read as text, and the select is tied to the expansion of the
 * filter.
 */
import { ChangeDetectionStrategy, Component, computed, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatInputModule } from '@angular/material/input';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import { filterDateFormats } from '../../../filter-controls/filter-date-formats';
import { FilterBaseComponent } from '../../base/filter-base.component';
import { openWhenExpanded } from '../../base/open-when-expanded';
import { PageFilterFrameComponent } from '../../base/page-filter-frame/page-filter-frame.component';

/**
 * The date formats are provided on the component, so they reach its own date picker without
 * changing those elsewhere.
 */
@Component({
  selector: 'quillmark-last-reception-filter',
  imports: [DatepickerComponent, MatInputModule, MatSelectModule, PageFilterFrameComponent, ReactiveFormsModule],
  templateUrl: './last-reception-filter.component.html',
  providers: [filterDateFormats],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LastReceptionFilterComponent extends FilterBaseComponent {
  private readonly select = viewChild.required(MatSelect);

  /**
   * Uses the same inherited field accessor as the lower bound of the UTC filter.
   */
  protected readonly date = computed(() => this.read<string>(this.utcFrom()));

  constructor() {
    super();
    // The select is handed over as a signal, since it cannot be read before the view exists.
    openWhenExpanded(this.isExpanded, this.select);
  }
}
