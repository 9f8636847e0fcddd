/*
 * Fetches the positions of animals and devices. Lists, portions and counts are passed on to the
 * event requests under the type 'Position', while the tracks for the map are asked for here. For
 * those the road service is handed two ways: the one over the bridge splits the request into parts
 * and joins the answers, and the one over the web API sends it whole.
 */
import { inject, Injectable } from '@angular/core';
import { concatMap, from, map, type Observable, of, toArray } from 'rxjs';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';
import { EventRestService } from '../events/event-rest.service';
import { type ItemIds, requestFor } from '../events/request-for';
import { mapRequestParts } from './map-request-parts';

@Injectable({ providedIn: 'root' })
export class PositionRestService {
  private readonly road = inject(RoadService);
  private readonly events = inject(EventRestService);
  private readonly positions = inject(webApi.GPSPositions);

  get(kind: ItemTarget, ids: ItemIds, request: EventRequestDto): Observable<PositionDto[]> {
    return this.events.get('Position', kind, ids, request);
  }

  portions(kind: ItemTarget, ids: ItemIds, request: EventRequestDto): AsyncGenerator<PositionDto[]> {
    return this.events.portions('Position', kind, ids, request);
  }

  count(kind: ItemTarget, ids: ItemIds, request: EventRequestDto): Observable<number> {
    return this.events.count('Position', kind, ids, request);
  }

  /** The request names its items itself, as `animalIds` or `deviceIds`. */
  getMapPositions(kind: ItemTarget, filter: EventRequestDto): Observable<MapPositionsDto[]> {
    const byAnimal = kind === 'animal';
    const idField = byAnimal ? 'animalIds' : 'deviceIds';
    const request = requestFor(kind, filter[idField], filter);
    // Without a request there is nothing to ask for, so the caller gets an empty list and neither
    // way is tried.
    if (!request) return of([]);
    // On the bridge one part follows the other, so the joined list keeps the order of the parts.
    // toArray gives nothing out before the last answer is in, and a part that fails makes the
    // whole load fail.
    return this.road.call(
      (bridge) =>
        from(mapRequestParts(request, idField)).pipe(
          concatMap((part) => bridge.mapPosition[byAnimal ? 'getByAnimal' : 'getByCollar'](part)),
          toArray(),
          map((answers) => answers.flat()),
        ),
      () => this.positions[byAnimal ? 'getMapPositionsByAnimals' : 'getMapPositions'](request),
    );
  }
}
