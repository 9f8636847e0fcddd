/*
 * Reads and updates the user's account through the bridge or the web API. Only a read through the
 * web API reloads the page when it brings no user.
 */
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { UserDto } from '#common/records/account/user';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';

@Injectable({ providedIn: 'root' })
export class UserRestService {
  private readonly road = inject(RoadService);
  private readonly users = inject(webApi.Users);
  private readonly document = inject(DOCUMENT);

  get(): Observable<UserDto | undefined> {
    // The answer can be empty despite its type. `tap` ignores the returned value, so the empty
    // answer still reaches the subscriber while the reload begins.
    const reloadWithoutUser = (user: UserDto) => user ?? this.document.location.reload();
    return this.road.call(
      (bridge) => bridge.user.get(),
      () => this.users.getUser().pipe(tap(reloadWithoutUser)),
    );
  }

  edit(user: UserDto): Observable<UserDto> {
    return this.road.call(
      (bridge) => bridge.user.update(user),
      () => this.users.editUser(user),
    );
  }
}
