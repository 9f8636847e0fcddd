/*
 * Collects device numbers from the entry form, has the import service add them, and offers to ask
 * the owners for the devices that were refused. The outcomes live in the shared service, and the
 * ids to request, the check for full access and the pending requests are all derived from them.
 * Sending a permission request closes this dialog and hands over to the confirmation of the
 * request service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, type OnDestroy, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatSelectModule } from '@angular/material/select';
import { Router } from '@angular/router';
import type { ShareRole } from '#common/records/enumerations/item';
import { HelpService } from '#web/core/services/help.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { PendingRequests } from '../../permission-requests/pending-requests';
import { PermissionRequestService } from '../../permission-requests/permission-request.service';
import { requestableRoles } from '../../permission-requests/requestable-roles';
import { CollarImportService, type DeviceImportStatus, type SuppliedDevice } from '../collar-import.service';
import { DeviceEntryComponent } from '../device-entry/device-entry.component';

/**
 * Typed as a full record, so a status added to the import service does not compile until it has a
 * label here.
 */
const outcomeLabels: Record<DeviceImportStatus, string> = {
  REQUEST_PERMISSION: 'No Access',
  ALREADY_ADDED: 'Access',
  NOT_A_COLLAR: 'Not a Collar',
  NOT_A_TRAP: 'Not a Trap',
};

/** Adds collars or traps to the user's account, and asks the owners for those that belong to somebody else. */
@Component({
  selector: 'quillmark-create-collar',
  imports: [CardComponent, DeviceEntryComponent, DialogActionsComponent, MatButtonModule, MatSelectModule],
  templateUrl: './create-collar-dialog.component.html',
  styleUrl: './create-collar-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateCollarDialogComponent extends DialogContent<{ type: 'collar' | 'trap' }> implements OnDestroy {
  private readonly permissionRequests = inject(PermissionRequestService);
  /**
   * Gathers what was supplied while the dialog is open. An id entered twice keeps one entry, with
   * the link details of the later entry.
   */
  private readonly devices = new Map<number, SuppliedDevice>();
  protected readonly importService = inject(CollarImportService);
  protected readonly help = inject(HelpService);

  /**
   * Read once from the snapshot when the dialog is created; it is null when the address has no
   * such parameter.
   */
  protected readonly noAccessToCollarId =
    inject(Router).routerState.snapshot.root.queryParamMap.get('noAccessToCollarId');
  protected readonly title = `Request Device Permission${this.noAccessToCollarId ? ` for Collar ${this.noAccessToCollarId}` : ''}`;
  protected readonly entryLabel = `${ItemTypeHelper.toDeviceString(this.data.type)} IDs`;
  protected readonly outcomeLabels = outcomeLabels;
  protected readonly roleOptions = requestableRoles(true);
  protected readonly requestedRole = signal<ShareRole>('DATA_MANAGER');
  protected readonly showMoreDetails = signal(false);

  protected readonly outcomes = this.importService.outcomes;
  /**
   * The devices that exist for somebody else or for nobody yet; both kinds of refusal share this
   * status.
   */
  protected readonly foreignIds = computed(() =>
    this.outcomes()
      .filter(({ status }) => status === 'REQUEST_PERMISSION')
      .map(({ device }) => device.id),
  );
  /**
   * The length check matters because every() is true for an empty list, which would claim full
   * access before anything was added.
   */
  protected readonly hasAllPermissions = computed(
    () => this.outcomes().length > 0 && this.outcomes().every(({ status }) => status === 'ALREADY_ADDED'),
  );
  /**
   * Receives a function and a signal instead of plain values, so it can read the ids of a later
   * batch as well.
   */
  protected readonly requests = new PendingRequests(() => this.data.type, this.foreignIds);

  ngOnDestroy(): void {
    // The import service is provided in root and outlives the dialog; without this the next dialog
    // would open with the old outcomes.
    this.importService.clear();
  }

  /**
   * Each batch replaces the outcomes of the one before, so the whole collection is sent again.
   * After 101 and then 102, the second batch holds both, and the list covers both.
   */
  protected supply(devices: readonly SuppliedDevice[]): void {
    for (const device of devices) this.devices.set(device.id, device);
    this.importService.addDevices(this.data.type, [...this.devices.values()]);
  }

  protected sendPermissionRequest(): void {
    // Taken before the dialog closes, because its destruction empties the outcomes from which the
    // foreign ids are derived.
    const ids = this.requests.unrequestedIds();
    if (ids.length === 0) return;
    this.close();
    this.permissionRequests.confirmAndRequestPermissions([{ target: this.data.type, ids }], this.requestedRole(), {
      useGenericRecipientText: true,
    });
  }
}
