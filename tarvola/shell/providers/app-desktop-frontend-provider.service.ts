/*
 * Gives the pages behind the `DesktopFrontendProviderService` interface one place from which to
 * reach the application. Most members pass a signal or a call on to a single service, and the data
 * stays there. What is decided here is small: which filter and page fit a type of device data,
 * which deployment dialog to open, and when to load the code of a dialog.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import type { Observable } from 'rxjs';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import type { DeploymentDto } from '#common/records/items/deployment';
import { isWarning, readDataWarning } from '#web/core/bridge/error-texts';
import type { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import type { RemoteCommandModalData } from '#web/core/desktop/remote-command-modal-data';
import { AppInfoService } from '#web/core/services/app-info.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { DataChangesService } from '#web/items/cache/data-changes.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { ItemService } from '#web/items/item/item.service';
import { PositionRestService } from '#web/items/positions/position-rest.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { UserService } from '#web/items/user/user.service';
import { WildlifeEventUpload } from '#web/rest/upload-collector/upload-collector-api';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { filterStateKey } from '#web/table/filters/filter-values';
import { AppLoadService } from '../loading/app-load.service';

/** What the device and motion pages get from the rest of the application. */
@Injectable({ providedIn: 'root' })
export class AppDesktopFrontendProviderService implements DesktopFrontendProviderService {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly dialogService = inject(DialogService);
  private readonly appInfo = inject(AppInfoService);
  private readonly sessionStorageService = inject(SessionStorageService);
  private readonly collections = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly itemService = inject(ItemService);
  private readonly deploymentService = inject(DeploymentService);
  private readonly deviceData = inject(DeviceDataService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly positions = inject(PositionRestService);
  private readonly uploadCollector = inject(WildlifeEventUpload);

  readonly isAdmin: boolean = false;
  /**
   * Field initialisers run from top to bottom, so the injected services above must stay above the
   * fields that read from them.
   */
  readonly desktopVersion = this.appInfo.desktopVersion;
  readonly isDevelop = this.appInfo.isDevelop;
  readonly isMac = this.appInfo.isMac;
  readonly isMobile = this.appInfo.isMobile;

  readonly assignAnimalSignal = this.deploymentService.assignAnimalSignal;
  readonly collarEntities = this.collections.collar.entities;
  /**
   * `toObservable` needs an injection context, which a field initialiser has and a later method
   * call does not. It emits through an effect, so subscribers see the settled value and not each
   * step in between.
   */
  readonly collarEntities$ = toObservable(this.collarEntities);
  readonly dropOffEntities = this.collections.dropOff.entities;
  readonly userPreferences = inject(UserService).userPreferences;

  readonly deviceTypes = this.deviceData.deviceTypes;
  readonly parameters = this.deviceData.parameters;
  readonly parameterCategories = this.deviceData.parameterCategories;
  readonly parameterSubsystems = this.deviceData.parameterSubsystems;
  /**
   * Bound because the function is handed out on its own: called through this object, `this` would
   * otherwise be the provider and not the device data service.
   */
  readonly videoFormats = this.deviceData.videoFormats.bind(this.deviceData);
  readonly photoFormats = this.deviceData.photoFormats.bind(this.deviceData);

  readonly readDataWarning = readDataWarning;
  readonly isWarning = isWarning;

  /** Taken on first use: the services that it starts depend on this provider. */
  private get loadService(): AppLoadService {
    // Injected as a field, it would be requested while this provider is still being built, and
    // Angular would report a circular dependency.
    return this.injector.get(AppLoadService);
  }

  loadMap(): void {
    this.loadService.loadMap();
  }

  reload(): void {
    // `void` marks that nobody waits for the reload, so a caller cannot tell from the return when
    // it has finished.
    void this.loadService.reload();
  }

  refreshCollars(): void {
    this.collections.collar.getAll();
  }

  showNewEvents(): void {
    this.changes.eventsStored();
  }

  getAnimalNameByCollarId(collarId: number): string | undefined {
    return this.itemService.getCurrentAnimalNameOfCollarId(collarId);
  }

  assignAnimal(collarId: number, deployment?: DeploymentDto): void {
    // With a deployment the dialog edits it; without one it assigns an animal to the collar.
    this.deploymentService.animalDeploymentModal({ collarId, deployment, type: deployment ? 'edit' : 'assignAnimal' });
  }

  treeSelectedCollars(): number[] {
    return this.treeSelection.selectedIdsFor('collar');
  }

  treeSetSelection(ids: readonly number[]): void {
    this.treeSelection.setSelection(ids);
  }

  onViewData(collarId: number, dataType: DeviceDataType, hours: number): void {
    const type = EventTypeHelper.fromDeviceData(dataType);
    // A data type with no matching event type ends here, before the filter, the selection or the
    // page has changed.
    if (!type) return;
    // Positions have a page and a filter name of their own, while the other types share the
    // `/events/` path.
    const isPosition = type === 'Position';
    // Stored before the navigation, so that the filter is in place when the target page opens. For
    // positions of the last 24 hours the key is made from 'positions_tarvola' and the value is 24
    // with unit 'h'. Spreading `false` adds nothing, so the system log entry appears for
    // `CollarLog` alone.
    this.sessionStorageService.set(filterStateKey(`${isPosition ? 'positions' : type}_tarvola`), {
      'Download Time': { mode: 'recent', recent: { value: hours, unit: 'h' } },
      ...(type === 'CollarLog' && { 'Show System Log': true }),
    });
    // Also done ahead of the navigation, so the page does not open with the previous selection.
    this.treeSelection.selectSingleCollar(collarId);
    void this.router.navigateByUrl(isPosition ? '/positions' : `/events/${EventTypeHelper.toHyphenString(type)}`);
  }

  async openDropOffInfoModal(dropOffId: number): Promise<void> {
    const data = this.collections.dropOff.byId().get(dropOffId);
    // An id that is not in the cache opens nothing, and the dialog's code is not loaded for it
    // either.
    if (!data) return;
    // Imported at the time of use, which keeps the dialog out of the code loaded at the start. The
    // dialog therefore opens a moment after the call.
    const { DropoffStringComponent } =
      await import('#web/item-pages/details/drop-off-string/drop-off-string.component');
    this.dialogService.open(DropoffStringComponent, { data });
  }

  openRequestDevicePermissionModal(requests: readonly { target: ItemTarget; ids: readonly number[] }[]): void {
    // Each request is copied with the extra flag, so the caller's objects stay as they were.
    this.itemService.openRequestDevicePermissionModal(
      requests.map((request) => ({ ...request, useGenericRecipientText: true })),
    );
  }

  async openMapModal({ id }: { id: number }, afterUTC?: string, beforeUTC?: string): Promise<void> {
    const { MapModalComponent } = await import('#web/map-pages/map-modal/map-modal.component');
    // The type is fixed, so `id` must be that of a collar. Bounds that are left out are handed on
    // as undefined.
    this.dialogService.openWide(MapModalComponent, { data: { id, type: 'collar', afterUTC, beforeUTC } });
  }

  async openRemoteCommandModal(data: RemoteCommandModalData): Promise<void> {
    const { CustomerRemoteCommandModalComponent } =
      await import('#web/remote-commands/dialog/customer-modal/customer-remote-command-modal.component');
    // `remote: false` stands after the spread and so wins over any value that `data` brings along.
    this.dialogService.openWiderTall(CustomerRemoteCommandModalComponent, {
      data: { ...data, remote: false },
    });
  }

  getMapPositions(kind: ItemTarget, request: EventRequestDto): Observable<MapPositionsDto[]> {
    return this.positions.getMapPositions(kind, request);
  }

  uploadPositions(gpsPositions: readonly Partial<PositionDto>[]): Observable<unknown> {
    // The positions are wrapped in an object under their own key, the form in which the upload
    // takes them, and the caller gets the observable to subscribe to.
    return this.uploadCollector.customerWildlifeEventUpload({ gpsPositions });
  }
}
