/*
 * Keeps the ticked items as one list of ids across collars, animals and traps, and derives each
 * tab's view from it. Every write ends in `SelectedIds`, either by adding ids or by replacing the
 * whole list, while readers use signals computed from that list, so a change reaches the ticks,
 * `entities` and `ids` together. The active tab only decides which source `entities` filters;
 * switching it leaves the selection as it is.
 */
import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import type { MemberTarget } from '#common/channel/item-help-generic';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DashboardItemDto } from '#common/records/items/dashboard';
import { ItemEntityServices } from '../cache/item-entity-services';
import { DashboardService } from '../user/dashboard.service';
import { sameList, SelectedIds } from './selected-ids';

export interface TreeNode {
  type: MemberTarget;
  id: number;
  name?: string;
  color?: string;
}

type Entities = readonly { id: number }[];

const tabsByLabel: Partial<Record<string, MemberTarget>> = { Animals: 'animal', Traps: 'trap' };

/** The one selection of items that the tree, the dashboards, the maps and the data and command pages share. */
@Injectable({ providedIn: 'root' })
export class TreeSelectionService {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly dashboardService = inject(DashboardService);
  private readonly selectedIds = inject(SelectedIds);

  /** The ids of all kinds, in the order in which they were selected. */
  readonly selection = this.selectedIds.all;
  readonly selectedIdSet = computed<ReadonlySet<number>>(() => new Set(this.selection()));
  readonly tab = signal<MemberTarget>('collar');
  readonly tabIndex = computed(() => (this.tab() === 'animal' ? 1 : 0));

  readonly nodes = {
    collar: computed(() => this.buildNodes('collar', this.itemEntityServices.collar.entities())),
    animal: computed(() => this.buildNodes('animal', this.itemEntityServices.animal.entities())),
    trap: computed(() => this.buildNodes('trap', this.itemEntityServices.trap.entities())),
  };

  /** The selected items of the active tab. */
  readonly entities = computed(() => {
    const sources = {
      collar: this.dashboardService.dashboardCollars,
      animal: this.dashboardService.dashboardAnimals,
      trap: this.itemEntityServices.trap.entities,
    };
    // Only the active tab's signal is called, so the sources of the other kinds do not become
    // dependencies of this list.
    const items: DashboardItemDto[] = sources[this.tab()]();
    return items.filter((item) => this.isSelected(item));
  });

  /** In text order. Changes only with its contents, so that an edit of an item makes no page load its data again. */
  readonly ids = computed(
    () =>
      this.entities()
        .map(({ id }) => id)
        .sort(),
    { equal: sameList },
  );

  isSelected({ id }: { id: number }): boolean {
    return this.selectedIdSet().has(id);
  }

  selectIds(ids: readonly number[]): void {
    this.selectedIds.add(ids);
  }

  select(entities: Entities): void {
    this.selectIds(entities.map(({ id }) => id));
  }

  deselect(entities: Entities): void {
    const leaving = new Set(entities.map(({ id }) => id));
    // Read untracked, so that an effect that calls this does not come to depend on the selection
    // it writes. Ids that are not selected have no effect.
    this.setSelection(untracked(this.selection).filter((id) => !leaving.has(id)));
  }

  toggle(entity: { id: number }): void {
    this.toggleNodes([entity], !this.isSelected(entity));
  }

  toggleNodes(entities: Entities, on: boolean): void {
    if (on) this.select(entities);
    else this.deselect(entities);
  }

  selectSingleCollar(id: number): void {
    // When this collar is already the whole selection, the method ends before the tab is touched,
    // so an open animal tab stays open.
    if (sameList(untracked(this.selection), [id])) return;
    this.setSelection([id]);
    this.selectTab('collar');
  }

  selectTab(kind: MemberTarget): void {
    this.tab.set(kind);
  }

  onMatTabChange({ tab }: { tab: { textLabel: string } }): void {
    // Any label that the table lacks counts as collars.
    this.selectTab(tabsByLabel[tab.textLabel] ?? 'collar');
  }

  clearSelection(): void {
    this.setSelection([]);
  }

  setSelection(ids: readonly number[]): void {
    this.selectedIds.set(ids);
  }

  /** Replaces what is selected of one kind and keeps the rest. */
  setSelectionFor(kind: MemberTarget, ids: readonly number[]): void {
    // What is not in this kind's cache counts as another kind and stays. With [100, 7] selected,
    // an empty list for collars leaves [7]. New ids go to the end.
    const ofKind = untracked(this.itemEntityServices.of(kind).byId);
    this.setSelection([...untracked(this.selection).filter((id) => !ofKind.has(id)), ...ids]);
  }

  selectedIdsFor(kind: MemberTarget): number[] {
    // Follows both the cache and the selection: a selected id shows up here once its item is
    // cached, in selection order.
    const ofKind = this.itemEntityServices.of(kind).byId();
    return this.selection().filter((id) => ofKind.has(id));
  }

  buildNodes(type: MemberTarget, entities: readonly AnyItemDto[]): TreeNode[] {
    return entities.map(({ id, name, colorRgbCode }) => ({ type, id, name, color: colorRgbCode }));
  }
}
