/*
 * Loads the signed-in user's account and preferences and saves changes to them. A change to the
 * preferences first becomes the chosen state, which `latestPreferences` shows at once, and moves
 * to the shared state when the answer arrives. If several changes overlap, only the answer to the
 * last one counts. A change to the account is shown only after it has been stored.
 */
import { computed, inject, Injectable, Injector, signal } from '@angular/core';
import { type Observable, of, switchMap, tap } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserDto } from '#common/records/account/user';
import { reloadable } from '#web/core/requests/reloadable';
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

  readonly user = reloadable<UserDto | undefined>(() => this.userTransport.get(), undefined);
  readonly email = computed(() => this.user()?.email);
  readonly userPreferences = this.preferencesState.userPreferences;
  /** What the user has chosen last, while it is on its way. The next choice builds on it, and no older answer is shown. */
  private readonly chosenPreferences = signal<UserPreferencesDto | undefined>(undefined);
  /** With what is still on its way. */
  readonly latestPreferences = computed(() => this.chosenPreferences() ?? this.userPreferences());

  load(): void {
    this.loadPreferences();
    this.user.load();
    // Hands over the signal, not its value, so it does not matter that the preferences may still
    // be loading.
    this.timeService.setUserPreferences(this.userPreferences);
  }

  updateUser(changes: Partial<UserDto>): Observable<UserDto> {
    return runNow(
      loadedOr(this.user(), () => this.userTransport.get()).pipe(
        switchMap((user) => {
          // Without this check an empty read would send a user made of the changes alone.
          if (!user) throw new Error('No user is signed in.');
          return this.userTransport.edit({ ...user, ...changes });
        }),
        tap((user) => this.user.set(user)),
      ),
    );
  }

  /** Takes only what the user has changed. */
  updatePreferences(changes: UserPreferencesDto): Observable<UserPreferencesDto> {
    // Builds on a choice that is still being saved. If {b: 2} is under way on top of {a: 1}, a
    // change {c: 3} makes the choice {a: 1, b: 2, c: 3}, but only {c: 3} goes along as the edit.
    return runNow(
      loadedOr(this.latestPreferences(), () => this.preferencesTransport.getUserPreferences()).pipe(
        switchMap((preferences) => this.savePreferences({ ...preferences, ...changes }, changes)),
        tap(() => {
          // Not injected up front: the service starts loading as soon as it exists.
          const storedFilters = this.injector.get(StoredDatatableFiltersService);
          // Runs only after a successful save, so the filters are loaded with the new preferences
          // in place.
          storedFilters.loadFilters('COLLARS');
          storedFilters.loadFilters('ANIMALS');
        }),
      ),
    );
  }

  private savePreferences(chosen: UserPreferencesDto, changes: UserPreferencesDto): Observable<UserPreferencesDto> {
    // Set before the request goes out, so that a further change already finds this one.
    this.chosenPreferences.set(chosen);
    const ifLatest = (then: () => void) => {
      // Compares the object itself, not its contents. Each change makes a new object, so an
      // earlier answer finds a later choice here and leaves it alone.
      if (this.chosenPreferences() !== chosen) return;
      this.chosenPreferences.set(undefined);
      then();
    };
    return this.preferencesTransport.setUserPreferences(chosen, changes).pipe(
      tap({
        next: (stored) => ifLatest(() => this.preferencesState.set(stored)),
        // The choice is given up and the stored preferences are read again. The error still
        // reaches the caller, since `tap` does not catch it.
        error: () => ifLatest(() => this.loadPreferences()),
      }),
    );
  }

  private loadPreferences(): void {
    const keepFirst = (preferences: UserPreferencesDto | undefined) => {
      // Writes only while the key has no value, so later loads, including the one after a failed
      // save, keep what is there.
      if (!this.localStorageService.get(dashboardPreferencesKey)) {
        this.localStorageService.set(dashboardPreferencesKey, preferences);
      }
    };
    runNow(this.preferencesState.load().pipe(tap(keepFirst)));
  }
}

/** Both records are written whole: a change made before they have arrived must not wipe their other fields. */
function loadedOr<Dto>(loaded: Dto | undefined, read: () => Observable<Dto | undefined>): Observable<Dto | undefined> {
  // Reads only when nothing is loaded yet. The read itself may also give undefined, which the
  // callers must expect.
  return loaded ? of(loaded) : read();
}
