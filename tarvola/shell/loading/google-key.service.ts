/*
 * Gets the key from the desktop shell if there is one and otherwise over HTTP, then passes it
 * through substituteMapKey.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { substituteMapKey } from '#common/map-key';
import type { MapKeyDto } from '#common/records/account/map-identity';
import { RoadService } from '#web/core/bridge/road.service';

/** Fetches the map provider's key, which no build contains. */
@Injectable({ providedIn: 'root' })
export class GoogleKeyService {
  private readonly road = inject(RoadService);
  private readonly http = inject(HttpClient);

  request(): Observable<MapKeyDto> {
    // A phone takes the HTTP way too. Each subscription to that observable sends a new request.
    return this.road.desktop?.app.gmak() ?? this.http.get<MapKeyDto>('/web/gmak');
  }

  getKey(): Observable<string> {
    return this.request().pipe(map(({ k }) => substituteMapKey(k)));
  }
}
