import { computed, linkedSignal, signal } from '@angular/core';
import type { Sort } from '@angular/material/sort';
import { finalize, type Observable, tap } from 'rxjs';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { PageRequest } from '#common/records/paging';
import type { DatatablePageEvent } from '#web/table/datatable/datatable.component';
import { DatatableExporter, type DatatableExportRequest } from '#web/table/export/datatable-exporter';
import { runNow } from '../../requests/run-now';
import type { ItemsQuery } from '../event.service';

export type TableItems = Omit<ItemsQuery, 'request'>;

const isSameJson = (first: unknown, second: unknown) => JSON.stringify(first) === JSON.stringify(second);

/** What a table asks of the server that pages, sorts and filters its events. */
export class PagedTableState {
  readonly filterState = signal<EventRequestDto>({}, { equal: isSameJson });
  readonly columnOrder = signal<string[]>([]);
  readonly csvLoading = signal(false);

  /** 0 until the table has read its settings. */
  private readonly pageSize = signal(0);
  private readonly sort = signal<Sort | undefined>(undefined);

  readonly countQuery = computed(
    (): ItemsQuery => ({ ...this.items(), request: { ...this.baseFilter, ...this.filterState() } }),
    { equal: isSameJson },
  );

  /** Other items, filters or order: the page that was shown may no longer exist. */
  readonly pageIndex = linkedSignal({ source: () => [this.countQuery(), this.sort()], computation: () => 0 });

  readonly pageQuery = computed(() =>
    this.pageSize() > 0 ? this.query(this.pageIndex(), this.pageSize()) : undefined,
  );

  constructor(
    private readonly items: () => TableItems,
    private readonly defaultSortField: () => string,
    private readonly baseFilter: EventRequestDto = {},
  ) {}

  onPageChanged({ pageIndex, pageSize }: DatatablePageEvent): void {
    this.pageIndex.set(pageIndex);
    this.pageSize.set(pageSize);
  }

  onSort(sort: Sort): void {
    this.sort.set({ ...sort });
  }

  /** Fetches every matching row, in the order shown, and writes the visible columns. */
  exportAll(
    fetch: (query: ItemsQuery) => Observable<AnyEventDto[]>,
    options: Omit<DatatableExportRequest<AnyEventDto>, 'data' | 'columnOrder'>,
  ): void {
    this.csvLoading.set(true);
    runNow(
      fetch(this.query(0, 0)).pipe(
        tap((data) => DatatableExporter.csv({ ...options, data: data ?? [], columnOrder: this.columnOrder() })),
        finalize(() => this.csvLoading.set(false)),
      ),
    );
  }

  private query(page: number, count: number): ItemsQuery {
    const { request, ...items } = this.countQuery();
    const { active, direction } = this.sort() ?? {};
    const order: PageRequest =
      active && direction
        ? { orderBy: active.replace(/\.(lmt|desktop)$/, ''), orderDirection: direction }
        : { orderBy: this.defaultSortField(), orderDirection: 'desc' };
    return { ...items, request: { ...request, ...order, page, count } };
  }
}
