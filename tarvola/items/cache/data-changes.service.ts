import { inject, Injectable, signal } from '@angular/core';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { IdMapping } from '#common/records/items/id-mapping';
import type { GroupDto } from '#common/records/items/item';
import { MapService } from '#web/map/library/map.service';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { RequestedShareRestService } from '../permission-requests/requested-share-rest.service';
import { PositionService } from '../positions/position.service';
import { TreeSelectionService } from '../tree/tree-selection.service';
import { ItemEntityServices } from './item-entity-services';

/** What the pages show first comes first. */
export const loadOrder: readonly ActiveItem[] = [
  'collar',
  'animal',
  'trap',
  'dropOff',
  'camera',
  'collarGroup',
  'animalGroup',
  'trapGroup',
];

/** A group's users hold its members through it, and lose the group with them. */
const sharedAlongWith = (kind: ActiveItem) =>
  [ItemTypeHelper.toMember(kind) ?? ItemTypeHelper.toGroup(kind) ?? []].flat();

/**
 * Says what each kind of change makes stale, and loads that again. Whoever changes more than the one item that a
 * collection has sent names the change here, so that the lists, the tree, the dashboard and the maps all follow.
 */
@Injectable({ providedIn: 'root' })
export class DataChangesService {
  private readonly items = inject(ItemEntityServices);
  private readonly positions = inject(PositionService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly tableSelection = inject(TableSelectionService);
  private readonly mapService = inject(MapService);
  private readonly requestedShares = inject(RequestedShareRestService);
  private readonly reloads = signal(0);

  /** Grows whenever anything may have changed. A page that loads data of its own loads them again then. */
  readonly reloadCount = this.reloads.asReadonly();

  /** A deployment decides which positions are an animal's, and lets the users of its collar see the animal. */
  deploymentsChanged(): void {
    this.positions.forgetEvents();
    this.reload('animal', 'collar');
  }

  /** An animal takes its deployments along, and leaves its groups. */
  animalsDeleted(ids: readonly number[]): void {
    // At once, so that nobody asks for the events of an animal that is gone.
    this.items.animal.removeManyFromCache(ids);
    this.leaveGroups(ids);
    this.deploymentsChanged();
    this.reload('animalGroup');
  }

  /** The users of an item have changed, but not whether this user sees it. */
  sharesChanged(kind: ActiveItem, ids: readonly number[]): void {
    for (const id of ids) this.items.of(kind).refresh(id);
    this.reload(...sharedAlongWith(kind));
  }

  /** This user has gained or lost items of the kind. */
  accessChanged(kind: ActiveItem): void {
    const seenThroughCollars = ['collar', 'collarGroup'].includes(kind) ? (['animal'] as const) : [];
    this.reload(kind, ...sharedAlongWith(kind), ...seenThroughCollars);
  }

  /** The users of a shared group gain and lose its members with it. */
  membersChanged(kind: GroupTarget, before: GroupDto | undefined, after: readonly number[] = []): void {
    const isShared = (before?.shares?.length ?? 0) > 1;
    const changed = new Set(before?.membersIds).symmetricDifference(new Set(after));
    if (isShared && changed.size > 0) this.reload(...sharedAlongWith(kind));
  }

  /** New events have been stored, which also tell when a device was last heard of. */
  eventsStored(): void {
    this.positions.forgetEvents();
    this.reload('collar', 'animal', 'trap');
  }

  /** What was made offline goes on under the cloud's numbers, and stays ticked, shown and open. */
  numbersGiven(given: readonly IdMapping[]): void {
    for (const { kind, offlineId, onlineId } of given) {
      if (kind !== 'deployment') this.items.of(kind)?.renumber(offlineId, onlineId);
      if (kind === 'animal') this.renumberSelected(offlineId, onlineId);
    }
    // Groups and deployments name animals, too.
    if (given.length > 0) this.reload('animal', 'collar', 'animalGroup');
  }

  /** Anything may have changed, as after a synchronisation. The lists are loaded again together with all other data. */
  everythingChanged(): void {
    this.reloads.update((count) => count + 1);
    for (const kind of loadOrder) this.items.of(kind).outdate();
    this.positions.forgetEvents();
    this.requestedShares.requestedSharesReload$.next();
  }

  /** At once, for a group that still named a deleted animal could not be saved if its reload fails. */
  private leaveGroups(animalIds: readonly number[]): void {
    const groups = this.items.animalGroup;
    for (const group of groups.entities()) {
      const membersIds = group.membersIds?.filter((id) => !animalIds.includes(id));
      if (membersIds?.length !== group.membersIds?.length) groups.updateOneInCache({ ...group, membersIds });
    }
  }

  private renumberSelected(offlineId: number, onlineId: number): void {
    const renumber = <Id>(id: Id) => (id === offlineId ? onlineId : id);
    this.treeSelection.setSelection(this.treeSelection.selection().map(renumber));
    this.mapService.selectedMapItemId.update(renumber);
    for (const rows of [this.tableSelection.selection, this.tableSelection.singleSelection]) {
      if (!rows.isSelected(offlineId)) continue;
      rows.deselect(offlineId);
      rows.select(onlineId);
    }
  }

  /** Nobody waits for it: what the user has changed is stored already. */
  private reload(...kinds: ActiveItem[]): void {
    for (const kind of kinds) this.items.of(kind).getAll();
  }
}
