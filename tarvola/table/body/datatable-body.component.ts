/*
 * Takes the rows through a chain of computed signals: `sortedData` orders them, `dataPage` cuts
 * out the page, and `renderedRows` keeps the slice that the virtual rows ask for. Selection feeds
 * back into the order, because the selector can name ids that belong on top. Effects publish the
 * page to a service and drop the held column widths when columns or rows change. Clicks and keys
 * pass through the selector before the parent hears of them.
 */
import { type CdkDragDrop, DragDropModule } from '@angular/cdk/drag-drop';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { MatSortModule, type Sort } from '@angular/material/sort';
import { MatTooltipModule } from '@angular/material/tooltip';
import { MobileService } from '#web/core/services/mobile.service';
import { CellDispatchDirective } from '../cells/cell-dispatch.directive';
import { PlainCellComponent } from '../cells/plain/plain-cell.component';
import type { ColumnMove } from '../columns/datatable-column.service';
import type { DatatableConfig } from '../config/datatable-config';
import { DatatableRowActionsComponent } from '../row-actions/datatable-row-actions.component';
import { RowContextMenuComponent } from '../row-actions/row-context-menu.component';
import { DatatableDataPageService } from '../rows/datatable-data-page.service';
import { sortRows } from '../rows/sort-rows';
import { DatatableHeaderCheckboxComponent } from '../selection/header-checkbox/datatable-header-checkbox.component';
import type { Modifiers } from '../selection/multi-highlight-controller';
import { getMultiSelectedId, getMultiSelectedIds } from '../selection/row-ids';
import { RowSelector } from '../selection/row-selector';
import { collapseOnScroll } from './collapse-on-scroll';
import { type DrawnColumn, drawnColumns, isCheckboxColumn } from './drawn-columns';
import { CellHoverBoxComponent } from './hover-box/cell-hover-box.component';
import { SteadyWidths } from './steady-widths';
import { VirtualRowsDirective } from './virtual-rows.directive';

/** Sorts the rows, cuts out the page and draws the part of it that is in view. */
@Component({
  selector: 'table-datatable-body',
  imports: [
    CellDispatchDirective,
    CellHoverBoxComponent,
    DatatableHeaderCheckboxComponent,
    DatatableRowActionsComponent,
    DragDropModule,
    MatIconModule,
    MatProgressBarModule,
    MatSortModule,
    MatTooltipModule,
    PlainCellComponent,
    RowContextMenuComponent,
    VirtualRowsDirective,
  ],
  templateUrl: './datatable-body.component.html',
  styleUrl: './datatable-body.component.scss',
  host: { '[class.compact]': 'isCompactModeActivated()', '[style.--row-height.px]': 'itemHeight()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableBodyComponent<Row> implements OnInit {
  readonly datatableConfig = input.required<DatatableConfig<Row>>();
  readonly displayColumns = input<readonly string[]>([]);
  readonly data = input<readonly Row[]>([]);
  readonly isLoading = input(false);
  readonly loadingProgress = input<number | null>();
  readonly pageIndex = input(0);
  /**
   * With internal pagination the default of 0 gives an empty page, so the parent has to set it.
   */
  readonly pageSize = input(0);
  readonly isCompactModeActivated = input(false);

  /** The indices are those of `displayColumns`. */
  readonly reorderColumns = output<ColumnMove>();
  readonly sortTable = output<Sort>();
  readonly rowClicked = output<Row>();

  protected readonly isNarrow = inject(MobileService).isOn;
  private readonly dataPageService = inject(DatatableDataPageService);
  private readonly virtualRows = viewChild.required(VirtualRowsDirective);
  private readonly steadyWidths = new SteadyWidths();
  /**
   * Created in a field because it injects a service. The id is passed as a function, since a
   * required input has no value yet at this point.
   */
  private readonly collapseOnScroll = collapseOnScroll(() => this.datatableConfig().uniqueId);

  protected readonly itemHeight = computed(() => (this.isCompactModeActivated() ? 23 : 52));
  protected readonly allColumns = computed(() => this.datatableConfig().columns ?? []);
  protected readonly columns = computed(() =>
    drawnColumns(this.allColumns(), this.displayColumns(), this.isCompactModeActivated(), this.isNarrow()),
  );
  protected readonly rowActions = computed(() => this.datatableConfig().rowActions ?? []);
  protected readonly select = computed(() => this.datatableConfig().select ?? {});
  /**
   * `sortedData` is declared further down and itself reads the selector, so it is handed over as a
   * function that is called later.
   */
  protected readonly selector: RowSelector<Row> = new RowSelector(this.select, () => this.sortedData(), this.isLoading);
  protected readonly showsSelectedRows = computed(() => isCheckboxColumn(this.allColumns().at(0)));
  /**
   * Taken from all the data, not just from the page.
   */
  protected readonly multiSelectedIds = computed(() => getMultiSelectedIds(this.data(), this.select()));
  protected readonly getMultiSelectedId = getMultiSelectedId;

  private readonly sortSignal = signal<Sort | undefined>(undefined);
  private readonly sort = computed(
    () => {
      const { internal, initial } = this.datatableConfig().sort ?? {};
      // Without an internal sort this stays undefined whichever header is clicked; the parent
      // learns of the click through `sortTable`.
      if (!internal) return undefined;
      // A header click outranks the initial sort, even one that clears the direction, because the
      // signal then still holds an object.
      return this.sortSignal() ?? (initial && { active: initial.column, direction: initial.direction });
    },
    { equal: (one, other) => one?.active === other?.active && one?.direction === other?.direction },
  );

  protected readonly sortedData = computed(() => {
    const rows = sortRows(this.data(), this.sort(), this.allColumns());
    const idsOnTop = new Set<unknown>(this.selector.idsOnTop());
    if (idsOnTop.size === 0) return rows;
    const isOnTop = (row: Row) => idsOnTop.has(getMultiSelectedId(row, this.select()));
    // Filtering twice keeps the sort order within both groups: A, B, C, D with B and D on top
    // becomes B, D, A, C. As this precedes paging, the rows on top open the first page.
    return [...rows.filter(isOnTop), ...rows.filter((row) => !isOnTop(row))];
  });

  protected readonly dataPage = computed(() => {
    if (!this.datatableConfig().pagination?.internal) return this.sortedData();
    // Page 2 at 25 rows starts at 50 and ends before 75. A page beyond the data is empty.
    const start = this.pageIndex() * this.pageSize();
    return this.sortedData().slice(start, start + this.pageSize());
  });

  protected readonly renderedRows = computed(() =>
    this.dataPage().slice(this.virtualRows().start(), this.virtualRows().end()),
  );

  /**
   * `trackBy` gets the position in the page, not in the drawn slice: with `start` at 40, the
   * rendered row 3 is passed as 43. Without a key, the row object identifies itself, so replaced
   * objects count as new rows.
   */
  protected readonly trackByFn = (renderedIndex: number, row: Row): unknown =>
    this.datatableConfig().trackBy?.(this.virtualRows().start() + renderedIndex, row) ?? row;

  constructor() {
    effect(() => this.dataPageService.dataPage.set(this.dataPage()));
    effect(() => {
      // These two reads only register what the effect depends on. Widths held for former columns
      // or rows must not outlive them.
      this.columns();
      this.dataPage();
      this.steadyWidths.release();
    });
  }

  ngOnInit(): void {
    // The selector works from `datatableConfig`, which cannot be read in the constructor.
    this.selector.initSelection();
  }

  scrollToTop(): void {
    this.virtualRows().scrollToTop();
  }

  protected onScroll(firstRowInView: number, viewport: HTMLElement): void {
    // Measures the rows that are still drawn, before the next render replaces them.
    this.steadyWidths.hold(viewport);
    this.collapseOnScroll(firstRowInView);
  }

  protected emitSortTable(sort: Sort): void {
    this.sortSignal.set(sort);
    this.sortTable.emit(sort);
  }

  /** Compact mode leaves columns out, so the headers' indices are not those of the displayed columns. */
  protected onColumnDropped({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    // With a, b and c displayed and b left out in compact mode, dragging c before a reports 1 to 0
    // and is emitted as 2 to 0. The checkbox header is not counted among the draggable ones.
    const draggable = this.columns().filter(({ isCheckbox }) => !isCheckbox);
    const [from, to] = [previousIndex, currentIndex].map((index) =>
      this.displayColumns().indexOf(draggable[index].definition.fieldName),
    );
    // A column that `displayColumns` does not name gives -1, and then no move is emitted.
    if (from >= 0 && to >= 0) this.reorderColumns.emit({ previousIndex: from, currentIndex: to });
  }

  protected handleCellClick({ definition, emitsOnClick }: DrawnColumn<Row>, row: Row, event: MouseEvent): void {
    // A highlighting click clears the text it may have marked. Any other click that leaves text
    // marked is taken as the end of a selection made for copying and does nothing.
    if (this.isHighlightGesture(event)) {
      window.getSelection()?.removeAllRanges();
    } else if (hasTextSelection()) {
      return;
    }
    // On a plain cell the column's own handler replaces the row click; a cell with a component
    // never reaches it here.
    if (!definition.component && definition.onClick) {
      definition.onClick(row);
    } else if (emitsOnClick) {
      this.clickRow(row, event);
    }
  }

  protected onRowKeydown(event: KeyboardEvent, row: Row): void {
    // Enter pressed on a control inside the row bubbles up with another target and must not click
    // the row as well. The event also carries the modifier keys, so Shift+Enter acts like a Shift
    // click.
    if (event.key === 'Enter' && event.target === event.currentTarget) this.clickRow(row, event);
  }

  /** A modified click must not start a text selection. */
  protected onRowMouseDown(event: MouseEvent): void {
    const isOnControl =
      event.target instanceof Element &&
      event.target.closest('input, textarea, select, button, a, mat-select, mat-checkbox');
    // Preventing the default would also keep the control under the pointer from taking focus,
    // hence the exception.
    if (event.button === 0 && this.isHighlightGesture(event) && !isOnControl) event.preventDefault();
  }

  protected onRightClick(event: MouseEvent, row: Row, menu: RowContextMenuComponent<Row>): void {
    // In these cases the browser's own menu opens, which lets marked text be copied.
    if (this.datatableConfig().disableRowActionContextMenu || this.rowActions().length === 0 || hasTextSelection())
      return;
    event.preventDefault();
    menu.open(row, event);
  }

  private clickRow(row: Row, modifiers: Modifiers): void {
    // The selection goes first, so `rowClicked` listeners run after it.
    this.selector.applyRowSelection(row, modifiers);
    this.rowClicked.emit(row);
  }

  private isHighlightGesture({ shiftKey, ctrlKey, metaKey }: Modifiers): boolean {
    return Boolean(this.select().doMultiHighlight) && (shiftKey || ctrlKey || metaKey);
  }
}

function hasTextSelection(): boolean {
  return Boolean(window.getSelection()?.toString());
}
