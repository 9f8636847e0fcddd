/*
 * Declares the inputs of a table that shows one page of events; the state, configuration, rows and
 * total are all owned by the parent.
 */
import { ChangeDetectionStrategy, Component, input, type Signal } from '@angular/core';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { PagedTableState } from '../paged-table-state';

/** A table that holds one page of events, and tells its state which one to ask for. */
@Component({
  selector: 'quillmark-paged-table',
  imports: [DatatableComponent],
  templateUrl: './paged-table.component.html',
  host: { style: 'display: block; height: 100%; min-height: 0' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PagedTableComponent {
  readonly state = input.required<PagedTableState>();
  readonly config = input.required<DatatableConfig<AnyEventDto>>();
  /**
   * The object carries signals, so rows and loading flag can change without the parent passing a
   * new object.
   */
  readonly page = input.required<{ value: Signal<AnyEventDto[]>; isLoading: Signal<boolean> }>();
  /**
   * The total over all pages, not the length of the current one.
   */
  readonly count = input.required<number>();
}
