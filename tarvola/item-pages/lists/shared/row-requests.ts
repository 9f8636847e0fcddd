/*
 * Connects the pending permission requests with the rows of one list. The ids to look for are
 * computed from the cached items of the kind, so they follow the cache as it loads or changes. An
 * instance must be created in an injection context, because its field and its constructor call
 * inject.
 */
import { computed, inject } from '@angular/core';
import type { ItemDto } from '#common/records/items/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { ItemService } from '#web/items/item/item.service';
import { PendingRequests } from '#web/items/permission-requests/pending-requests';
import type { ItemAction } from './item-actions.service';

/** The user's pending requests for a higher role on the rows of a list, and the two row actions that go with them. */
export class RowRequests {
  private readonly itemService = inject(ItemService);
  private readonly requests: PendingRequests;

  constructor(private readonly kind: 'collar' | 'animal') {
    const { byId } = inject(ItemEntityServices).of(kind);
    this.requests = new PendingRequests(
      () => kind,
      computed(() => [...byId().keys()]),
    );
  }

  /**
   * An arrow property, so it can be handed on as a callback without losing its instance.
   */
  readonly getRequestedShare = ({ id }: ItemDto): RequestedShareDto | undefined =>
    this.requests.pending().find(({ deviceId }) => deviceId === id);

  rowActions(upgrade: { isPossible: (row: ItemDto) => boolean; request: (row: ItemDto) => void }): ItemAction[] {
    return [
      {
        label: 'Upgrade Permission',
        matIcon: 'arrow_circle_up',
        // A pending request hides this entry and shows the one for withdrawing, so a row does not
        // offer both.
        doHide: (row) => !upgrade.isPossible(row) || this.getRequestedShare(row) !== undefined,
        onClick: upgrade.request,
      },
      {
        label: 'Withdraw Permission Request',
        matIcon: 'undo',
        color: 'warn',
        doHide: (row) => !this.getRequestedShare(row),
        onClick: (row) => {
          // Looked up again on the click, since the request may be gone by then.
          const request = this.getRequestedShare(row);
          if (request) this.itemService.confirmAndWithdrawRequestedShares(this.kind, [request]);
        },
      },
    ];
  }
}
