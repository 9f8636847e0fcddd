/*
 * Sends changes of shares by one of two roads: the desktop bridge or the HTTP API. Both are handed
 * to RoadService as functions, so a request is not even built until its road is taken. On the HTTP
 * road, groups and single items have different endpoints, hence the isGroup test. Asking questions
 * and updating the cache are left to the caller.
 */
import { inject, Injectable } from '@angular/core';
import { type Observable, toArray } from 'rxjs';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { RoadService } from '#web/core/bridge/road.service';
import { RequestSeries } from '#web/core/requests/request-series';
import * as userApi from '#web/rest/user/user-api';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { groupClient } from '../item/group-client';

export type SingleTarget = Exclude<ItemTarget, GroupTarget>;

/**
 * All ids share one and the same array: ids 1 and 2 give `{ 1: shares, 2: shares }`. An id listed
 * twice ends up as one key.
 */
const sharesById = (ids: readonly number[], shares: ShareDto[]) => Object.fromEntries(ids.map((id) => [id, shares]));

@Injectable({ providedIn: 'root' })
export class ShareRestService {
  private readonly road = inject(RoadService);
  private readonly items = inject(userApi.Items);
  private readonly series = inject(RequestSeries);

  add(type: ItemTarget, id: number, shares: ShareDto[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.share.add(type, id, shares),
      () =>
        ItemTypeHelper.isGroup(type)
          ? groupClient(this.items, type).addGroupShares(id, shares)
          : this.items[type].addObjectShares(id, shares),
    );
  }

  update(type: ItemTarget, id: number, shares: ShareDto[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.share.update(type, id, shares),
      () =>
        ItemTypeHelper.isGroup(type)
          ? groupClient(this.items, type).updateGroupShares(id, shares)
          : this.items[type].updateObjectShares(id, shares),
    );
  }

  /** With `keepAccess`, a user who leaves a group keeps its members. */
  delete(type: ItemTarget, id: number, shares: ShareDto[], keepAccess?: boolean): Observable<unknown> {
    // The HTTP endpoint takes the opposite flag, removeAccess. Leaving keepAccess out therefore
    // sends true, and the user loses the group's members too. For a single item the HTTP road
    // ignores the flag.
    return this.road.call(
      (bridge) => bridge.share.delete(type, id, shares, keepAccess),
      () =>
        ItemTypeHelper.isGroup(type)
          ? groupClient(this.items, type).deleteGroupShares(id, shares, !keepAccess)
          : this.items[type].deleteObjectShares(id, shares),
    );
  }

  addMultiple(type: SingleTarget, ids: readonly number[], shares: ShareDto[]): Observable<unknown> {
    // The bridge takes one id per call, so the ids go out as a series, while HTTP sends them in
    // one request. toArray turns the series into a single emission after the last answer, so that
    // callers see one result on either road.
    return this.road.call(
      (bridge) => this.series.send(ids, (id) => bridge.share.add(type, id, shares)).pipe(toArray()),
      () => this.items[type].addSharesToMultipleObjects(sharesById(ids, shares)),
    );
  }

  multiDelete(type: SingleTarget, ids: readonly number[], share: ShareDto): Observable<unknown> {
    // toReversed makes a copy, as the caller's list is readonly. Here the bridge works from the
    // last id to the first.
    return this.road.call(
      (bridge) => this.series.send(ids.toReversed(), (id) => bridge.share.delete(type, id, [share])).pipe(toArray()),
      () => this.items[type].deleteSharesForMultipleObjects(sharesById(ids, [share])),
    );
  }
}
