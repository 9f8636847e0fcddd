/*
 * Connects the filters, order and page of a table to the shared event service. The paging state
 * turns them into a page query and a count query, effects copy these into the service's
 * parameters, and the rows and the count come back through the service's resources. A subclass
 * supplies the type, the items and the final configuration, which it builds on the common one.
 */
import { computed, Directive, effect, inject } from '@angular/core';
import type { AnyEventDto, SummarisedEventType } from '#common/records/events/any-event';
import { EventColumnService } from '#web/items/events/columns/event-column.service';
import { EventRestService } from '#web/items/events/event-rest.service';
import { EventService, type ItemsQuery } from '#web/items/events/event.service';
import { EventFilterService } from '#web/items/events/filters/event-filter.service';
import { PagedTableState, type TableItems } from '#web/items/events/paging/paged-table-state';
import { exportButton, pagedTableConfig } from '#web/items/events/paging/table-parts';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ExportCsvOptionsComponent } from '#web/shared/dialogs/export-options/export-csv-options.component';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { injectShowOnMapAction } from './show-on-map-action';

/** A table of one type of event. Only one may be on screen, as all of them read the same page and count. */
@Directive()
export abstract class EventTable {
  /**
   * These members are functions because a subclass assigns its fields after this constructor has
   * run. The base may therefore call them only inside computeds, effects and callbacks, never
   * directly while it is being built.
   */
  protected abstract readonly eventType: () => SummarisedEventType;
  protected abstract readonly items: () => TableItems;
  protected abstract readonly allowsMultipleFiles: boolean;
  protected abstract readonly config: () => DatatableConfig<AnyEventDto>;

  private readonly eventService = inject(EventService);
  private readonly transport = inject(EventRestService);
  private readonly columnService = inject(EventColumnService);
  private readonly filterService = inject(EventFilterService);
  private readonly dialogService = inject(DialogService);
  private readonly showOnMap = injectShowOnMapAction();

  protected readonly page = this.eventService.eventPage;
  protected readonly count = this.eventService.eventCount;
  protected readonly isTrap = computed(() => this.eventType() === 'Trap');
  protected readonly columns = computed(() => this.columnService.eventColumns[this.eventType()]);
  protected readonly exportButton = exportButton(this.count.value, () => this.export());

  /**
   * The second function names the time field to order by, which for traps is another one than for
   * the remaining types.
   */
  protected readonly state = new PagedTableState(
    () => this.items(),
    () => (this.isTrap() ? 'scts' : 'acquisitionTime'),
  );

  protected readonly commonConfig = computed(() => ({
    ...pagedTableConfig(this.filterService.getFilters(this.eventType(), this.state.filterState)),
    title: EventTypeHelper.toPageTitle(this.eventType()),
    columns: this.columns(),
    rowActions: this.isTrap() ? [] : [this.showOnMap],
  }));

  constructor() {
    // The rows that the previous table left behind do not fit these columns.
    effect(() => {
      // Read for its dependency, so that a change of type clears the table again.
      this.eventType();
      this.page.clear();
      this.count.clear();
    });
    effect(() => {
      // The query is undefined until the state is ready; passing that on holds the request back.
      const query = this.state.pageQuery();
      this.eventService.eventPageParams.set(query && { type: this.eventType(), ...query });
    });
    // Kept apart from the page effect, so that turning a page or sorting does not count again.
    effect(() => this.eventService.eventCountParams.set({ type: this.eventType(), ...this.state.countQuery() }));
  }

  protected export(): void {
    const fetch = ({ itemType, ids, request }: ItemsQuery) =>
      this.transport.portions(this.eventType(), itemType, ids, request);
    this.dialogService.open(ExportCsvOptionsComponent, {
      data: { hideMultipleFile: !this.allowsMultipleFiles },
      // The configuration is read on confirmation, so the export uses the columns as they are
      // then.
      afterConfirm: (exportOptions) => this.state.exportAll(fetch, { exportOptions, datatableConfig: this.config() }),
    });
  }
}
