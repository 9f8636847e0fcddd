import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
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

  setUserPreferences(preferences: UserPreferencesDto): Observable<UserPreferencesDto> {
    return this.road.call(
      (bridge) => bridge.user.setPreferences(preferences),
      () => this.changeTurns.take(0, () => this.account.putUserPreferences(preferences)),
    );
  }
}
