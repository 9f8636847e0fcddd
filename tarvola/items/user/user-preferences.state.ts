/*
 * Holds the preferences that the application currently uses. They come from `load` or are handed
 * in through `set`, and both ways fill in the defaults, so readers find either nothing yet or a
 * record with its defaults.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { loadedPreferenceDefaults, type UserPreferencesDto } from '#common/records/account/preferences';
import { reloadable } from '#web/core/requests/reloadable';
import { memberOf } from '#web/shared/objects/member-of';
import { UserPreferencesRestService } from './user-preferences-rest.service';

type Preferences = UserPreferencesDto | undefined;

@Injectable({ providedIn: 'root' })
export class UserPreferencesState {
  private readonly transport = inject(UserPreferencesRestService);
  private readonly current = reloadable<Preferences>(
    () => this.transport.getUserPreferences().pipe(map(withDefaults)),
    undefined,
  );

  /** Nothing until the first load. */
  readonly userPreferences = this.current.asReadonly();

  load(): Observable<Preferences> {
    return this.current.load();
  }

  /**
   * Passing undefined does not empty the state: it leaves the bare defaults.
   */
  set(received: Preferences): void {
    this.current.set(withDefaults(received));
  }
}

function withDefaults(received: UserPreferencesDto | null | undefined): UserPreferencesDto {
  const preferences = received ?? {};
  // Null counts as missing just like an absent field, but false, 0 and an empty text are choices
  // and stay.
  const missing = Object.entries(loadedPreferenceDefaults).filter(([name]) => memberOf(preferences, name) == null);
  // The defaults must come last, or a null in the received record would overwrite them.
  return { ...preferences, ...Object.fromEntries(missing) };
}
