import { computed, inject, Injectable } from '@angular/core';
import { noop, type Observable } from 'rxjs';
import type { ShareRole } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { RequestedShareRestService } from '#web/items/permission-requests/requested-share-rest.service';
import { ShareRestService } from '#web/items/shares/share-rest.service';
import { Translator } from '#web/shared/format/translator';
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
    this.refetchAfter(this.shares.addMultiple(target, ids, [{ email, role }]), notification);
  }

  deny(notification: ShareRequestNotification): void {
    this.refetchAfter(this.requestedShares.deny(notification.target, notification.requests), notification);
  }

  private refetchAfter(answer: Observable<unknown>, { target, requests }: ShareRequestNotification): void {
    answer.subscribe({
      complete: () => requests.forEach(({ deviceId }) => this.collections.of(target).refresh(deviceId)),
      error: noop,
    });
  }

  private notificationsOf(target: Target): ShareRequestNotification[] {
    const pending = this.collections
      .of(target)
      .entities()
      .flatMap(({ name, requestedShares }) => (requestedShares ?? []).map((request) => ({ name, request })));
    const groups = Map.groupBy(pending, ({ request }) => `${request.email}:${request.requestedRole}`);

    return [...groups.values()].map((group) => {
      const requests = group.map(({ request }) => request);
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
