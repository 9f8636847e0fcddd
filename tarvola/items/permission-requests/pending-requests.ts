/*
 * Keeps a live list of the pending requests for one kind and splits the given ids into those with
 * a request and those without. The constructor turns the kind into a stream of answers, which the
 * computed signals narrow to the ids. Instances must be created in an injection context, because
 * `inject`, `toObservable` and `toSignal` rely on one.
 */
import { computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { runNow } from '#web/core/requests/run-now';
import { RequestedShareRestService } from './requested-share-rest.service';

/** Follows the user's pending requests for some items of one kind, for as long as the creating component lives. */
export class PendingRequests {
  private readonly transport = inject(RequestedShareRestService);
  private readonly ofKind: Signal<RequestedShareDto[]>;

  readonly pending = computed(() => this.ofKind().filter(({ deviceId }) => this.ids().includes(deviceId)));
  readonly unrequestedIds = computed(() =>
    this.ids().filter((id) => !this.pending().some(({ deviceId }) => deviceId === id)),
  );

  constructor(
    readonly target: () => ItemTarget,
    private readonly ids: () => readonly number[],
  ) {
    // A change of kind drops the previous stream. Until the first answer the list is empty, so all
    // ids count as unrequested.
    const ofKind = toObservable(computed(target)).pipe(switchMap((kind) => this.transport.get(kind)));
    this.ofKind = toSignal(ofKind, { initialValue: [] });
  }

  withdraw(): void {
    if (this.pending().length > 0) runNow(this.transport.withdraw(this.target(), this.pending()));
  }
}
