import { inject, Injectable, signal } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import type { MemberTarget } from '#common/channel/item-help-generic';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import { isSameData } from '#web/core/requests/is-same-data';
import { LoadedValue } from '#web/core/requests/loaded-value';
import { runNow } from '#web/core/requests/run-now';
import type { ItemParams, ItemsQuery } from '../events/event.service';
import { withKnownRows } from '../events/paging/known-rows';
import { PositionRestService } from './position-rest.service';

export interface MapPositionsQuery extends ItemsQuery {
  itemType: MemberTarget;
}

interface CachedPositions {
  timeStamp: number;
  /** The caller's request, without the ids. */
  request: EventRequestDto;
  mapPositionsList: MapPositionsDto;
}

const mapPositionsCacheRefreshTime = 10 * 60_000;

const emptyCache = (): Record<MemberTarget, Map<number, CachedPositions>> => ({
  animal: new Map(),
  collar: new Map(),
  trap: new Map(),
});

/** The positions on screen. Pages set the parameters; all pages share the values. */
@Injectable({ providedIn: 'root' })
export class PositionService {
  private readonly transport = inject(PositionRestService);

  private mapPositionsCache = emptyCache();
  private readonly version = signal(0);

  /** Grows whenever events have been stored or have changed hands. Pages ask for theirs again then. */
  readonly eventVersion = this.version.asReadonly();

  readonly lastPositionParams = signal<ItemParams | undefined>(undefined);
  readonly lastPosition = new LoadedValue<ItemParams, PositionDto | undefined>({
    params: this.lastPositionParams,
    load: ({ itemType, id }) =>
      itemType ? this.transport.get(itemType, [id], { lastX: 1 }).pipe(map((rows) => rows[0])) : of(undefined),
    empty: undefined,
    clearWhileLoading: true,
  });

  readonly positionPageParams = signal<ItemsQuery | undefined>(undefined);
  readonly positionPage: LoadedValue<ItemsQuery, PositionDto[]> = new LoadedValue({
    params: this.positionPageParams,
    load: ({ itemType, ids, request }) =>
      this.transport.get(itemType, ids, request).pipe(map((rows) => withKnownRows(this.positionPage.value(), rows))),
    empty: [],
  });

  readonly positionCountParams = signal<ItemsQuery | undefined>(undefined);
  readonly positionCount = new LoadedValue<ItemsQuery, number>({
    params: this.positionCountParams,
    load: ({ itemType, ids, request }) => this.transport.count(itemType, ids, request),
    empty: 0,
  });

  readonly mapPositionsParams = signal<MapPositionsQuery | undefined>(undefined);
  readonly mapPositions = new LoadedValue<MapPositionsQuery, MapPositionsDto[]>({
    params: this.mapPositionsParams,
    load: (query) => this.loadMapPositions(query),
    empty: [],
    // A playback starts over with other positions, and the map draws them anew.
    equal: isSameData,
  });

  /** Has the map, the tables and the details on screen, and all later ones, load their events afresh. */
  forgetEvents(): void {
    // A load that is under way goes on filling the old cache.
    this.mapPositionsCache = emptyCache();
    this.version.update((version) => version + 1);
  }

  /** Gives an item's track another name or colour without fetching it again. */
  relabel(kind: MemberTarget, id: number, label: Pick<MapPositionsDto, 'name' | 'color'>): void {
    const relabelled = (list: MapPositionsDto) => (list.id === id ? { ...list, ...label } : list);
    // A load that is under way goes on filling the old cache.
    this.mapPositionsCache[kind] = new Map(
      [...this.mapPositionsCache[kind]].map(([known, entry]) => [
        known,
        { ...entry, mapPositionsList: relabelled(entry.mapPositionsList) },
      ]),
    );
    // An animal and a collar may have the same number.
    if (this.mapPositionsParams()?.itemType === kind) this.mapPositions.value.update((lists) => lists.map(relabelled));
  }

  private loadMapPositions({ itemType, ids, request: filter }: MapPositionsQuery): Observable<MapPositionsDto[]> {
    const cache = this.mapPositionsCache[itemType];
    const requestText = JSON.stringify(filter);
    const isFresh = (entry: CachedPositions) =>
      entry.timeStamp + mapPositionsCacheRefreshTime >= Date.now() && JSON.stringify(entry.request) === requestText;

    // This load keeps its own entries: an older one may yet overwrite the cache with the lists of another request.
    const entries = new Map([...cache].filter(([, entry]) => isFresh(entry)));
    const missing = ids.filter((id) => !entries.has(id));
    const request: EventRequestDto = JSON.parse(requestText);

    const store = (lists: MapPositionsDto[]) => {
      for (const id of missing) cache.delete(id);
      for (const mapPositionsList of lists) {
        const entry = { timeStamp: Date.now(), request, mapPositionsList };
        cache.set(mapPositionsList.id, entry);
        entries.set(mapPositionsList.id, entry);
      }
      return ids.flatMap((id) => entries.get(id)?.mapPositionsList ?? []);
    };
    const idField = itemType === 'animal' ? 'animalIds' : 'deviceIds';
    return runNow(this.transport.getMapPositions(itemType, { ...request, [idField]: missing }).pipe(map(store)));
  }
}
