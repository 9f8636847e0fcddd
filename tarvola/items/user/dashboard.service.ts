/*
 * Provides the animals and collars for the dashboard and sorts them into active, recently heard,
 * long silent and dead ones. `load` requests the light records, which also go into the caches if
 * those are still empty. From then on the lists are computed from the caches, with the loaded
 * records as the fallback. The groups are computed from the active items, so a change in a cache
 * passes through to each of them.
 */
import { computed, inject, Injectable } from '@angular/core';
import { tap } from 'rxjs';
import type { AnimalDashboardDto, CollarDashboardDto, DashboardItemDto } from '#common/records/items/dashboard';
import { RoadService } from '#web/core/bridge/road.service';
import { isFirstLoad, reloadable } from '#web/core/requests/reloadable';
import * as webApi from '#web/rest/web/web-api';
import { Translator } from '#web/shared/format/translator';
import { ItemEntityServices } from '../cache/item-entity-services';
import { currentDeployment } from '../deployments/deployment-dates';
import { fromDashboardAnimal, fromDashboardCollar, toDashboardAnimal, toDashboardCollar } from './dashboard-records';
import { UserPreferencesState } from './user-preferences.state';

const dayMilliseconds = 86_400_000;

/**
 * Without a preference the limit lies 7 days back, which is 604,800,000 milliseconds before now.
 */
const daysAgo = (days: number | undefined) => Date.now() - (days ?? 7) * dayMilliseconds;
/** Not a number without a reception, which is then neither recent nor old. */
const receptionTime = (item: DashboardItemDto) => Date.parse(item.lastReception ?? '');

/** The dashboard's lists. Its light records arrive first and stand in for the items until the full lists are there. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  private readonly road = inject(RoadService);
  private readonly items = inject(webApi.Items);
  private readonly animalCache = inject(ItemEntityServices).animal;
  private readonly collarCache = inject(ItemEntityServices).collar;
  private readonly preferences = inject(UserPreferencesState).userPreferences;
  private readonly loadedAnimals = reloadable<AnimalDashboardDto[] | undefined>(
    () =>
      this.items.animal.getAnimalDashboard().pipe(
        tap((records) => {
          // Checked when the answer arrives, not when the request starts: items that have reached
          // the cache in the meantime must not give way to light records.
          if (this.animalCache.byId().size === 0) this.animalCache.addLightToCache(records.map(fromDashboardAnimal));
        }),
      ),
    undefined,
  );
  private readonly loadedCollars = reloadable<CollarDashboardDto[] | undefined>(
    () =>
      this.road
        .call(
          (bridge) => bridge.item.getDashboardCollars(),
          () => this.items.collar.getCollarDashboard(),
        )
        .pipe(
          tap((records) => {
            // The same rule as for animals: light records go only into an empty cache.
            if (this.collarCache.byId().size === 0) this.collarCache.addLightToCache(records.map(fromDashboardCollar));
          }),
        ),
    undefined,
  );

  readonly isAnimalLoading = this.loadedAnimals.isLoading;
  readonly isCollarLoading = this.loadedCollars.isLoading;
  readonly isLoading = computed(() => this.isAnimalLoading() || this.isCollarLoading());
  /**
   * True as long as either list is still in its first load.
   */
  readonly isFirstLoad = computed(() => isFirstLoad(this.loadedAnimals) || isFirstLoad(this.loadedCollars));

  // A loaded collection counts also when it is empty: else the last item would come back after its deletion.
  readonly dashboardAnimals = computed(() =>
    this.animalCache.loaded() || this.animalCache.byId().size > 0
      ? this.animalCache.entities().map(toDashboardAnimal)
      : (this.loadedAnimals() ?? []),
  );
  /**
   * Three stages: the cache once it is loaded or holds something, before that the records as they
   * came, and an empty list until those arrive.
   */
  readonly dashboardCollars = computed(() =>
    this.collarCache.loaded() || this.collarCache.byId().size > 0
      ? this.collarCache.entities().map(toDashboardCollar)
      : (this.loadedCollars() ?? []),
  );

  /**
   * An animal counts as active while it has a current deployment, a collar by its network status.
   */
  readonly activeAnimals = computed(() =>
    this.dashboardAnimals().filter((item) => currentDeployment(item.deployments)),
  );
  readonly activeCollars = computed(() => this.dashboardCollars().filter((item) => item.networkStatus === 'ACTIVATED'));

  readonly recentReceptionAnimals = computed(() => this.withRecentReception(this.activeAnimals()));
  readonly recentReceptionCollars = computed(() => this.withRecentReception(this.activeCollars()));
  readonly oldReceptionAnimals = computed(() => this.withOldReception(this.activeAnimals()));
  readonly oldReceptionCollars = computed(() => this.withOldReception(this.activeCollars()));

  readonly mortalityAnimals = computed(() =>
    this.activeAnimals().filter((animal) => Translator.animalMortalityStatus(animal) === 'Dead'),
  );
  /**
   * A collar is judged by its last position's status alone, whereas the animal test gets the whole
   * record.
   */
  readonly mortalityCollars = computed(() =>
    this.activeCollars().filter((collar) => Translator.mortalityStatusShort(collar.lastPosMortStatus) === 'Dead'),
  );

  load(): void {
    this.loadedCollars.load();
    // With a local road only the collars are requested; the animal list then rests on what the
    // cache holds.
    if (!this.road.isLocal) this.loadedAnimals.load();
  }

  private withRecentReception<Item extends DashboardItemDto>(items: Item[]): Item[] {
    const limit = daysAgo(this.preferences()?.lastReceptionSmallerXDays);
    // An item heard exactly at the limit is recent, since the test for old ones is strictly less.
    return items.filter((item) => receptionTime(item) >= limit);
  }

  private withOldReception<Item extends DashboardItemDto>(items: Item[]): Item[] {
    // This limit has its own preference, so the two groups need not complement each other. With 3
    // days for recent and 7 for old, an item heard 5 days ago is in neither; with 7 and 3 it is in
    // both.
    const limit = daysAgo(this.preferences()?.lastReceptionBiggerXDays);
    return items.filter((item) => receptionTime(item) < limit);
  }
}
