/*
 * Wraps the shared filter form in a dialog: the opener passes in which filters to offer and
 * listens to an output for the choices made.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import type { FilterItem } from '#web/table/filter-controls/filter-item';
import { FiltersComponent } from '#web/table/page-filters/filters/filters.component';
import type { EventFilterRequest } from '#web/table/page-filters/request/page-filter-state';

export interface EventFiltersData {
  filtersToDisplay: readonly string[];
  pageName: string;
  /**
   * Both lists may be left out, as the details map does, which gives only the filters and the page
   * name.
   */
  itemList?: readonly FilterItem[];
  groupsList?: readonly string[];
}

/** A page's filter form for windows too narrow for a toolbar panel. */
@Component({
  selector: 'quillmark-event-filters',
  imports: [CardComponent, FiltersComponent],
  templateUrl: './event-filters-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventFiltersDialogComponent extends DialogContent<EventFiltersData> {
  /**
   * The class applies no filter itself, so a choice has no effect unless the opener subscribes.
   */
  readonly filtersChanged = output<EventFilterRequest>();
}
