/*
 * Turns the requested shares of cached collars and animals into one notification for each kind,
 * person and role, and sends the user's answer. The list is computed from the entity caches and
 * not kept here. `accept` and `deny` therefore remove nothing themselves: they send the answer and
 * refetch the items concerned, and a notification goes away once the refreshed items no longer
 * carry an answerable request.
 */
import { computed, inject, Injectable } from '@angular/core';
import { finalize, type Observable } from 'rxjs';
import type { ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { runNow } from '#web/core/requests/run-now';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { RequestedShareRestService } from '#web/items/permission-requests/requested-share-rest.service';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import { ShareRestService } from '#web/items/shares/share-rest.service';
import { Translator } from '#web/shared/format/translator';
import { isHigherRole } from '#web/shared/roles/share-roles';
import { describeItems } from './describe-items';

type Target = 'collar' | 'animal';

/** All that one person asks for with one role on items of one kind. */
export interface ShareRequestNotification {
  target: Target;
  requestedRole?: ShareRole;
  email: string;
  requests: RequestedShareDto[];
  message: string;
}

/**
 * The requests that the user can answer by giving the role. Who has it already, or a higher one, would only lose by that. Only
 * managers give roles, and none above their own.
 */
function answerableRequests({ role: ownRole, shares, requestedShares }: ItemDto): RequestedShareDto[] {
  return (requestedShares ?? []).filter(({ email, requestedRole }) => {
    // A share with a lower role does not settle the request: someone who has Data Manager and asks
    // for Device Manager stays listed, but is left out when asking for Reader.
    const isGiven = shares?.some((share) => share.email === email && !isHigherRole(requestedRole, share.role));
    // An item that states no role of the user's own passes. Otherwise a Data Manager can answer a
    // request for Reader or Data Manager, but not one for Device Manager.
    const canGive = !ownRole || (isAtLeastDataManager(ownRole) && !isHigherRole(requestedRole, ownRole));
    return canGive && !isGiven;
  });
}

/** The permission requests that wait for the user's answer. */
@Injectable({ providedIn: 'root' })
export class ShareRequestNotificationService {
  private readonly collections = inject(ItemEntityServices);
  private readonly shares = inject(ShareRestService);
  private readonly requestedShares = inject(RequestedShareRestService);

  readonly notifications = computed(() => [...this.notificationsOf('collar'), ...this.notificationsOf('animal')]);

  accept(notification: ShareRequestNotification): void {
    const { target, requests, email, requestedRole: role } = notification;
    const ids = requests.map(({ deviceId }) => deviceId);
    // One call covers all items of the notification, which works because its requests share the
    // same e-mail and role.
    this.refetchAfter(this.shares.addMultiple(target, ids, [{ email, role }]), notification);
  }

  deny(notification: ShareRequestNotification): void {
    this.refetchAfter(this.requestedShares.deny(notification.target, notification.requests), notification);
  }

  /** Also after a failure: some of the requests can have been answered. */
  private refetchAfter(answer: Observable<unknown>, { target, requests }: ShareRequestNotification): void {
    const refetch = () => requests.forEach(({ deviceId }) => this.collections.of(target).refresh(deviceId));
    // `finalize` runs on completion and on error alike, so the refetch does not depend on how the
    // answer ended.
    runNow(answer.pipe(finalize(refetch)));
  }

  private notificationsOf(target: Target): ShareRequestNotification[] {
    // Each request is paired with the name of its item, because the animal texts need the name and
    // the request has only the device id.
    const pending = this.collections
      .of(target)
      .entities()
      .flatMap((item) => answerableRequests(item).map((request) => ({ name: item.name, request })));
    // `Map.groupBy` keeps the order of first appearance. Requests for 5, 7 and 9, where 5 and 9
    // ask for the same role, give the groups [5, 9] and [7].
    const groups = Map.groupBy(pending, ({ request }) => `${request.email}:${request.requestedRole}`);

    return [...groups.values()].map((group) => {
      const requests = group.map(({ request }) => request);
      // A group has at least one request and its members agree in e-mail and role, so the first
      // speaks for all.
      const { email = '', requestedRole } = requests[0];
      const items =
        target === 'collar'
          ? describeItems.collars(requests.map(({ deviceId }) => deviceId))
          : describeItems.animals(group.map(({ name, request }) => name || `ID ${request.deviceId}`));
      const message = `${email} requested ${Translator.role(requestedRole)} role for ${items}.`;
      return { target, email, requestedRole, requests, message };
    });
  }
}
