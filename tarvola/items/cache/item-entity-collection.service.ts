import { computed, type Signal, signal, untracked } from '@angular/core';
import { finalize, map, type Observable, tap } from 'rxjs';
import type { NewItemDto } from '#common/records/items/any-item';
import type { ItemDto } from '#common/records/items/item';
import { compareItemsByName } from '#web/shared/kinds/compare-items';
import type { ActiveItem } from '#web/shared/kinds/item-type-helper';
import { runNow } from '../requests/run-now';
import type { EntityData, ItemChanges } from './item-entity-data.service';

/**
 * The user's items of one kind. Every operation is sent at once, with or without a subscriber. Answers are merged
 * field by field and never remove an item; only a deletion shows before its answer.
 */
export class ItemEntityCollectionService<Dto extends ItemDto> {
  private readonly store = signal<ReadonlyMap<number, Dto>>(new Map());
  private readonly isLoaded = signal(false);
  private readonly running = signal(0);

  readonly byId = this.store.asReadonly();
  /** Sorted by name, then id. */
  readonly entities: Signal<Dto[]> = computed(() => [...this.store().values()].sort(compareItemsByName));
  readonly loaded = this.isLoaded.asReadonly();
  readonly loading = computed(() => this.running() > 0);

  constructor(
    readonly item: ActiveItem,
    private readonly data: EntityData<Dto>,
  ) {}

  getIdByName(name: string): number | undefined {
    return this.entities().find((entity) => entity.name === name)?.id;
  }

  getAll(): Observable<Dto[]> {
    const store = (entities: Dto[]) => {
      this.merge(entities);
      this.isLoaded.set(true);
    };
    return this.run(() => this.data.getAll().pipe(tap(store)));
  }

  getByKey(id: number | string): Observable<Dto> {
    return this.run(() => this.data.getById(Number(id)).pipe(tap((entity) => this.merge([entity]))));
  }

  add(entity: NewItemDto): Observable<Dto> {
    return this.run(() => this.data.add(entity).pipe(tap((added) => this.merge([added]))));
  }

  /** Answers the item as it is afterwards. */
  update(changes: ItemChanges<Dto>): Observable<Dto> {
    const id = Number(changes.id);
    const store = (answer: Dto | null | undefined) => {
      const updated = { ...this.store().get(id), ...changes, ...answer, id };
      // The flag belongs to this one request; cached, it would travel with the group's next change.
      delete updated.removeAccess;
      this.updateOneInCache(updated);
      return updated;
    };
    return this.run(() => this.data.update(changes, this.store().get(id)).pipe(map(store)));
  }

  delete(id: number | string): Observable<unknown> {
    return this.run(() => this.removeUnlessFailing(Number(id), this.data.delete(Number(id))));
  }

  /** Takes the item out at once, and puts it back if the request that does away with it fails. */
  removeUnlessFailing<Answer>(id: number, request: Observable<Answer>): Observable<Answer> {
    const removed = untracked(this.store).get(id);
    const restore = () => {
      if (removed && !this.store().has(id)) this.merge([removed]);
    };
    this.removeOneFromCache(id);
    return runNow(request.pipe(tap({ error: restore })));
  }

  clearCache(): void {
    this.store.set(new Map());
    this.isLoaded.set(false);
  }

  /** Replaces the whole collection. */
  addAllToCache(entities: readonly Dto[]): void {
    this.store.set(new Map(entities.map((entity) => [entity.id, entity])));
    this.isLoaded.set(true);
  }

  updateOneInCache(entity: Dto): void {
    if (untracked(this.store).has(entity.id)) this.merge([entity]);
  }

  removeOneFromCache(id: number): void {
    this.removeManyFromCache([id]);
  }

  removeManyFromCache(ids: readonly number[]): void {
    this.change((entities) => ids.forEach((id) => entities.delete(id)));
  }

  private merge(arrived: readonly Dto[]): void {
    this.change((entities) => {
      for (const entity of arrived) entities.set(entity.id, { ...entities.get(entity.id), ...entity });
    });
  }

  private change(edit: (entities: Map<number, Dto>) => void): void {
    this.store.update((current) => {
      const entities = new Map(current);
      edit(entities);
      return entities;
    });
  }

  private run<Answer>(request: () => Observable<Answer>): Observable<Answer> {
    // An effect that asks for an item must not come to depend on the collection that it changes.
    return untracked(() => {
      const pending = request();
      this.running.update((count) => count + 1);
      return runNow(pending.pipe(finalize(() => this.running.update((count) => count - 1))));
    });
  }
}
