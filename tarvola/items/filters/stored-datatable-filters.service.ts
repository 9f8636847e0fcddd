/*
 * Gives tables and dashboard one access point to two SavedFilters instances, picked by item kind
 * or by page. Ids are resolved in steps: the saved values are looked up, active groups are added
 * where wanted, the cached items are tested, and the resulting id set can then select dashboard
 * records. Adding, editing and deleting go straight to the transport and leave the loaded list as
 * it is, so loadFilters has to follow for a change to show.
 */
import { computed, inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { FilterPage, StoredFilterDto } from '#common/records/account/stored-filter';
import type { AnimalDashboardDto, CollarDashboardDto } from '#common/records/items/dashboard';
import {
  type DatatableFilterOption,
  type DatatableFilterValues,
  withExtraValues,
} from '#web/table/filters/filter-values';
import type { SelectionFilterId } from '#web/table/filters/selection-filter';
import { ItemEntityServices } from '../cache/item-entity-services';
import { AnimalSpeciesService } from '../item/animal-species.service';
import { ItemService } from '../item/item.service';
import { DashboardService } from '../user/dashboard.service';
import { animalDatatableFilters } from './animal-datatable-filters';
import { collarDatatableFilters } from './collar-datatable-filters';
import type { ItemFilterSources } from './common-filters';
import { FilterStorageRestService } from './filter-storage-rest.service';
import { type FilterKind, SavedFilters, type SavedSelectionFilter } from './saved-filters';

type FilterId = SelectionFilterId | undefined;
type DashboardRecord = CollarDashboardDto & AnimalDashboardDto;

const kindsByPage = { COLLARS: 'collar', ANIMALS: 'animal' } as const;

/** The saved filters that the collar and animal tables, the item tree and the dashboard share. Its readers are reactive. */
@Injectable({ providedIn: 'root' })
export class StoredDatatableFiltersService {
  private readonly transport = inject(FilterStorageRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly itemService = inject(ItemService);
  private readonly speciesService = inject(AnimalSpeciesService);
  private readonly dashboardService = inject(DashboardService);

  /**
   * Computed lazily, so its sources may refer to kinds although that field is initialised further
   * down. The definitions are built anew when a signal read during building changes.
   */
  readonly collarDatatableFilters = computed(() =>
    collarDatatableFilters({ ...this.sourcesOf('collar'), deviceTypeNames: () => this.deviceTypeNames() }),
  );
  readonly animalDatatableFilters = computed(() =>
    animalDatatableFilters({ ...this.sourcesOf('animal'), speciesOptions: () => this.speciesOptions() }),
  );

  /**
   * Has to come after the two computed fields, since initialisers run in order and the instances
   * receive these signals. Definitions and instances use each other, but without a cycle: the
   * group names that the definitions read depend on the cache alone.
   */
  private readonly kinds: Record<FilterKind, SavedFilters> = {
    collar: new SavedFilters('collar', this.collarDatatableFilters),
    animal: new SavedFilters('animal', this.animalDatatableFilters),
  };

  loadFilters(page: FilterPage): void {
    this.kinds[kindsByPage[page]].load();
  }

  savedSelectionFilters(kind: FilterKind): readonly SavedSelectionFilter[] {
    return this.kinds[kind].selectionFilters();
  }

  activeFilter(kind: FilterKind): number | undefined {
    // The id restored from storage is held back until the first load is over. A repeated load
    // doesn't hide it, and after a failed fetch it shows unconfirmed.
    return this.kinds[kind].isFirstLoad() ? undefined : this.kinds[kind].activeId();
  }

  defaultFilterValue(kind: FilterKind): number | undefined {
    return this.kinds[kind].defaultId();
  }

  /** An unknown id activates the default filter. */
  setActiveFilter(kind: FilterKind, id: FilterId): void {
    this.kinds[kind].activate(id);
  }

  clearActiveFilter(kind: FilterKind): void {
    this.kinds[kind].activate(undefined);
  }

  selectedFilterLabel(kind: FilterKind): string {
    // With no active filter the label of the default one is shown, so a label doesn't prove that a
    // filter is active. Without saved filters the result is empty.
    const labelOf = (id: FilterId) => this.savedSelectionFilters(kind).find((filter) => filter.id === id)?.label;
    return labelOf(this.activeFilter(kind)) ?? labelOf(this.defaultFilterValue(kind)) ?? '';
  }

  activeGroupValues(kind: FilterKind): string[] {
    return this.kinds[kind].activeGroups();
  }

  setActiveGroupValues(kind: FilterKind, names: readonly string[]): void {
    this.kinds[kind].activateGroups(names);
  }

  groupFilterItems(kind: FilterKind): DatatableFilterOption<string>[] {
    return this.kinds[kind].groupItems();
  }

  selectedGroupFilterItems(kind: FilterKind): DatatableFilterOption<string>[] {
    return this.kinds[kind].selectedGroupItems();
  }

  activeGroupFilterValues(kind: FilterKind): DatatableFilterValues {
    return this.kinds[kind].groupValues();
  }

  getIdsByActiveGroupFilter(kind: FilterKind): Set<number> {
    // No id means no saved values, so the active groups alone decide; with no active group every
    // item passes.
    return this.getIdsByEffectiveSelectionFilter(kind, undefined);
  }

  /** An unknown id lets every item pass. */
  getIdsBySavedSelectionFilter(kind: FilterKind, id: FilterId): Set<number> {
    return new Set(this.kinds[kind].idsPassing(this.valuesOf(kind, id)));
  }

  /** The saved filter with the active groups added to its own. */
  getIdsByEffectiveSelectionFilter(kind: FilterKind, id: FilterId): Set<number> {
    // Extra groups join those of the saved filter as alternatives: with North saved and South
    // active, the members of either pass.
    const values = withExtraValues(this.valuesOf(kind, id), this.activeGroupFilterValues(kind));
    return new Set(this.kinds[kind].idsPassing(values));
  }

  getDashboardDataBySavedSelectionFilter(kind: FilterKind, id: FilterId): DashboardRecord[] {
    return this.dashboardData(kind, this.getIdsBySavedSelectionFilter(kind, id));
  }

  getDashboardDataByEffectiveSelectionFilter(kind: FilterKind, id: FilterId): DashboardRecord[] {
    return this.dashboardData(kind, this.getIdsByEffectiveSelectionFilter(kind, id));
  }

  getFilters(page: FilterPage): Observable<StoredFilterDto[]> {
    return this.transport.get(page);
  }

  addFilter(
    page: FilterPage,
    name: string,
    filter: DatatableFilterValues,
    showOnDashboard = false,
  ): Observable<unknown> {
    return this.transport.add(page, { name, filter, showOnDashboard });
  }

  editFilter(
    page: FilterPage,
    id: SelectionFilterId,
    name: string,
    filter: DatatableFilterValues,
    showOnDashboard?: boolean,
  ): Observable<unknown> {
    // Looks in the loaded list, so the filters of this page must have been fetched. A missing id
    // throws at once, not through the returned observable.
    const stored = this.kinds[kindsByPage[page]].find(id);
    if (!stored) throw new Error(`Unable to edit missing stored filter with id "${id}".`);
    // Name and filter are replaced as given. Leaving out showOnDashboard keeps the stored choice,
    // while an explicit false is respected because ?? skips only null and undefined.
    return this.transport.edit(stored.id, {
      name,
      filter,
      showOnDashboard: showOnDashboard ?? stored.showOnDashboard ?? false,
    });
  }

  deleteFilter(id: SelectionFilterId): Observable<unknown> {
    // The loaded list still has the filter afterwards. When a later load comes back without it,
    // SavedFilters moves an active id on to the default.
    return this.transport.delete(Number(id));
  }

  private valuesOf(kind: FilterKind, id: FilterId): DatatableFilterValues {
    // An undefined or unknown id and a filter without values all give an empty object, which sets
    // no condition.
    return this.kinds[kind].find(id)?.filter ?? {};
  }

  private dashboardData(kind: FilterKind, ids: ReadonlySet<number>): DashboardRecord[] {
    const { dashboardCollars, dashboardAnimals } = this.dashboardService;
    const records: DashboardRecord[] = kind === 'collar' ? dashboardCollars() : dashboardAnimals();
    // Keeps the order of the dashboard records. An item that passes but has no such record is
    // simply absent.
    return records.filter(({ id }) => ids.has(id));
  }

  /**
   * Hands out functions rather than values, so signals are read at the time of the call and
   * tracked by the computation that makes it.
   */
  private sourcesOf(kind: FilterKind): ItemFilterSources {
    return {
      groupNames: () => this.kinds[kind].groupNames(),
      groupNamesOf: (id) => this.itemService.getGroupNames(kind, id),
      isInGroups: (id, names) => this.itemService.isInGroups(kind, id, names),
      isDeployed: (id) => this.itemService.deployMap[kind]().has(id),
    };
  }

  private deviceTypeNames(): string[] {
    const collars = this.itemEntityServices.collar.entities();
    // The empty array makes flatMap drop collars without a type name, and the set removes repeats.
    return [...new Set(collars.flatMap((collar) => collar.deviceTypeCustomerName || []))];
  }

  private speciesOptions(): DatatableFilterOption<string>[] {
    // The set compares objects by identity, so a species appears once as long as its animals share
    // one object. The label falls back from the English name to the Latin one.
    const species = new Set(this.speciesService.speciesMap.animal().values());
    return [...species].map(({ id, english, latin }) => ({ label: english || latin || '', item: id }));
  }
}
