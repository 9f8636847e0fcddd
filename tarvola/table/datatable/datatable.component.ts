/*
 * Joins the parts of a table and keeps them in step through signals. The given rows flow through
 * computed signals to the row count and the page count, while handlers of user events write the
 * column settings, the search text and the page index and emit outputs. Effects set up in the
 * constructor watch those signals and go back to the first page, drop ticks or scroll up. The
 * column, context and filter services belong to one table, but the selection service comes from
 * outside. Stored settings are loaded in ngOnInit, and the first page event waits for them.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  model,
  type OnInit,
  output,
  signal,
  TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { PageEvent } from '@angular/material/paginator';
import type { Sort } from '@angular/material/sort';
import { MobileService } from '#web/core/services/mobile.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ExportCsvOptionsComponent } from '#web/shared/dialogs/export-options/export-csv-options.component';
import { observeSize } from '#web/shared/layout/observe-size';
import { DatatableBodyComponent } from '../body/datatable-body.component';
import { type ColumnMove, DatatableColumnService } from '../columns/datatable-column.service';
import { columnsNamed } from '../config/column-values';
import type { DatatableConfig } from '../config/datatable-config';
import { DatatableExporter } from '../export/datatable-exporter';
import { DatatableFilterService } from '../filters/datatable-filter.service';
import { areFilterValuesEqual, onlySetValues } from '../filters/filter-values';
import { DatatableFiltersComponent } from '../filters/panel/datatable-filters.component';
import { DatatableHeaderComponent } from '../header/datatable-header.component';
import { DatatablePaginatorComponent } from '../paginator/datatable-paginator.component';
import { searchRows } from '../rows/search-rows';
import { getMultiSelectedId } from '../selection/row-ids';
import { TableSelectionService } from '../selection/table-selection.service';
import { DatatableContextService } from './datatable-context.service';
import { onChange } from './on-change';

export type DatatablePageEvent = Pick<PageEvent, 'pageIndex' | 'pageSize'> & Partial<PageEvent>;

/**
 * The one table of the application. Rows pass the filters, the search, the sort and the paging, in that order. A
 * server-side table is given one page with `dataCount`, and fetches again on `pageChanged`, `tableSort` and `searchEvent`.
 */
@Component({
  selector: 'table-datatable',
  imports: [
    CardComponent,
    DatatableBodyComponent,
    DatatableFiltersComponent,
    DatatableHeaderComponent,
    DatatablePaginatorComponent,
    NgTemplateOutlet,
  ],
  providers: [DatatableColumnService, DatatableContextService, DatatableFilterService],
  templateUrl: './datatable.component.html',
  styleUrl: './datatable.component.scss',
  host: { '[class.filters-right]': 'datatableConfig().filter?.position === "right"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableComponent<Row> implements OnInit {
  readonly datatableConfig = input.required<DatatableConfig<Row>>();
  readonly data = input.required<readonly Row[] | null | undefined>();
  readonly dataCount = input<number | null>();
  /** The columns to show while the user has chosen none. */
  readonly displayColumns = input<readonly string[]>();
  readonly isLoading = input(false);
  readonly loadingProgress = input<number | null>();
  readonly isLoadingCSV = input(false);
  readonly titleExtension = input('');
  readonly dynamicTableTitle = input<string | null>();
  /**
   * A value bound from outside does not set the starting page, because ngOnInit puts 0 in its
   * place.
   */
  readonly pageIndex = model(0);
  /** The page size to start with, in place of the stored one. */
  readonly pageSize = input<number>();
  /** Each new value starts an export of the selected rows. */
  readonly exportSelectedTrigger = input<unknown>();

  readonly columnReorder = output<string[]>();
  readonly pageChanged = output<DatatablePageEvent>();
  readonly rowClicked = output<Row>();
  readonly tableSort = output<Sort>();
  readonly searchEvent = output<string>();

  readonly columnService = inject<DatatableColumnService<Row>>(DatatableColumnService);
  readonly filterService = inject<DatatableFilterService<Row>>(DatatableFilterService);
  private readonly contextService = inject(DatatableContextService);
  private readonly selectionService = inject(TableSelectionService);
  private readonly dialogService = inject(DialogService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly isNarrow = inject(MobileService).isOn;

  protected readonly headerButtons = contentChild('headerButtons', { read: TemplateRef });
  private readonly card = viewChild.required('datatableCard', { read: ElementRef });
  private readonly body = viewChild(DatatableBodyComponent);

  protected readonly isInitialLoading = signal(true);
  /** Columns are edited from those on screen, which are the user's own only once the settings are loaded. */
  protected readonly currentConfig = computed(() =>
    this.isInitialLoading() ? { ...this.datatableConfig(), disableEditColumns: true } : this.datatableConfig(),
  );
  protected readonly datatableWidth = signal(0);
  /**
   * Filled only with an internal search. Otherwise it stays empty, and the filtered rows pass
   * through unchanged.
   */
  private readonly searchSignal = signal('');
  /**
   * True while the rows for a new page, search or filter are still to come from outside; the
   * scroll it asks for clears it.
   */
  private scrollsOnNewData = false;

  readonly filteredData = computed(() => this.filterService.applyFilters(this.data() ?? []));
  readonly searchedData = computed(() => {
    if (!this.searchSignal()) return this.filteredData();
    const { columns, search } = this.datatableConfig();
    // Only the columns on display are searched, so hiding or showing one can change the hits.
    const shown = columnsNamed(this.columnService.displayColumns(), columns);
    return searchRows(this.filteredData(), this.searchSignal(), shown, search?.separators);
  });

  /**
   * A given count wins, even 0. Only null or undefined falls back to the rows left after the
   * search.
   */
  protected readonly computedDataCount = computed(() => this.dataCount() ?? this.searchedData().length);
  /**
   * The number of pages, not the last index: 101 rows at 100 a page give 2, while the last index
   * is 1. No rows give 0.
   */
  protected readonly maxPageIndex = computed(() => Math.ceil(this.computedDataCount() / this.columnService.pageSize()));
  /**
   * While loading, an empty array counts as data, but null or undefined does not, whatever the
   * count says.
   */
  protected readonly hasData = computed(() => (this.isLoading() || this.computedDataCount() > 0) && !!this.data());

  /**
   * The follow methods create effects and a subscription that end with the component. That needs
   * an injection context, so they have to be called from here.
   */
  constructor() {
    this.followConfiguration();
    this.followContext();
    effect(() => {
      // Any value but null and undefined starts an export, even one that is there from the
      // beginning. Without untracked the effect would also depend on the rows, ticks and settings
      // that exportCsv reads, and a new tick could open the dialog again.
      if (this.exportSelectedTrigger() != null) untracked(() => this.exportCsv(true));
    });
    // The card's element can be read only after the first render.
    afterNextRender(() => {
      if (this.datatableConfig().disablePagination) return;
      observeSize(this.card().nativeElement, this.destroyRef, ({ width }) => this.datatableWidth.set(width));
    });
  }

  /**
   * The required inputs cannot be read in the constructor yet, so the work that needs them at once
   * is done here.
   */
  ngOnInit(): void {
    this.pageIndex.set(0);
    this.deselectTable();
    this.filterService.init(this.datatableConfig());
    this.columnService
      .loadColumns(this.datatableConfig(), this.displayColumns())
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        // A size given as input replaces the loaded one, so it is set after loading and before the
        // event that reports it. If the settings arrive again, this callback runs again and emits
        // both outputs once more.
        const pageSize = this.pageSize();
        if (pageSize) this.columnService.setPageSize(pageSize);
        this.columnReorder.emit(this.columnService.displayColumns());
        this.pageChanged.emit({ pageIndex: this.pageIndex(), pageSize: this.columnService.pageSize() });
        this.isInitialLoading.set(false);
      });
  }

  /** Exports all pages in the order the rows were given, whatever the table's sort. */
  exportCsv(onlySelected = false): void {
    // The ticks are read when the dialog opens, the rows when it is confirmed. With 3 and 7
    // ticked, rows reloaded in between are exported as they are then, but still only 3 and 7. A
    // tick whose row the filters or the search leave out is not exported.
    const idOf = (row: Row) => getMultiSelectedId(row, this.datatableConfig().select);
    // A saved filter that arrives while the table loads clears the ticks.
    const tickedIds = new Set(
      this.searchedData()
        .map(idOf)
        .filter((id) => this.selectionService.isSelected(id)),
    );
    const hintText = this.datatableConfig().csvExportHintText;
    // The dialog gets the loading signal itself, not its present value, so it can follow the
    // loading while it is open.
    this.dialogService.open(ExportCsvOptionsComponent, {
      data: { csvSeparator: ',', hideMultipleFile: true, hintText, isLoading: this.isLoading },
      afterConfirm: (exportOptions) =>
        DatatableExporter.csv({
          data: onlySelected ? (this.data() ?? []).filter((row) => tickedIds.has(idOf(row))) : this.searchedData(),
          exportOptions,
          datatableConfig: this.datatableConfig(),
          columnOrder: this.columnService.displayColumns(),
        }),
    });
  }

  /** Clears only what this table lets the user choose, because other tables share the selection. */
  deselectTable(): void {
    const { key, multi, single, highlightKey, doHighlight, doMultiHighlight } = this.datatableConfig().select ?? {};
    const highlights = doHighlight || doMultiHighlight;
    // With only `key` set, the ticks go; with `key` and `highlightKey`, the highlight goes too;
    // with `key` and `doHighlight`, the highlight alone. Without a select configuration nothing is
    // touched.
    if ((key || multi || single) && !highlights) this.selectionService.deselectAll();
    if (highlightKey || highlights) this.selectionService.clearHighlight();
  }

  scrollToTop(): void {
    // Cleared first, so that a scroll done now is not repeated when the next rows arrive. Without
    // a body on screen nothing scrolls.
    this.scrollsOnNewData = false;
    this.body()?.scrollToTop();
  }

  editColumns(): void {
    this.columnService.openEditColumnsModal((keys) => {
      this.columnService.setColumnSelection(keys);
      this.columnReorder.emit(this.columnService.displayColumns());
    });
  }

  protected onColumnReorder(move: ColumnMove): void {
    this.columnService.reorderColumns(move);
    this.columnReorder.emit(this.columnService.displayColumns());
  }

  protected onSearchFieldChanged(text: string): void {
    if (this.datatableConfig().search?.internal) {
      this.searchSignal.set(text);
      this.deselectTable();
    }
    this.searchEvent.emit(text);
  }

  protected onPageChanged(event: PageEvent): void {
    // Size and index are read before the writes below; afterwards the comparisons would set the
    // new values against themselves.
    const previousSize = this.columnService.pageSize();
    const previousIndex = this.pageIndex();
    this.columnService.setPageSize(event.pageSize);
    if (event.pageSize !== previousSize) this.columnService.storeTableSettings({ pageSize: event.pageSize });
    this.pageIndex.set(event.pageIndex);
    this.pageChanged.emit(event);
    // A larger size on the same page keeps the ticks: from 25 to 50 at index 0 the ticked rows are
    // still shown. From 50 to 25 some may not be.
    if (event.pageIndex !== previousIndex || event.pageSize < previousSize) this.deselectTable();
  }

  protected onPageIndexChanged(pageIndex: number): void {
    this.goToPage(pageIndex);
    this.deselectTable();
  }

  /**
   * Leaves the ticks alone. A page number chosen by the user clears them in the caller, while a
   * table that merely shrinks does not lose them all here.
   */
  private goToPage(pageIndex: number): void {
    this.pageIndex.set(pageIndex);
    this.pageChanged.emit({ pageIndex, pageSize: this.columnService.pageSize(), length: this.computedDataCount() });
  }

  private followConfiguration(): void {
    // A boolean, so the effect that reads it reruns when a selection begins or ends, not at each
    // further tick.
    const hasSelection = computed(
      () => this.selectionService.selectionLength() > 0 || this.selectionService.hasSingle(),
    );
    effect(() => {
      this.columnService.datatableConfig.set(this.datatableConfig());
      this.columnService.inputDisplayColumns.set(this.displayColumns());
    });
    effect(() => {
      const config = this.datatableConfig();
      // The selection is read only if the filter panel makes way for it, so other tables do not
      // depend on it here. The panel is closed but not opened again when the selection ends.
      const makesRoom = config.filter?.toggleOnSelection && hasSelection();
      untracked(() => {
        this.filterService.set(config);
        if (makesRoom) this.filterService.doShow.set(false);
      });
    });
  }

  private followContext(): void {
    // A saved filter sets the same values in another order.
    const filterValues = computed(() => onlySetValues(this.filterService.effectiveActiveFilters()), {
      equal: areFilterValuesEqual,
    });
    // The ticks go even where the page is kept, since a changed filter may show other rows.
    onChange(filterValues, () => {
      if (!this.datatableConfig().filter?.keepsPage) this.pageIndex.set(0);
      this.deselectTable();
    });
    onChange(this.searchSignal, () => this.pageIndex.set(0));
    // Fewer rows may leave the page behind that was shown.
    onChange(this.maxPageIndex, () => {
      // When three pages become two, index 2 moves to 1. With no rows the subtraction gives -1,
      // which is raised to 0.
      const lastPageIndex = Math.max(0, this.maxPageIndex() - 1);
      if (this.pageIndex() > lastPageIndex) this.goToPage(lastPageIndex);
    });
    onChange(this.data, () => this.scrollsOnNewData && this.scrollToTop());
    // The array is new at each computation, so a change in one of its parts counts as a change of
    // the whole.
    onChange(
      () => [this.searchSignal(), this.pageIndex(), filterValues()],
      () => this.contextService.notifyContextChanged(),
    );

    this.contextService.contextChanged$.pipe(takeUntilDestroyed()).subscribe(() => {
      const { search, pagination } = this.datatableConfig();
      // Where the table itself searches, pages or filters, it can show the new rows at once.
      // Otherwise the old ones are still on screen, and the scroll waits for the next data.
      if (search?.internal || pagination?.internal || this.filterService.hasFilters()) {
        this.scrollToTop();
      } else {
        this.scrollsOnNewData = true;
      }
    });
  }
}
