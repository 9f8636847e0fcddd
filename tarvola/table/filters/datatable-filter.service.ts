/*
 * Keeps one table's filter state in signals, derives the row test from it and tells the page's
 * callbacks about changes. Both init and set store the configuration before anything reads it;
 * init also loads stored or default values, whereas set keeps the current ones. Edits and saved
 * filters both end in activeFilters. These are combined with the extra values in
 * effectiveActiveFilters, which feeds the count, the row test and the dialog. Values can be kept
 * in session storage, and the panel's visibility goes to local storage.
 */
import { computed, effect, inject, Injectable, Injector, signal } from '@angular/core';
import { MobileService } from '#web/core/services/mobile.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableConfig } from '../config/datatable-config';
import type { DatatableFilter, DatatableFilterConfig, FilterDefinition } from './datatable-filter';
import { DatatableFilterDialogComponent } from './dialog/datatable-filter-dialog.component';
import {
  areFilterValuesEqual,
  type DatatableFilterChange,
  type DatatableFilterValues,
  filterStateKey,
  isFilterValueSet,
  withExtraValues,
} from './filter-values';
import type { SelectionFilterId } from './selection-filter';
import { reportedValue, valuesOfFilters } from './values-of-filters';

export interface DatatableFiltersState {
  /** True while the panel is *shown*. */
  isCollapsed: boolean;
  count: number;
}

type TableConfig<Row> = Pick<DatatableConfig<Row>, 'uniqueId' | 'filter'>;

/** One table's filter values, the saved filter they came from, and whether its panel is shown. */
@Injectable()
export class DatatableFilterService<Row> {
  private readonly sessionStorageService = inject(SessionStorageService);
  private readonly mobileService = inject(MobileService);
  private readonly dialogService = inject(DialogService);
  private readonly injector = inject(Injector);

  private readonly config = signal<DatatableFilterConfig<Row> | undefined>(undefined);
  private uniqueId = '';
  private lastAppliedSelectionFilterSignature?: string;

  /**
   * Split off so that a new configuration holding the same filters array does not sort the options
   * again.
   */
  private readonly givenFilters = computed(() => this.config()?.filters);
  readonly filters = computed(() => this.givenFilters()?.map(withSortedOptions) ?? []);
  /**
   * The same list under a type whose values are unknown, so that callbacks can be called without
   * narrowing by filter type.
   */
  private readonly definitions = computed<readonly FilterDefinition<Row>[]>(this.filters);
  readonly hasFilters = computed(() => this.filters().length > 0);
  readonly selectionFilters = computed(() => this.config()?.selectionFilters ?? []);

  readonly activeFilters = signal<DatatableFilterValues>({});
  /** Compared by value, so that a page which rebuilds its configuration does not disturb the user's edits. */
  readonly extraFilterValues = computed(() => this.config()?.extraFilterValues ?? {}, {
    equal: areFilterValuesEqual,
  });
  readonly effectiveActiveFilters = computed(() => withExtraValues(this.activeFilters(), this.extraFilterValues()));
  readonly doShow = signal(true);

  /**
   * Judged on the effective values, so an extra value counts as set too and takes part in the row
   * test.
   */
  private readonly setFilters = computed(() =>
    this.definitions().filter(({ title }) => isFilterValueSet(this.effectiveActiveFilters()[title])),
  );
  readonly state = computed<DatatableFiltersState | undefined>(() =>
    this.hasFilters() ? { isCollapsed: this.doShow(), count: this.setFilters().length } : undefined,
  );

  /** Starts from the stored values or else the defaults; a chosen saved filter then replaces them. */
  init(config: TableConfig<Row>): void {
    // Must come first, because hasFilters and storedValues read the configuration and uniqueId.
    this.take(config);
    if (this.hasFilters()) {
      const defaults = this.filters().flatMap(({ title, defaultValue }) =>
        defaultValue === undefined ? [] : [[title, defaultValue]],
      );
      const values: DatatableFilterValues = this.storedValues() ?? Object.fromEntries(defaults);
      this.activeFilters.set(values);
      for (const filter of this.definitions()) {
        // The page hears of starting values only where one is set; an unset filter causes no call.
        if (isFilterValueSet(values[filter.title])) filter.onChange?.(values[filter.title]);
      }
    }
    this.set(config);
  }

  set(config: TableConfig<Row>): void {
    this.take(config);
    // Runs before loadShowFilter, since the values it applies can decide whether a collapsed panel
    // is shown.
    this.followSelectedFilter();
    this.doShow.set(this.loadShowFilter());
  }

  /**
   * Stores the value as given, but passes both callbacks the form that reportedValue makes of it.
   * The filter's own callback runs before the table's.
   */
  onFilterChange({ title, value }: DatatableFilterChange): void {
    this.activeFilters.update((values) => ({ ...values, [title]: value }));
    const change = {
      title,
      value: reportedValue(
        this.filters().find((filter) => filter.title === title),
        value,
      ),
    };
    this.definitions()
      .find((filter) => filter.title === title)
      ?.onChange?.(change.value);
    this.config()?.onFilterChange?.(change);
    // Saved after the callbacks, so changes they make to activeFilters at once are included.
    if (this.config()?.saveStateInSession)
      this.sessionStorageService.set(filterStateKey(this.uniqueId), this.activeFilters());
  }

  onSelectionFilterChange(id: SelectionFilterId): void {
    // Picking the filter that the page still holds as chosen changes no configuration, yet must undo manual changes.
    if (id === this.config()?.selectedSelectionFilter) {
      this.lastAppliedSelectionFilterSignature = undefined;
      this.followSelectedFilter();
    }
    // A different filter is not applied here: its values arrive once the page calls set with the
    // new selectedSelectionFilter.
    this.config()?.onSelectionFilterChange?.(id);
  }

  /** Sets or resets every filter. */
  applyFilterValues(values: DatatableFilterValues = {}): void {
    if (!this.hasFilters()) return;
    const kept = valuesOfFilters(this.filters(), values);
    // Every filter is notified, with undefined where it has no value, so a page can drop what it
    // held from before.
    for (const filter of this.definitions()) filter.onChange?.(kept[filter.title]);
    this.activeFilters.set(kept);
  }

  /**
   * A row stays only if it passes every test. Without a set filter that has a test, the same array
   * comes back, not a copy.
   */
  applyFilters(rows: readonly Row[]): readonly Row[] {
    const values = this.effectiveActiveFilters();
    const tests = this.setFilters().filter((definition) => definition.filter);
    return tests.length === 0
      ? rows
      : rows.filter((row) => tests.every((test) => test.filter?.(row, values[test.title])));
  }

  onFilterToggle(): void {
    if (!this.hasFilters()) return;
    // The flag is flipped and stored in mobile mode as well, where the dialog opens whichever way
    // it flips.
    this.doShow.update((doShow) => !doShow);
    localStorage.setItem(this.showFilterKey(), String(this.doShow()));
    if (this.mobileService.isOn()) this.openDialog();
  }

  private take({ uniqueId, filter }: TableConfig<Row>): void {
    this.uniqueId = uniqueId;
    this.config.set(filter);
  }

  /**
   * Gives undefined when saving is off or nothing usable is stored, which lets init take the
   * defaults. A stored empty object still counts: a user who cleared every filter does not get the
   * defaults back.
   */
  private storedValues(): DatatableFilterValues | undefined {
    const stored =
      this.config()?.saveStateInSession && this.sessionStorageService.getParsed(filterStateKey(this.uniqueId));
    return stored && typeof stored === 'object' ? { ...stored } : undefined;
  }

  /** Applies the chosen saved filter once, so that manual changes last until it or the extra values change. */
  private followSelectedFilter(): void {
    const id = this.config()?.selectedSelectionFilter;
    // Forgetting the signature lets the same saved filter be applied again after a time with none
    // chosen.
    if (id === undefined) this.lastAppliedSelectionFilterSignature = undefined;
    const filterValues = this.selectionFilters().find((filter) => filter.id === id)?.filterValues;
    if (!filterValues || !this.hasFilters()) return;
    // If set is called again with filter 7 and equal values, the signature matches and the user's
    // edits stay. New values for filter 7 change the signature and are applied over the edits.
    const signature = JSON.stringify({ id, filterValues, extraFilterValues: this.extraFilterValues() });
    if (signature !== this.lastAppliedSelectionFilterSignature) {
      this.lastAppliedSelectionFilterSignature = signature;
      this.applyFilterValues(filterValues);
    }
  }

  private loadShowFilter(): boolean {
    if (!this.uniqueId) return true;
    const stored = localStorage.getItem(this.showFilterKey());
    // A stored choice wins. Otherwise a panel configured as collapsed starts hidden with no filter
    // set and shown with one; without isCollapsed it starts shown.
    return stored === null ? !this.config()?.isCollapsed || this.setFilters().length > 0 : stored === 'true';
  }

  private showFilterKey(): string {
    return `${this.uniqueId}-show-filter`;
  }

  private openDialog(): void {
    // The data is a snapshot, so later changes reach the dialog through the effect below. The
    // afterOpened callback reads handle and therefore must not run before open has returned.
    const handle = this.dialogService.open(DatatableFilterDialogComponent, {
      data: {
        filters: this.filters(),
        activeFilters: this.effectiveActiveFilters(),
        extraFilterValues: this.extraFilterValues(),
        selectionFilters: this.selectionFilters(),
        selectedSelectionFilter: this.config()?.selectedSelectionFilter,
      },
      config: { minWidth: '60vw', width: 'auto' },
      afterOpened: (dialog) => {
        dialog.filterChange.subscribe((change) => this.onFilterChange(change));
        dialog.selectionFilterChange.subscribe((id) => this.onSelectionFilterChange(id));
        dialog.saveSelectionFilter.subscribe((filter) => this.config()?.onSaveSelectionFilter?.(filter));
        dialog.editSelectionFilter.subscribe((filter) => this.config()?.onEditSelectionFilter?.(filter));
        dialog.deleteSelectionFilter.subscribe((id) => this.config()?.onDeleteSelectionFilter?.(id));
        // The page changes the values too: it falls back to its default when the chosen saved filter is deleted.
        const follow = () => {
          dialog.activeFilters.set(this.effectiveActiveFilters());
          dialog.extraFilterValues.set(this.extraFilterValues());
        };
        // The injector is passed because this callback runs outside an injection context. It
        // belongs to the service, which can outlive the dialog, so the effect is destroyed on
        // closing.
        const following = effect(follow, { injector: this.injector });
        handle.afterClosed().subscribe(() => following.destroy());
      },
    });
  }
}

/**
 * Leaves other filter types as they are, and selects whose sortOptions is false.
 */
function withSortedOptions<Row>(filter: DatatableFilter<Row>): DatatableFilter<Row> {
  if ((filter.type !== 'multi-select' && filter.type !== 'single-select') || filter.sortOptions === false)
    return filter;
  // Both the spread and toSorted copy, so the page's own filter and options array keep their
  // order.
  return { ...filter, options: filter.options?.toSorted((one, other) => one.label.localeCompare(other.label)) };
}
