import { computed, inject, Injectable, Injector, signal } from '@angular/core';
import { map, type Observable, of, switchMap, tap } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserDto } from '#common/records/account/user';
import { runNow } from '#web/core/requests/run-now';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { TimeService } from '#web/shared/dates/time.service';
import { StoredDatatableFiltersService } from '../filters/stored-datatable-filters.service';
import { UserPreferencesRestService } from './user-preferences-rest.service';
import { UserPreferencesState } from './user-preferences.state';
import { UserRestService } from './user-rest.service';

export const dashboardPreferencesKey = 'dashboard-preferences';

/** The signed-in user's account and preferences. */
@Injectable({ providedIn: 'root' })
export class UserService {
  private readonly userTransport = inject(UserRestService);
  private readonly preferencesTransport = inject(UserPreferencesRestService);
  private readonly preferencesState = inject(UserPreferencesState);
  private readonly localStorageService = inject(LocalStorageService);
  private readonly timeService = inject(TimeService);
  private readonly injector = inject(Injector);

  readonly user = signal<UserDto | undefined>(undefined);
  readonly email = computed(() => this.user()?.email);
  readonly userPreferences = this.preferencesState.userPreferences;

  load(): void {
    runNow(this.preferencesTransport.getUserPreferences().pipe(tap((loaded) => this.takePreferences(loaded))));
    runNow(this.userTransport.get().pipe(tap((user) => this.user.set(user))));
    this.timeService.setUserPreferences(this.userPreferences);
  }

  updateUser(changes: Partial<UserDto>): Observable<UserDto> {
    return runNow(
      loadedOr(this.user(), () => this.userTransport.get()).pipe(
        switchMap((user) => {
          if (!user) throw new Error('No user is signed in.');
          return this.userTransport.edit({ ...user, ...changes });
        }),
        tap((user) => this.user.set(user)),
      ),
    );
  }

  updatePreferences(changes: UserPreferencesDto): Observable<UserPreferencesDto> {
    return runNow(
      loadedOr(this.userPreferences(), () => this.preferencesTransport.getUserPreferences()).pipe(
        switchMap((preferences) =>
          this.preferencesTransport.setUserPreferences({ ...preferences, ...changes }, preferences),
        ),
        map((stored) => this.preferencesState.set(stored)),
        tap(() => {
          // Not injected up front: the service starts loading as soon as it exists.
          const storedFilters = this.injector.get(StoredDatatableFiltersService);
          storedFilters.loadFilters('COLLARS');
          storedFilters.loadFilters('ANIMALS');
        }),
      ),
    );
  }

  private takePreferences(loaded: UserPreferencesDto | undefined): void {
    const preferences = this.preferencesState.set(loaded);
    if (!this.localStorageService.get(dashboardPreferencesKey)) {
      this.localStorageService.set(dashboardPreferencesKey, preferences);
    }
  }
}

/** Both records are written whole: a change made before they have arrived must not wipe their other fields. */
function loadedOr<Dto>(loaded: Dto | undefined, read: () => Observable<Dto | undefined>): Observable<Dto | undefined> {
  return loaded ? of(loaded) : read();
}
