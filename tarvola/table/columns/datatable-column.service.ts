/*
 * Works out which columns a table shows, from the user's choice, the columns given by the host and
 * the defaults of the config. `loadColumns` must come first: it sets the config and, once
 * subscribed to, applies the stored settings. From then on `displayColumns` follows by computed
 * signals. Changes to columns and compact mode update a signal first and are then stored, whereas
 * `setPageSize` changes the signal alone.
 */
import { moveItemInArray } from '@angular/cdk/drag-drop';
import { computed, inject, Injectable, signal } from '@angular/core';
import { catchError, defaultIfEmpty, defer, map, type Observable, of } from 'rxjs';
import { RoadService } from '#web/core/bridge/road.service';
import { TimeService } from '#web/shared/dates/time.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { columnsNamed, headerNameOf } from '../config/column-values';
import { actionsColumnKey, checkboxColumnKey } from '../config/datatable-column';
import type { DatatableConfig } from '../config/datatable-config';
import { DatatableColumnStorageService, type TableSettings } from './datatable-column-storage.service';
import { EditColumnsDialogComponent } from './edit-columns/edit-columns-dialog.component';

export interface ColumnMove {
  previousIndex: number;
  currentIndex: number;
}

const defaultPageSize = 100;

/** One table's columns, page size and compact mode, as its user has chosen them. */
@Injectable()
export class DatatableColumnService<Row> {
  private readonly store = inject(DatatableColumnStorageService);
  private readonly dialogService = inject(DialogService);
  private readonly timeService = inject(TimeService);
  private readonly isDesktop = inject(RoadService).isDesktop;

  readonly datatableConfig = signal<DatatableConfig<Row> | undefined>(undefined);
  readonly inputDisplayColumns = signal<readonly string[] | undefined>(undefined);
  readonly isCompact = signal(false);

  /** Ids, which survive a renamed key; a column without one is remembered by its key while the table lives. */
  private readonly choice = signal<readonly (number | string)[]>([]);
  private readonly chosenPageSize = signal<number | undefined>(undefined);
  private readonly columns = computed(() => this.datatableConfig()?.columns ?? []);

  readonly rawPageSize = this.chosenPageSize.asReadonly();
  readonly pageSize = computed(
    () => this.rawPageSize() ?? this.datatableConfig()?.pagination?.defaultSize ?? defaultPageSize,
  );

  readonly defaultDisplayColumns = computed(() =>
    this.columns().flatMap(({ fieldName, hide }) => (hide ? [] : fieldName)),
  );

  /**
   * Entries that match no column of the present config are skipped. If nothing is left the result
   * is undefined rather than an empty list, so that `chosenColumns` can fall back.
   */
  readonly storedDisplayColumns = computed(() => {
    const keys = this.choice().flatMap(
      (entry) => this.columns().find(({ columnId, fieldName }) => (columnId ?? fieldName) === entry)?.fieldName ?? [],
    );
    return keys.length > 0 ? keys : undefined;
  });

  /** Also those that are not on offer now. */
  private readonly chosenColumns = computed(() => {
    const given = this.inputDisplayColumns();
    // With editing disabled a stored choice is ignored and even an empty given list counts.
    // Otherwise the order is the stored choice, a given list that is not empty, then the defaults.
    const keys = this.datatableConfig()?.disableEditColumns
      ? given
      : (this.storedDisplayColumns() ?? (given?.length ? given : undefined));
    return keys ?? this.defaultDisplayColumns();
  });

  readonly displayColumns = computed(() => this.filterDisplayColumns(this.chosenColumns()));

  /** Delivers whenever stored settings are applied. Settings that cannot be read count as none. */
  loadColumns(config: DatatableConfig<Row>, displayColumns?: readonly string[]): Observable<void> {
    this.datatableConfig.set(config);
    this.inputDisplayColumns.set(displayColumns);
    // `defer` turns an exception thrown by `get` itself into an error that `catchError` can
    // handle; without it the exception would escape. `defaultIfEmpty` makes sure that `apply` also
    // runs for a store that completes without a value.
    return defer(() => (config.uniqueId ? this.store.get(config.uniqueId) : of(undefined))).pipe(
      catchError((error) => {
        console.error('The settings of a table could not be read', error);
        return of(undefined);
      }),
      defaultIfEmpty(undefined),
      map((settings) => this.apply(settings ?? {})),
    );
  }

  setPageSize(pageSize: number): void {
    this.chosenPageSize.set(pageSize);
  }

  /**
   * The indices count the displayed columns only; `setColumnSelection` puts the others back in
   * their places.
   */
  reorderColumns({ previousIndex, currentIndex }: ColumnMove): void {
    const keys = [...this.displayColumns()];
    moveItemInArray(keys, previousIndex, currentIndex);
    this.setColumnSelection(keys);
  }

  /** A column that is not on offer now has not been chosen away: it stays behind the one that it stood behind. */
  setColumnSelection(keys: readonly string[]): void {
    const chosen = [...keys];
    // Suppose `a, b.lmt, c` were chosen, local time is off and the new keys are `c, a`. Then `a`
    // sets `place` to 2, `b.lmt` is inserted there, and the result is `c, a, b.lmt`. If the column
    // before it has been hidden, it follows the nearest earlier one that remains.
    let place = 0;
    for (const key of this.chosenColumns()) {
      if (!this.isOffered(key)) chosen.splice(place++, 0, key);
      else if (chosen.includes(key)) place = chosen.indexOf(key) + 1;
    }
    this.choice.set(columnsNamed(chosen, this.columns()).map(({ columnId, fieldName }) => columnId ?? fieldName));
    // Stores `chosen` and not `keys`, so that a change made on another platform does not erase the
    // `.desktop` columns from the settings.
    this.storeTableSettings({ visibleColumns: this.displayColumnsToIds(chosen) });
  }

  toggleCompactMode(): void {
    this.isCompact.update((isCompact) => !isCompact);
    this.storeTableSettings({ compactMode: this.isCompact() });
  }

  displayColumnsToIds(keys: readonly string[]): (number | undefined)[] {
    return columnsNamed(keys, this.columns()).map(({ columnId }) => columnId);
  }

  /** Only what the user has changed: the columns on screen need not be those that the user has chosen elsewhere. */
  storeTableSettings(changes: TableSettings): void {
    const uniqueId = this.datatableConfig()?.uniqueId;
    // If no displayed column has an id, nothing is stored, not even the compact mode.
    const hasIds = this.displayColumnsToIds(this.displayColumns()).some((id) => id !== undefined);
    // A store provided by the application may start its work only on subscription, so the result
    // is subscribed to although nobody reads it.
    if (uniqueId && hasIds) this.store.set(uniqueId, changes).subscribe();
  }

  /** Drops the columns that this user or platform must not see, and the two that the body adds by itself. */
  filterDisplayColumns(keys: readonly string[]): string[] {
    return keys.filter((key) => !['', checkboxColumnKey, actionsColumnKey].includes(key) && this.isOffered(key));
  }

  openEditColumnsModal(onChange = (keys: string[]) => this.setColumnSelection(keys)): void {
    const offered = this.filterDisplayColumns(this.columns().map(({ fieldName }) => fieldName));
    const datatableColumns = columnsNamed(offered, this.columns()).map((column) => ({
      fieldName: column.fieldName,
      headerName: headerNameOf(column),
      hide: column.hide,
    }));
    this.dialogService.openWide(EditColumnsDialogComponent, {
      data: { shownColumns: this.displayColumns(), datatableColumns },
      // `onChange` runs for each change while the dialog is open, so the table follows without a
      // final confirmation.
      afterOpened: (dialog) => dialog.columnSelectionChanged.subscribe(onChange),
    });
  }

  /**
   * The key itself carries the condition: `.lmt` anywhere in it requires local time, `.desktop`
   * the desktop platform. A key with both needs both.
   */
  private isOffered(key: string): boolean {
    return (
      (!key.includes('.lmt') || this.timeService.shouldShowLocalTime()) && (!key.includes('.desktop') || this.isDesktop)
    );
  }

  private apply({ compactMode, visibleColumns, pageSize }: TableSettings): void {
    this.isCompact.set(compactMode ?? this.datatableConfig()?.compact ?? false);
    // Duplicates and empty entries go, so `[3, null, 3, 5]` becomes `[3, 5]`; an id of 0 would
    // stay. Without a stored list the present choice is kept.
    if (Array.isArray(visibleColumns)) this.choice.set([...new Set(visibleColumns)].filter((id) => id != null));
    if (pageSize) this.setPageSize(pageSize);
  }
}
