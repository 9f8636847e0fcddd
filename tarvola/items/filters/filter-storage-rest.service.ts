/*
 * Reads and changes saved filters over one of two routes: each method gives RoadService a call for
 * the bridge and an equivalent REST call. The two must stay in step, with the same arguments and
 * meaning. Nothing is kept here, so a list fetched earlier doesn't show an addition, edit or
 * deletion until it is fetched again.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '#common/records/account/stored-filter';
import { RoadService } from '#web/core/bridge/road.service';
import * as userApi from '#web/rest/user/user-api';

@Injectable({ providedIn: 'root' })
export class FilterStorageRestService {
  private readonly road = inject(RoadService);
  private readonly storedFilters = inject(userApi.StoredFilters);

  get(page: FilterPage): Observable<StoredFilterDto[]> {
    return this.road.call(
      (bridge) => bridge.storedFilter.get(page),
      () => this.storedFilters.getFilters(page),
    );
  }

  add(page: FilterPage, filter: StoredFilterInputDto): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.storedFilter.add(page, filter),
      () => this.storedFilters.addFilter(page, filter),
    );
  }

  edit(id: number, filter: StoredFilterInputDto): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.storedFilter.edit(id, filter),
      () => this.storedFilters.editFilter(id, filter),
    );
  }

  delete(id: number): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.storedFilter.delete(id),
      () => this.storedFilters.deleteFilter(id),
    );
  }
}
