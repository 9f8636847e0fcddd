/*
 * Shows events for whatever is ticked in the tree and keeps the tree on a tab that suits the type
 * of event. The type comes from the route, the items from the tree selection, and the base class
 * turns both into requests.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, effect, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { AnyEventDto, SummarisedEventType } from '#common/records/events/any-event';
import { RoadService } from '#web/core/bridge/road.service';
import { CsvImportService } from '#web/file-import/csv-import.service';
import type { TableItems } from '#web/items/events/paging/paged-table-state';
import { PagedTableComponent } from '#web/items/events/paging/paged-table/paged-table.component';
import { injectSelectionButton } from '#web/items/events/paging/table-parts';
import { TreePageComponent } from '#web/items/tree/tree-page/tree-page.component';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { EventTable } from '../event-table';

/** The events of the route's type, of the items that are ticked in the tree. */
@Component({
  selector: 'quillmark-events-page',
  imports: [PagedTableComponent, TreePageComponent],
  templateUrl: './events-page.component.html',
  host: { style: 'display: block; height: 100%' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventsPageComponent extends EventTable {
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly importService = inject(CsvImportService);
  private readonly isDesktop = inject(RoadService).isDesktop;
  /**
   * Taken from the snapshot once, so an instance keeps its type for life. The selection button
   * below needs it, hence the order of these fields.
   */
  private readonly routeType: SummarisedEventType = inject(ActivatedRoute).snapshot.data['event'];
  private readonly selectionButton = injectSelectionButton(this.routeType === 'Trap' ? 'trap-events' : 'events');

  protected readonly allowsMultipleFiles = true;
  protected readonly eventType = () => this.routeType;
  /**
   * Reads the tab and the ticks as signals, so the queries follow a new tick.
   */
  protected readonly items = (): TableItems => ({ itemType: this.treeSelection.tab(), ids: this.treeSelection.ids() });

  protected readonly config = computed((): DatatableConfig<AnyEventDto> => ({
    ...this.commonConfig(),
    uniqueId: `${this.routeType}_tarvola`,
    headerIconButtons: [
      {
        icon: 'upload',
        hoverText: 'Import from csv file',
        doHide: !this.isDesktop || this.isTrap(),
        // The columns are read at the click, not when the button is built.
        onClick: () => this.importService.do(this.routeType, this.columns()),
      },
      this.exportButton,
      this.selectionButton,
    ],
  }));

  constructor() {
    super();
    // At once, so that no request leaves with items of the wrong kind.
    this.keepTab(this.isTrap());
    // The tab is read in here too, so a later switch to an unsuitable tab is turned back.
    effect(() => this.keepTab(this.isTrap()));
    // Leaving a trap page puts the tree back on collars.
    inject(DestroyRef).onDestroy(() => this.keepTab(false));
  }

  private keepTab(onTraps: boolean): void {
    // Selects only on a mismatch: on a page for other events, any tab but "trap" is left as it is.
    if ((this.treeSelection.tab() === 'trap') !== onTraps) this.treeSelection.selectTab(onTraps ? 'trap' : 'collar');
  }
}
