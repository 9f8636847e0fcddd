import { inject, Injectable } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import type { ComType, NetworkStatus } from '#common/records/enumerations/airtime';
import type { LongRangeDeviceDto } from '#common/records/items/device';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import * as webApi from '#web/rest/web/web-api';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ItemService } from '../item/item.service';
import { isAtLeastDeviceManager } from '../shares/role-tests';
import { ManageNetworkStatusDialogComponent } from './manage-network-status-dialog/manage-network-status-dialog.component';
import { describeDevices } from './network-status-data';

type AirtimeKind = 'collar' | 'trap';

/** Switches the satellite or cellular service of collars and traps on and off. */
@Injectable({ providedIn: 'root' })
export class AirtimeService {
  private readonly road = inject(RoadService);
  private readonly items = inject(webApi.Items);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly itemService = inject(ItemService);
  private readonly desktopService = inject(DesktopService);
  private readonly dialogService = inject(DialogService);

  /** A GSM service cannot be started again. */
  canActivate(device: LongRangeDeviceDto): boolean {
    return this.canChange(device, 'DEACTIVATED', ['GLOBALSTAR', 'IRIDIUM']);
  }

  canDeactivate(device: LongRangeDeviceDto): boolean {
    return this.canChange(device, 'ACTIVATED', ['GLOBALSTAR', 'IRIDIUM', 'GSM']);
  }

  canMultiManageAirtimeOfSelectedDevices(kind: AirtimeKind): boolean {
    return this.itemService
      .getTableSelected(kind)
      .some((device) => this.canActivate(device) || this.canDeactivate(device));
  }

  openModalForSingle(kind: AirtimeKind, device: LongRangeDeviceDto): void {
    this.openModal(kind, [device]);
  }

  /** For all of them, whether or not each may be changed. */
  openModalForSelected(kind: AirtimeKind): void {
    this.openModal(kind, this.itemService.getTableSelected(kind));
  }

  activate$(
    kind: AirtimeKind,
    ids: number[],
    confirmChanges = true,
    confirmAdditionalFee = false,
  ): Observable<unknown> {
    return defer(() =>
      this.road.call(
        (bridge) => bridge.item.activateDevices(kind, ids, confirmChanges, confirmAdditionalFee),
        () => this.items[kind].activateDevicesFromTarvola(ids, confirmChanges, confirmAdditionalFee),
      ),
    );
  }

  confirmActivate$(kind: AirtimeKind, ids: number[]): Observable<unknown> {
    return this.activate$(kind, ids, true, true);
  }

  deactivate$(
    kind: AirtimeKind,
    ids: number[],
    confirmChanges = false,
    confirmFeeForReactivation = false,
  ): Observable<unknown> {
    return defer(() =>
      this.road.call(
        (bridge) => bridge.item.deactivateDevices(kind, ids, confirmChanges, confirmFeeForReactivation),
        () => this.items[kind].deactivateDevicesFromTarvola(ids, confirmChanges, confirmFeeForReactivation),
      ),
    );
  }

  confirmDeactivate$(kind: AirtimeKind, ids: number[]): Observable<unknown> {
    return this.deactivate$(kind, ids, true, true);
  }

  private canChange(device: LongRangeDeviceDto, from: NetworkStatus, comTypes: readonly ComType[]): boolean {
    const isOffline = this.road.isLocal && !this.desktopService.isOnline();
    if (isOffline || device.airtimeNetworkStatusChangeRequested) return false;
    return (
      isAtLeastDeviceManager(device.role) &&
      device.networkStatus === from &&
      comTypes.some((type) => type === device.comType)
    );
  }

  private openModal(kind: AirtimeKind, devices: readonly LongRangeDeviceDto[]): void {
    this.dialogService.openWide(ManageNetworkStatusDialogComponent, {
      data: {
        ...describeDevices(devices),
        activate$: (ids) => this.activate$(kind, ids),
        confirmActivate$: (ids) => this.confirmActivate$(kind, ids),
        deactivate$: (ids) => this.deactivate$(kind, ids),
        confirmDeactivate$: (ids) => this.confirmDeactivate$(kind, ids),
      },
      config: { disableClose: true },
      afterConfirm: () => devices.forEach(({ id }) => this.itemEntityServices[kind].refresh(id)),
    });
  }
}
