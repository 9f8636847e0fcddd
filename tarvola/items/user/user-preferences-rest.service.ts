/*
 * Reads and saves the user's preferences, through the bridge or through the account API, as the
 * road decides. The bridge gets the full preferences and the edit, while the cloud way uses the
 * edit alone and merges it into a fresh read.
 */
import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { RoadService } from '#web/core/bridge/road.service';
import { Turns } from '#web/core/requests/turns';
import { EndingService } from '#web/core/services/ending.service';
import * as userApi from '#web/rest/user/user-api';

@Injectable({ providedIn: 'root' })
export class UserPreferencesRestService {
  private readonly road = inject(RoadService);
  private readonly account = inject(userApi.AccountAndPreferences);
  private readonly ending = inject(EndingService);
  /**
   * Shared by all edits that go to the cloud, each of which takes its turn here.
   */
  private readonly changeTurns = new Turns();

  getUserPreferences(): Observable<UserPreferencesDto | undefined> {
    return this.road.call(
      (bridge) => bridge.user.getPreferences(),
      () => this.account.getUserPreferences(),
    );
  }

  /** The edit holds only what the user has changed: the rest may be another in the cloud by now. */
  setUserPreferences(preferences: UserPreferencesDto, edit: UserPreferencesDto): Observable<UserPreferencesDto> {
    return this.road.call(
      (bridge) => bridge.user.setPreferences(preferences, edit),
      () => this.changeTurns.take(0, () => this.sendEdit(edit)),
    );
  }

  private sendEdit(edit: UserPreferencesDto): Observable<UserPreferencesDto> {
    const read = () => this.account.getUserPreferences();
    // The API takes the preferences whole, so the edit is laid over what is stored now. With {a:
    // 1, b: 2} stored and {b: 3} edited, {a: 1, b: 3} is sent. Another write between the read and
    // the put would be lost.
    return this.ending
      .during(read)
      .pipe(switchMap((current) => this.account.putUserPreferences({ ...current, ...edit })));
  }
}
