/*
 * Holds the filters, sort order and page of a table as signals and derives its queries from them.
 * Items and filters make the count query, and page, size and order are added to that for the page
 * query. Changing the order therefore does not change the count query. The export goes through the
 * same query method, so it follows the filters and order on screen.
 */
import { computed, inject, linkedSignal, signal } from '@angular/core';
import type { Sort } from '@angular/material/sort';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { PageRequest } from '#common/records/paging';
import { EndingService, runningExport } from '#web/core/services/ending.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { DatatableExporter, type DatatableExportRequest } from '#web/table/export/datatable-exporter';
import { PositionService } from '../../positions/position.service';
import type { ItemsQuery } from '../event.service';

export type TableItems = Pick<ItemsQuery, 'itemType' | 'ids'>;

/**
 * Fields that are undefined do not count, so { lastX: undefined } equals {}, but the order of keys
 * does.
 */
const isSameJson = (first: unknown, second: unknown) => JSON.stringify(first) === JSON.stringify(second);

/** What a table asks of the server that pages, sorts and filters its events. */
export class PagedTableState {
  readonly filterState = signal<EventRequestDto>({}, { equal: isSameJson });
  readonly columnOrder = signal<string[]>([]);
  readonly csvLoading = signal(false);
  /** 0 until the table has read its settings. */
  readonly pageSize = signal(0);
  private readonly snackbar = inject(SnackbarService);
  private readonly ending = inject(EndingService);
  private readonly eventVersion = inject(PositionService).eventVersion;

  private readonly sort = signal<Sort | undefined>(undefined);

  /**
   * Filters win over the base filter. Comparing by content matters because each run builds a new
   * object, which would otherwise send the table back to its first page.
   */
  private readonly filteredItems = computed(
    (): ItemsQuery => ({ ...this.items(), request: { ...this.baseFilter, ...this.filterState() } }),
    { equal: isSameJson },
  );

  /**
   * The version is added here and not in filteredItems, so new events refresh the table without
   * resetting the page index.
   */
  readonly countQuery = computed((): ItemsQuery => ({ ...this.filteredItems(), version: this.eventVersion() }));

  /** Other items, filters or order: the page that was shown may no longer exist. */
  readonly pageIndex = linkedSignal({ source: () => [this.filteredItems(), this.sort()], computation: () => 0 });

  /**
   * Stays undefined until the page size is known, so no page is asked for with a size of 0.
   */
  readonly pageQuery = computed(() =>
    this.pageSize() > 0 ? this.query(this.pageIndex(), this.pageSize()) : undefined,
  );

  /**
   * The class injects services in its fields, so it must be created in an injection context. The
   * computed signals above call these functions only when first read, after they have been
   * assigned.
   */
  constructor(
    private readonly items: () => TableItems,
    private readonly defaultSortField: () => string,
    private readonly baseFilter: EventRequestDto = {},
  ) {}

  onSort(sort: Sort): void {
    // The copy is a new reference, so the signal changes even if the caller passes the same object
    // again.
    this.sort.set({ ...sort });
  }

  /** Writes every matching row, in the order shown, with the visible columns; or the tracks of the devices. */
  async exportAll(
    read: (query: ItemsQuery) => AsyncGenerator<AnyEventDto[]>,
    options: Omit<DatatableExportRequest<AnyEventDto>, 'data' | 'columnOrder'>,
  ): Promise<void> {
    // Taken once, so later changes to filters or order do not affect a running export.
    const query = this.query(0, 0);
    if (options.exportOptions.exportType === 'kml') {
      // Tracks need the rows of a device together. The request is a fresh object, so this leaves
      // the table's own order alone.
      Object.assign(query.request, { orderBy: 'idDevice', orderDirection: 'asc' });
    }
    // Marks failures that come from reading, which get no second message below. Failures of the
    // exporter itself are reported there.
    let isToldAlready = false;
    async function* data() {
      try {
        yield* read(query);
      } catch (failure) {
        isToldAlready = true;
        throw failure;
      }
    }
    const allowEnding = this.ending.add(runningExport);
    this.csvLoading.set(true);
    try {
      await DatatableExporter.csv({ ...options, data: data(), columnOrder: this.columnOrder() });
    } catch (failure) {
      if (!isToldAlready) this.snackbar.error(`Failed to export. ${failure}`);
    } finally {
      allowEnding();
      this.csvLoading.set(false);
    }
  }

  private query(page: number, count: number): ItemsQuery {
    const { request, ...items } = this.countQuery();
    // A sort that has been switched off has an empty direction and falls back to the default
    // field, descending. The suffix only tells columns apart, so 'acquisitionTime.lmt' is sent as
    // 'acquisitionTime'.
    const { active, direction } = this.sort() ?? {};
    const order: PageRequest =
      active && direction
        ? { orderBy: active.replace(/\.(lmt|desktop)$/, ''), orderDirection: direction }
        : { orderBy: this.defaultSortField(), orderDirection: 'desc' };
    return { ...items, request: { ...request, ...order, page, count } };
  }
}
