import { Injectable, signal } from '@angular/core';
import { loadedPreferenceDefaults, type UserPreferencesDto } from '#common/records/account/preferences';
import { memberOf } from '#web/shared/objects/member-of';

@Injectable({ providedIn: 'root' })
export class UserPreferencesState {
  private readonly current = signal<UserPreferencesDto | undefined>(undefined);

  /** Nothing until the first load. */
  readonly userPreferences = this.current.asReadonly();

  /** Fills in the defaults, also in the caller's record. */
  set(received: UserPreferencesDto | null | undefined): UserPreferencesDto {
    const preferences = received ?? {};
    const missing = Object.entries(loadedPreferenceDefaults).filter(([name]) => memberOf(preferences, name) == null);
    Object.assign(preferences, Object.fromEntries(missing));
    this.current.set({ ...preferences });
    return preferences;
  }
}
