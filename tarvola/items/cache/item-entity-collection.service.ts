import { computed, type Signal, signal, untracked } from '@angular/core';
import { defer, finalize, map, type Observable, of, switchMap, tap } from 'rxjs';
import { type Edit, withEdit } from '#common/records/edits';
import type { NewItemDto } from '#common/records/items/any-item';
import type { CollarDto } from '#common/records/items/device';
import type { GroupDto, ItemDto } from '#common/records/items/item';
import { runNow } from '#web/core/requests/run-now';
import { compareItemsByName } from '#web/shared/kinds/compare-items';
import type { ActiveItem } from '#web/shared/kinds/item-type-helper';
import type { EntityData } from './item-entity-data.service';

/** What a device's own record has beyond the one in a list. Whatever else a list leaves out is empty. */
const telemetryOf = ({ parameterDataList, schedules, virtualFenceConstructionRules }: CollarDto) => ({
  parameterDataList,
  schedules,
  virtualFenceConstructionRules,
});

const isEmptied = (before: GroupDto, after: GroupDto) =>
  Boolean(before.membersIds?.length) && after.membersIds?.length === 0;

/**
 * The user's items of one kind. Every operation is sent at once, with or without a subscriber. A whole record
 * replaces the cached one. Only a deletion shows before its answer.
 */
export class ItemEntityCollectionService<Dto extends ItemDto> {
  private readonly store = signal<ReadonlyMap<number, Dto>>(new Map());
  private readonly isLoaded = signal(false);
  private readonly running = signal(0);
  private readonly runningLists = signal(0);
  /** The items of which only the dashboard's few fields are known. */
  private readonly lightIds = new Set<number>();
  /** The cloud's numbers, by those that the items were made offline with. */
  private readonly givenIds = signal<ReadonlyMap<number | undefined, number>>(new Map());
  private readonly runningReads = new Map<number, Observable<Dto>>();
  /** The items whose telemetry is known to be current. */
  private readonly readIds = new Set<number>();
  private changeCount = 0;
  private requestedLists = 0;
  private newestList = 0;

  readonly byId = this.store.asReadonly();
  /** Sorted by name, then id. */
  readonly entities: Signal<Dto[]> = computed(() => [...this.store().values()].sort(compareItemsByName));
  readonly loaded = this.isLoaded.asReadonly();
  readonly loading = computed(() => this.isLoadingList() || this.running() > 0);
  readonly isLoadingList = computed(() => this.runningLists() > 0);

  constructor(
    readonly item: ActiveItem,
    private readonly data: EntityData<Dto>,
  ) {}

  /** The number of an item by now. Addresses and selections may name it by the one that it was made offline with. */
  currentId<Id extends number | undefined>(id: Id): Id | number {
    return this.givenIds().get(id) ?? id;
  }

  getIdByName(name: string): number | undefined {
    return this.entities().find((entity) => entity.name === name)?.id;
  }

  /** Items that the answer lacks are gone. */
  getAll(): Observable<Dto[]> {
    const list = ++this.requestedLists;
    const store = (entities: Dto[]) => {
      if (list < this.newestList) return;
      this.newestList = list;
      this.replaceAll(entities);
    };
    return this.run(() => this.readList().pipe(tap(store)), this.runningLists);
  }

  /** Whoever asks while the item is being read gets the same answer, so that a failure is told only once. */
  getByKey(id: number | string): Observable<Dto> {
    return this.runningReads.get(Number(id)) ?? this.read(Number(id));
  }

  /** Reads an item that has changed elsewhere. */
  refresh(id: number): Observable<Dto> {
    this.changeCount++;
    return this.read(id);
  }

  /** The cached item, read first if only its dashboard record is there. Take it for whatever is edited and sent back. */
  getWhole(id: number): Observable<Dto | undefined> {
    return this.lightIds.has(id) ? this.getByKey(id) : of(untracked(this.store).get(id));
  }

  /** All cached items; read first if no list has arrived yet, or only the dashboard's records are there. */
  getAllWhole(): Observable<Dto[]> {
    const isWhole = untracked(this.isLoaded) && this.lightIds.size === 0;
    return isWhole ? of(untracked(this.entities)) : this.getAll();
  }

  add(entity: NewItemDto): Observable<Dto> {
    const store = (added: Dto) => {
      this.changeCount++;
      this.storeWhole(added);
    };
    return this.run(() => this.data.add(entity).pipe(tap(store)));
  }

  /**
   * Sends an edit with the item as it is known here, and answers it as it is afterwards. An emptied group is gone.
   * `removeAccess` takes the members that leave a group from the users who had them through it.
   */
  update(item: Dto, edit: Edit, removeAccess = false): Observable<Dto> {
    const known = () => this.store().get(item.id) ?? item;
    const store = (answer: Dto | null | undefined) => {
      const before = known();
      const updated = { ...withEdit(before, edit), ...answer, id: item.id };
      if (isEmptied(before, updated)) this.removeOneFromCache(item.id);
      else this.updateOneInCache(updated);
      return updated;
    };
    return this.run(() => this.data.update(known(), edit, removeAccess).pipe(map(store)));
  }

  delete(id: number | string): Observable<unknown> {
    return this.run(() => this.removeUnlessFailing(Number(id), this.data.delete(Number(id))));
  }

  /** Takes the item out at once, and puts it back if the request that does away with it fails. */
  removeUnlessFailing<Answer>(id: number, request: Observable<Answer>): Observable<Answer> {
    const removed = untracked(this.store).get(id);
    const restore = () => {
      if (removed && !this.store().has(id)) this.merge(removed);
    };
    this.removeOneFromCache(id);
    // A list may have brought it back meanwhile.
    return runNow(request.pipe(tap({ next: () => this.removeOneFromCache(id), error: restore })));
  }

  /** Anything may have changed: the next list leaves no telemetry that has not been read again. */
  outdate(): void {
    this.readIds.clear();
  }

  clearCache(): void {
    this.addAllToCache([]);
    this.isLoaded.set(false);
  }

  /** Replaces the whole collection. */
  addAllToCache(entities: readonly Dto[]): void {
    this.store.set(new Map());
    this.replaceAll(entities);
  }

  /** Lets the dashboard's records stand in for the items until those arrive. */
  addLightToCache(records: readonly Dto[]): void {
    this.addAllToCache(records);
    for (const { id } of records) this.lightIds.add(id);
  }

  updateOneInCache(entity: Dto): void {
    this.changeCount++;
    if (untracked(this.store).has(entity.id)) this.merge(entity);
  }

  renumber(offlineId: number, onlineId: number): void {
    this.changeCount++;
    this.givenIds.update((ids) => new Map(ids).set(offlineId, onlineId));
    const item = untracked(this.store).get(offlineId);
    if (!item) return;
    this.change((entities) => entities.set(onlineId, { ...item, id: onlineId }).delete(offlineId));
  }

  removeOneFromCache(id: number): void {
    this.removeManyFromCache([id]);
  }

  removeManyFromCache(ids: readonly number[]): void {
    this.changeCount++;
    this.change((entities) => ids.forEach((id) => entities.delete(id)));
  }

  private read(id: number): Observable<Dto> {
    const reading = this.run(() => this.data.getById(id).pipe(tap((entity) => this.storeWhole(entity))));
    const forget = () => {
      if (this.runningReads.get(id) === reading) this.runningReads.delete(id);
    };
    this.runningReads.set(id, reading);
    reading.subscribe({ complete: forget, error: forget });
    return reading;
  }

  /** A list that was asked for before a change may not know of it, and is asked for again. */
  private readList(): Observable<Dto[]> {
    return defer(() => {
      const changesBefore = this.changeCount;
      const isCurrent = () => this.changeCount === changesBefore;
      return this.data.getAll().pipe(switchMap((entities) => (isCurrent() ? of(entities) : this.readList())));
    });
  }

  private replaceAll(entities: readonly Dto[]): void {
    const cached = untracked(this.store);
    const isCurrent = (id: number) => this.readIds.has(id) || this.runningReads.has(id);
    const telemetry = ({ id }: Dto) => telemetryOf((isCurrent(id) && cached.get(id)) || { id });
    this.store.set(new Map(entities.map((entity) => [entity.id, { ...telemetry(entity), ...entity }])));
    this.lightIds.clear();
    this.isLoaded.set(true);
  }

  /** Only of an animal does the cloud's list know more than the single record. */
  private storeWhole(entity: Dto): void {
    this.lightIds.delete(entity.id);
    this.readIds.add(entity.id);
    if (this.item === 'animal') this.merge(entity);
    else this.change((entities) => entities.set(entity.id, entity));
  }

  private merge(arrived: Dto): void {
    this.change((entities) => entities.set(arrived.id, { ...entities.get(arrived.id), ...arrived }));
  }

  private change(edit: (entities: Map<number, Dto>) => void): void {
    this.store.update((current) => {
      const entities = new Map(current);
      edit(entities);
      return entities;
    });
  }

  private run<Answer>(request: () => Observable<Answer>, running = this.running): Observable<Answer> {
    // An effect that asks for an item must not come to depend on the collection that it changes.
    return untracked(() => {
      const pending = request();
      running.update((count) => count + 1);
      return runNow(pending.pipe(finalize(() => running.update((count) => count - 1))));
    });
  }
}
