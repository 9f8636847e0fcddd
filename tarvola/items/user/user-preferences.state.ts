import { Injectable, signal } from '@angular/core';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { memberOf } from '#web/shared/objects/member-of';

const defaults: UserPreferencesDto = {
  scaleBar: true,
  showTracks: true,
  tracksArrows: true,
  positionsClustering: true,
  oldestMarkerIcon: 1,
  oldestMarkerColor: '00ff00',
  newestMarkerIcon: 1,
  newestMarkerColor: 'ff0000',
  positionsPrecision: 3,
  mapProvider: 0,
  detailPositionCount: 100,
  unit: 'p',
  amount: 10,
};

@Injectable({ providedIn: 'root' })
export class UserPreferencesState {
  private readonly current = signal<UserPreferencesDto | undefined>(undefined);

  /** Nothing until the first load. */
  readonly userPreferences = this.current.asReadonly();

  /** Fills in the defaults, also in the caller's record. */
  set(received: UserPreferencesDto | null | undefined): UserPreferencesDto {
    const preferences = received ?? {};
    const missing = Object.entries(defaults).filter(([name]) => memberOf(preferences, name) == null);
    Object.assign(preferences, Object.fromEntries(missing));
    this.current.set({ ...preferences });
    return preferences;
  }
}
