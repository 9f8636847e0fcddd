import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { preferenceSettings, type UserPreferencesDto } from '#common/records/account/preferences';
import { withEdits } from '#common/records/edits';
import { RoadService } from '#web/core/bridge/road.service';
import { Turns } from '#web/core/requests/turns';
import * as userApi from '#web/rest/user/user-api';

@Injectable({ providedIn: 'root' })
export class UserPreferencesRestService {
  private readonly road = inject(RoadService);
  private readonly account = inject(userApi.AccountAndPreferences);
  private readonly changeTurns = new Turns();

  getUserPreferences(): Observable<UserPreferencesDto | undefined> {
    return this.road.call(
      (bridge) => bridge.user.getPreferences(),
      () => this.account.getUserPreferences(),
    );
  }

  /** The user may have changed others of the former preferences, here or on another computer. */
  setUserPreferences(preferences: UserPreferencesDto, former: UserPreferencesDto = {}): Observable<UserPreferencesDto> {
    // A new user has no record yet.
    const merge = (current: UserPreferencesDto | null) =>
      withEdits(current ?? {}, former, preferences, preferenceSettings);
    return this.road.call(
      (bridge) => bridge.user.setPreferences(preferences, former),
      () =>
        this.changeTurns.take(0, () =>
          this.account
            .getUserPreferences()
            .pipe(switchMap((current) => this.account.putUserPreferences(merge(current)))),
        ),
    );
  }
}
