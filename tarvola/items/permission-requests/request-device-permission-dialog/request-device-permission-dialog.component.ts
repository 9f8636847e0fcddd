/*
 * Lets the user pick a role and ask for access to items they cannot open, or withdraw requests
 * that are still pending. Each entry of the dialog data gets its own `PendingRequests`, and their
 * signals decide what is still left to request. Sending closes this dialog and leaves the final
 * question to `PermissionRequestService`, while withdrawing goes straight to the pending requests.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatSelectModule } from '@angular/material/select';
import type { ShareRole } from '#common/records/enumerations/item';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { PendingRequests } from '../pending-requests';
import { type PermissionRequestEntry, PermissionRequestService } from '../permission-request.service';
import { requestableRoles } from '../requestable-roles';

@Component({
  selector: 'quillmark-request-device-permission',
  imports: [CardComponent, DialogActionsComponent, MatButtonModule, MatSelectModule],
  templateUrl: './request-device-permission-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RequestDevicePermissionDialogComponent extends DialogContent<readonly PermissionRequestEntry[]> {
  private readonly road = inject(RoadService);
  private readonly permissionRequests = inject(PermissionRequestService);
  protected readonly desktopService = inject(DesktopService);

  /**
   * Being offline matters only when calls run locally through the bridge; otherwise `isOnline` is
   * not consulted.
   */
  protected readonly isOffline = computed(() => this.road.isLocal && !this.desktopService.isOnline());
  protected readonly deviceIds = this.data.flatMap(({ ids }) => ids);
  /**
   * A single entry uses the word of its kind, mixed entries the general one. Collars 3 and 4 with
   * trap 3 give "Devices"; one drop-off gives "Drop Off".
   */
  protected readonly typeWord =
    (this.data.length === 1 ? ItemTypeHelper.toDeviceString(this.data[0].target) : 'Device') +
    (this.deviceIds.length > 1 ? 's' : '');
  /**
   * Device Manager is offered only if every entry is a device kind; one other kind in the mix
   * removes it for all, since a single role is sent for the whole request.
   */
  protected readonly roleOptions = requestableRoles(this.data.every(({ target }) => ItemTypeHelper.isDevice(target)));
  protected readonly requestedRole = signal<ShareRole>(this.data.at(0)?.requestedRole ?? 'DATA_MANAGER');

  // The same number can stand for a collar and for a trap, so every id stays with its own kind.
  private readonly kinds = this.data.map(
    ({ target, ids }) =>
      new PendingRequests(
        () => target,
        () => ids,
      ),
  );
  protected readonly pendingCount = computed(() => this.kinds.flatMap((kind) => kind.pending()).length);
  /**
   * Kinds with nothing left to ask for are dropped, so no empty request goes out and no empty
   * group appears in the question.
   */
  protected readonly unrequested = computed(() =>
    this.kinds
      .map(({ target, unrequestedIds }) => ({ target: target(), ids: unrequestedIds() }))
      .filter(({ ids }) => ids.length > 0),
  );

  constructor() {
    super();
    // `super()` and the field initialisers have run by now, so the signal and the service it reads
    // are ready.
    if (this.isOffline()) this.desktopService.updateNetIsOnline();
  }

  protected sendPermissionRequest(): void {
    // Read before closing, and again at the moment of sending, so requests that became pending in
    // the meantime are left out. A non-empty result also means that `data[0]` below exists.
    const entries = this.unrequested();
    if (entries.length === 0) return;
    this.close();
    const { useGenericRecipientText } = this.data[0];
    this.permissionRequests.confirmAndRequestPermissions(entries, this.requestedRole(), { useGenericRecipientText });
  }

  /**
   * Kinds without pending requests do nothing here, so calling it for all of them is harmless.
   */
  protected withdraw(): void {
    for (const kind of this.kinds) kind.withdraw();
  }
}
