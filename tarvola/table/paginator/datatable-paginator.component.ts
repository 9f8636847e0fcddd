/*
 * Adds a choice of page size and a field for typing a page number to the Material paginator. It
 * holds no paging state: index, size and count come in as inputs, and changes only go out as
 * events, so nothing moves until the parent feeds new inputs back. Indexes in inputs and events
 * start at 0, while the typed page number starts at 1.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { MatPaginatorIntl, MatPaginatorModule, type PageEvent } from '@angular/material/paginator';
import { MatSelectModule } from '@angular/material/select';
import { clamp } from '#common/clamp';
import { DatatablePaginatorLabels, unknownDataCount } from './datatable-paginator-labels';

const defaultPageSizes = [15, 25, 50, 100, 500, 1000];

@Component({
  selector: 'table-datatable-paginator',
  imports: [MatInputModule, MatPaginatorModule, MatSelectModule],
  providers: [{ provide: MatPaginatorIntl, useClass: DatatablePaginatorLabels }],
  templateUrl: './datatable-paginator.component.html',
  styleUrl: './datatable-paginator.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatablePaginatorComponent {
  /** 0 until it is measured. */
  readonly tableWidth = input(0);
  readonly pageIndex = input(0);
  readonly pageSize = input.required<number>();
  readonly dataCount = input.required<number>();
  /** The number of pages. */
  readonly maxPageIndex = input.required<number>();
  readonly showDataCountAsPageSizeOption = input<boolean>();
  readonly pageSizeOptions = input<readonly number[]>();
  readonly hidePageSize = input<boolean>();

  readonly pageChange = output<PageEvent>();
  /** The index of the page whose number was typed. */
  readonly pageIndexChange = output<number>();

  protected readonly isCountUnknown = computed(() => this.dataCount() === unknownDataCount);
  /** An empty table still shows one page. */
  protected readonly pageCount = computed(() => Math.max(1, this.maxPageIndex()));
  protected readonly showsOnlySize = computed(() => this.isNarrowerThan(600) && !this.hidePageSize());
  protected readonly hidesSizeLabel = computed(() => this.isNarrowerThan(750));

  protected readonly itemsPerPage = computed(() => {
    const sizes = this.pageSizeOptions() ?? defaultPageSizes;
    // The whole count is offered only beyond the largest size: with the default sizes, 1200 rows
    // add 1200, but 800 rows add nothing.
    const offersCount =
      this.showDataCountAsPageSizeOption() && !this.isCountUnknown() && this.dataCount() > Math.max(...sizes);
    // The current size is always among the choices, and the set drops it if it is listed already.
    // The comparison function is needed because a plain sort would put 100 before 15.
    return [...new Set([...sizes, this.pageSize(), ...(offersCount ? [this.dataCount()] : [])])].sort(
      (one, other) => one - other,
    );
  });

  /** Goes to the page that holds the first row of the old one. */
  protected onPageSelectionChange(pageSize: number): void {
    const previousPageIndex = this.pageIndex();
    // Page index 4 at 25 rows starts with row offset 100; at 15 rows that gives index 6, which
    // covers offsets 90 to 104.
    const pageIndex = Math.floor((previousPageIndex * this.pageSize()) / pageSize);
    this.pageChange.emit({ pageIndex, previousPageIndex, pageSize, length: this.dataCount() });
  }

  protected limitPageNumber(field: HTMLInputElement): void {
    // An empty field is left alone while typing; it would otherwise turn into 1 as soon as it was
    // cleared.
    if (field.value !== '') field.value = String(this.pageNumberIn(field));
  }

  /**
   * An empty field counts as page 1 here. The corrected number is shown before its index is
   * emitted.
   */
  protected commitPageNumber(field: HTMLInputElement): void {
    const pageNumber = this.pageNumberIn(field);
    field.value = String(pageNumber);
    field.blur();
    this.pageIndexChange.emit(pageNumber - 1);
  }

  private pageNumberIn(field: HTMLInputElement): number {
    // With 12 pages, 0 becomes 1, 2.7 becomes 2 and 99 becomes 12.
    return clamp(Math.floor(Number(field.value)), 1, this.pageCount());
  }

  private isNarrowerThan(width: number): boolean {
    // An unmeasured width does not count as narrow, so nothing is hidden before the first
    // measurement.
    return this.tableWidth() > 0 && this.tableWidth() < width;
  }
}
