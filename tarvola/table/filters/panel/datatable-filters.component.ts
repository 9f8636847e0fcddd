/*
 * Shows the filters with their values and decides which are open, which edits wait and which saved
 * filter counts as chosen. Values come in through `activeFilters`; an edit passes through
 * `emitChange`, which reports it at once or, with an Apply button, keeps it in `localFilters`
 * until `onApply`. New active values replace waiting edits and recompute what is open. The chosen
 * saved filter is derived by comparing values, and an effect reports its id when the page holds
 * another one.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MobileService } from '#web/core/services/mobile.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { filterDateFormats } from '../../filter-controls/filter-date-formats';
import type { DatatableFilterType } from '../datatable-filter';
import {
  areFilterValuesEqual,
  type DatatableFilterChange,
  type DatatableFilterValues,
  isFilterValueSet,
  onlySetValues,
  withExtraValues,
} from '../filter-values';
import { DatatableSavedFilterSelectComponent } from '../saved/datatable-saved-filter-select.component';
import { SavedFilterMenuComponent } from '../saved/saved-filter-menu.component';
import type { SelectionFilter, SelectionFilterEdit, SelectionFilterId, SelectionFilterSave } from '../selection-filter';
import type { PanelFilter } from '../values-of-filters';
import { FilterItemComponent } from './filter-item.component';

/**
 * Kinds whose field stays open after its value was emptied.
 */
const typedKinds: readonly DatatableFilterType[] = ['integer', 'minMax', 'single-date'];

/** One editor for each filter, and the table's saved filters. It stores nothing and only reports the user's wishes. */
@Component({
  selector: 'table-datatable-filters',
  imports: [
    CardComponent,
    DatatableSavedFilterSelectComponent,
    FilterItemComponent,
    MatButtonModule,
    MatIconModule,
    NgTemplateOutlet,
    SavedFilterMenuComponent,
  ],
  templateUrl: './datatable-filters.component.html',
  styleUrl: './datatable-filters.component.scss',
  host: { '[style.width.px]': 'headless() ? null : width()' },
  providers: [filterDateFormats],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFiltersComponent {
  readonly filters = input.required<readonly PanelFilter[]>();
  readonly activeFilters = input.required<DatatableFilterValues>();
  /** What the page adds to every saved filter; `activeFilters` holds it already. */
  readonly extraFilterValues = input<DatatableFilterValues>({});
  readonly headless = input(false);
  readonly position = input<'left' | 'right'>('left');
  readonly width = input(240);
  readonly hasApplyButton = input(false);
  readonly selectionFilters = input<readonly SelectionFilter[]>([]);
  readonly selectedSelectionFilter = input<SelectionFilterId>();
  readonly showSavedFiltersButton = input(false);

  readonly filterChange = output<DatatableFilterChange>();
  readonly closeEvent = output();
  readonly selectionFilterChange = output<SelectionFilterId>();
  readonly saveSelectionFilter = output<SelectionFilterSave>();
  readonly editSelectionFilter = output<SelectionFilterEdit>();
  readonly deleteSelectionFilter = output<SelectionFilterId>();

  protected readonly isNarrow = inject(MobileService).isOn;

  /** Edits that wait for "Apply". */
  private readonly localFilters = linkedSignal(() => this.activeFilters());
  /**
   * A filter opened by hand but still without a value is in this set until new active values
   * arrive.
   */
  private readonly expandedFilters = linkedSignal<DatatableFilterValues, ReadonlySet<string>>({
    source: this.activeFilters,
    computation: (values, previous) => {
      // Needs the title present with an unset value: going from 3 to an explicit undefined keeps
      // an integer filter open, while a title missing from the new values closes it.
      const wasEmptied = (title: string) => previous?.value.has(title) && title in values && this.isTyped(title);
      return new Set(Object.keys(values).filter((title) => isFilterValueSet(values[title]) || wasEmptied(title)));
    },
  });
  /**
   * Editors and the matching of saved filters both go by this, so waiting edits count for them
   * too.
   */
  protected readonly values = computed(() => (this.hasApplyButton() ? this.localFilters() : this.activeFilters()));
  protected readonly savableValues = computed(() => onlySetValues(this.values()));

  /** A saved filter that was just picked, and whose values have not arrived yet. */
  private readonly pendingSelectedFilterValue = linkedSignal<unknown, SelectionFilterId | undefined>({
    source: this.values,
    // Any new values end the waiting, whether or not they belong to the picked filter.
    computation: () => undefined,
  });

  /** One with exactly these values goes before one that needs the page's beside its own. Of several, the table's choice. */
  private readonly matchingFilter = computed(() => {
    // Joins the given extra values to those of a saved filter before comparing, so an empty object
    // asks for an exact match.
    const matching = (extraValues: DatatableFilterValues) =>
      this.selectionFilters().filter(({ filterValues }) =>
        areFilterValuesEqual(withExtraValues(filterValues, extraValues), this.savableValues()),
      );
    const [exact, extraValues] = [matching({}), this.extraFilterValues()];
    // True when the values add nothing to the page's part: with `[1, 3]` from the page and `[3,
    // 1]` current, the union is `[1, 3]` again. A saved filter without values would otherwise
    // match through the page's part alone, and the values could not be saved as a new one.
    const hasOnlyExtraValues = areFilterValuesEqual(withExtraValues(extraValues, this.savableValues()), extraValues);
    const filters = exact.length > 0 || hasOnlyExtraValues ? exact : matching(extraValues);
    // Without the table's choice among the matches the first one wins; with no match the result is
    // undefined.
    return filters.find(({ id }) => id === this.selectedSelectionFilter()) ?? filters.at(0);
  });

  /** The choice follows the values: equal ones choose a saved filter, and any change away from it clears it. */
  protected readonly selectedFilter = computed(() => {
    const pending = this.pendingSelectedFilterValue();
    // A pick counts as awaited once the table holds its id too; until then, or if it holds
    // another, nothing is awaited.
    const awaited = pending === this.selectedSelectionFilter() ? pending : undefined;
    return this.matchingFilter() ?? this.selectionFilters().find(({ id }) => id === awaited);
  });

  constructor() {
    // Reduced to the id, so a rebuilt list of equal filters does not run the effect again.
    const matchingId = computed(() => this.matchingFilter()?.id);
    effect(() => {
      const id = matchingId();
      // No match is not reported. When the page holds another id, the matching one is emitted to
      // bring it in line.
      if (id !== undefined && id !== this.selectedSelectionFilter())
        untracked(() => this.selectionFilterChange.emit(id));
    });
  }

  /** A field that was emptied by hand is about to get another value, so it must not vanish under the cursor. */
  private isTyped(title: string): boolean {
    // Read untracked, since `expandedFilters` calls this while computing: a rebuilt filter list
    // alone would otherwise recompute it and close filters that are open without a value.
    const filter = untracked(this.filters).find((candidate) => candidate.title === title);
    return filter !== undefined && typedKinds.includes(filter.type);
  }

  /**
   * A filter without a toggle is open whatever the set says.
   */
  protected isExpanded({ title, hideToggle }: PanelFilter): boolean {
    return Boolean(hideToggle) || this.expandedFilters().has(title);
  }

  protected toggleFilter(filter: PanelFilter): void {
    if (filter.hideToggle || filter.disabled) return;
    // A copy, because a signal compares by reference and would not notice a set changed in place.
    const expanded = new Set(this.expandedFilters());
    // `delete` returns true if the title was there, which tells closing from opening.
    const closes = expanded.delete(filter.title);
    this.expandedFilters.set(closes ? expanded : expanded.add(filter.title));
    // With the title out of the set, `wasEmptied` is false when the undefined value arrives, so a
    // number filter stays closed.
    if (closes) this.emitChange(filter, undefined);
  }

  protected emitChange({ title, disabled }: PanelFilter, value: unknown): void {
    // Compared by reference, so a new list with equal entries is still reported.
    if (disabled || value === this.values()[title]) return;
    if (this.hasApplyButton()) {
      // A cleared filter keeps its title with undefined as value, which lets `onApply` report the
      // clearing.
      this.localFilters.update((values) => ({ ...values, [title]: value }));
    } else {
      this.filterChange.emit({ title, value });
    }
  }

  protected onApply(): void {
    // Reports all entries held, changed or not, one event per title.
    for (const [title, value] of Object.entries(this.localFilters())) this.filterChange.emit({ title, value });
  }

  /**
   * Takes effect at once, without Apply. Emptying the set first keeps number fields from staying
   * open as emptied ones.
   */
  protected onReset(): void {
    this.localFilters.set({});
    this.expandedFilters.set(new Set());
    for (const { title } of this.filters()) this.filterChange.emit({ title, value: undefined });
  }

  protected onSelectionFilterSelected(id: SelectionFilterId): void {
    // Lets `selectedFilter` show the pick while its values are still on their way.
    this.pendingSelectedFilterValue.set(id);
    this.selectionFilterChange.emit(id);
  }
}
