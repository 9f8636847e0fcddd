/*
 * Keeps the saved filters of one item kind, applies them to the cached items and remembers which
 * filter and groups are active. The fetched list, the active state and the item cache are signals,
 * so labels, counts and group choices follow them. The constructor restores the active state and
 * starts the fetch; later changes of that state go through store, which also writes it to storage.
 * Instances must be created in an injection context, as inject and effect need one.
 */
import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type { FilterPage, StoredFilterDto } from '#common/records/account/stored-filter';
import type { AnyItemDto } from '#common/records/items/any-item';
import { isFirstLoad, reloadable } from '#web/core/requests/reloadable';
import type { DatatableFilter, FilterDefinition } from '#web/table/filters/datatable-filter';
import { type DatatableFilterValues, isFilterValueSet } from '#web/table/filters/filter-values';
import type { SelectionFilter, SelectionFilterId } from '#web/table/filters/selection-filter';
import { ItemEntityServices } from '../cache/item-entity-services';
import { type ActiveFilterState, readActiveFilterState, writeActiveFilterState } from './active-filter-storage';
import { groupsFilterTitle } from './common-filters';
import { FilterStorageRestService } from './filter-storage-rest.service';

export type FilterKind = 'collar' | 'animal';

export interface SavedSelectionFilter extends SelectionFilter {
  id: number;
}

/**
 * Each kind needs its own storage key, or the two instances would overwrite each other's active
 * filter.
 */
const settings = {
  collar: { page: 'COLLARS', storageKey: 'selectedStatusFilter' },
  animal: { page: 'ANIMALS', storageKey: 'selectedStatusFilterAnimal' },
} satisfies Record<FilterKind, { page: FilterPage; storageKey: string }>;

const maxNameLength = 19;

/** The saved filters of one kind of item, and which of them and which groups are active. */
export class SavedFilters {
  private readonly transport = inject(FilterStorageRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly state = signal<ActiveFilterState>({ groups: [] });
  /** Nothing until a fetch has succeeded. */
  private readonly stored = reloadable<StoredFilterDto[] | undefined>(
    () => this.transport.get(settings[this.kind].page),
    undefined,
  );

  readonly isFirstLoad = computed(() => isFirstLoad(this.stored));
  readonly activeId = computed(() => this.state().filter);
  /** A group may have been renamed or deleted since its name was stored. */
  readonly activeGroups = computed(() => this.existing(this.state().groups));
  readonly selectionFilters = computed(() => (this.stored() ?? []).map((filter) => this.toSelectionFilter(filter)));
  /**
   * The first filter stands in when none is flagged as default. The result is undefined while
   * nothing is fetched or the list is empty.
   */
  readonly defaultId = computed(
    () => (this.stored()?.find((filter) => filter.defaultFilter) ?? this.stored()?.at(0))?.id,
  );

  readonly groupNames = computed(() =>
    this.itemEntityServices[`${this.kind}Group`].entities().map(({ name }) => name ?? ''),
  );
  /**
   * Each count treats the group as the sole filter, so it doesn't depend on the active filter or
   * groups.
   */
  readonly groupItems = computed(() =>
    this.groupNames().map((name) => ({
      item: name,
      label: `${name} (${this.idsPassing({ [groupsFilterTitle]: [name] }).length})`,
    })),
  );
  readonly selectedGroupItems = computed(() =>
    this.groupItems().filter(({ item }) => this.activeGroups().includes(item)),
  );
  readonly groupValues = computed<DatatableFilterValues>(() =>
    this.activeGroups().length > 0 ? { [groupsFilterTitle]: this.activeGroups() } : {},
  );

  constructor(
    private readonly kind: FilterKind,
    private readonly definitions: Signal<readonly DatatableFilter<AnyItemDto>[]>,
  ) {
    this.state.set(readActiveFilterState(settings[kind].storageKey));
    this.load();

    // A filter that has been deleted gives way to the default one.
    effect(() => {
      const id = this.activeId();
      // Without a fetched list nothing can be called deleted, so a restored id waits. The
      // comparison also ends the cycle: with filters 1 and 2, the latter the default, a stored 5
      // becomes 2, and 2 normalises to itself.
      if (this.stored() && this.normalised(id) !== id) this.activate(id);
    });
  }

  load(): void {
    this.stored.load();
  }

  find(id: SelectionFilterId | undefined): StoredFilterDto | undefined {
    return this.stored()?.find((filter) => filter.id === id);
  }

  activate(id: SelectionFilterId | undefined): void {
    // Untracked, so that an effect calling this, like the one in the constructor, doesn't come to
    // depend on the active groups.
    untracked(() => this.store(this.normalised(id), this.activeGroups()));
  }

  activateGroups(names: readonly string[]): void {
    untracked(() => this.store(this.activeId(), names));
  }

  idsPassing(values: DatatableFilterValues): number[] {
    const definitions: readonly FilterDefinition<AnyItemDto>[] = this.definitions();
    // Starts from the definitions, so a stored title that no column has is ignored. The remaining
    // conditions must all hold, and with none set every item passes.
    const given = definitions.filter(({ title }) => isFilterValueSet(values[title]));
    return this.itemEntityServices
      .of(this.kind)
      .entities()
      .filter((item) => given.every((definition) => definition.filter?.(item, values[definition.title]) ?? true))
      .map(({ id }) => id);
  }

  /** Until the groups have arrived, nothing is known against a name. */
  private existing(names: readonly string[]): string[] {
    const isLoaded = this.itemEntityServices[`${this.kind}Group`].loaded();
    return names.filter((name) => !isLoaded || this.groupNames().includes(name));
  }

  private normalised(id: SelectionFilterId | undefined): number | undefined {
    // No id means that no filter is active and must not turn into the default; only an id missing
    // from the list does.
    return id == null ? undefined : (this.find(id)?.id ?? this.defaultId());
  }

  private store(filter: number | undefined, names: readonly string[]): void {
    // Drops repeated names, and unknown ones once the groups are loaded: South, Gone, South is
    // stored as South alone.
    const groups = this.existing([...new Set(names)]);
    this.state.set({ filter, groups });
    writeActiveFilterState(settings[this.kind].storageKey, { filter, groups });
  }

  private toSelectionFilter({
    id,
    name,
    filter,
    defaultFilter,
    showOnDashboard,
  }: StoredFilterDto): SavedSelectionFilter {
    const storageName = name.replace(/^Last Reception/, 'Reception');
    // "Reception in the north" has 22 characters, so it is cut to 19 and becomes "Reception in the
    // no...".
    const trimmedName = storageName.length > maxNameLength ? `${storageName.slice(0, maxNameLength)}...` : storageName;
    const filterValues = filter ?? {};
    const count = this.idsPassing(filterValues).length;
    return {
      id,
      label: `${trimmedName} (${count})`,
      storageName,
      trimmedName,
      count,
      filterValues,
      defaultFilter,
      showOnDashboard: showOnDashboard ?? false,
    };
  }
}
