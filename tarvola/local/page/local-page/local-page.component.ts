/*
 * Lists the connected devices in a table and decides what the sidebar beside it may show. The
 * shared table selection steers it: computed signals turn the selected ids into connections, and
 * effects set up in the constructor react when the selection changes. A single chosen row that is
 * not ready is deselected, loaded and then selected again, while several chosen rows stay selected
 * as their loads are started in turn. Unsaved edits hold back new selections and the closing of
 * the sidebar until the user has answered a question. Leaving the page empties the selection.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  type OnDestroy,
  type OnInit,
  untracked,
} from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { tap } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { runNow } from '#web/core/requests/run-now';
import { UtilService } from '#web/core/services/util.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataDownloadService } from '../../download/data-download.service';
import { checkMissingDrivers } from '../../firmware/check-missing-drivers';
import { FirmwareUpdateService } from '../../firmware/firmware-update.service';
import { LiveMotionService } from '../../live-motion/live-motion.service';
import { LocalMultiSidebarLayoutComponent } from '../../multi/layout/local-multi-sidebar-layout.component';
import { provideLocalRemoteCommands } from '../../remote-command-host/local-remote-command-provider.service';
import { LocalUnsavedChangesService } from '../../sidebar/drafts/local-unsaved-changes.service';
import { askAboutUnsavedChanges, type EditsConfiguration } from '../../sidebar/drafts/unsaved-changes-question';
import { LocalSidebarLayoutComponent } from '../../sidebar/layout/local-sidebar-layout.component';
import { isBluetooth, isConfigurationDevice, isTerminal } from '../connection-facts';
import { deviceColumns } from '../device-columns';
import { DeviceConnectionMockService } from '../device-connection-mock.service';
import { DeviceConnectionService } from '../device-connection.service';
import { DeviceRowActions } from '../device-row-actions';
import { linkButtons } from '../link-buttons';
import { DesktopTourGuideService } from '../tours/desktop-tour-guide.service';

/** The devices that are plugged in or in reach right now, with a sidebar for the selected ones. */
@Component({
  selector: 'desktop-local-page',
  imports: [
    DatatableComponent,
    LayoutWithSidebarComponent,
    LocalMultiSidebarLayoutComponent,
    LocalSidebarLayoutComponent,
    MatProgressBarModule,
  ],
  providers: [provideLocalRemoteCommands()],
  templateUrl: './local-page.component.html',
  styleUrl: './local-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LocalPageComponent implements EditsConfiguration, OnInit, OnDestroy {
  private readonly road = inject(RoadService);
  private readonly mockDevices = inject(DeviceConnectionMockService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly tours = inject(DesktopTourGuideService);
  private readonly dialogService = inject(DialogService);
  private readonly utilService = inject(UtilService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private readonly downloads = inject(DataDownloadService);
  private readonly schedules = inject(ScheduleServices);
  protected readonly liveMotion = inject(LiveMotionService);
  protected readonly firmwareUpdate = inject(FirmwareUpdateService);
  protected readonly connections = inject(DeviceConnectionService);
  /**
   * A class token carries no type arguments, so they are given here. The key is the numeric
   * deviceId, which has to match the select key of the table configuration below.
   */
  protected readonly selection = inject<TableSelectionService<number, DeviceConnection>>(TableSelectionService);

  /**
   * A command's dialog has the editors to itself, and a collar's sidebar would load its own content into them. This page
   * can come up, or go on to another selection, beneath the dialog: when a device arrives or leaves.
   */
  protected readonly areEditorsFree = computed(() => !this.schedules.isCommandOpen());
  /**
   * Undefined unless the single selected id belongs to a listed device. A terminal is passed on
   * even while a command's dialog is open; any other device is held back until the dialog has
   * closed.
   */
  protected readonly selectedDeviceConnection = computed(() => {
    const { deviceConnections } = this.connections;
    const selected = deviceConnections().find(({ deviceId }) => this.selection.isSingleSelected(deviceId));
    return selected && (isTerminal(selected) || this.areEditorsFree()) ? selected : undefined;
  });
  protected readonly selectedCollarConnections = computed(() =>
    this.connections.deviceConnections().filter(({ deviceId }) => this.selection.isSelected(deviceId)),
  );
  /** Several devices stay selected while edits wait for them. One that is away counts with what it held last. */
  protected readonly editedConnections = linkedSignal<readonly DeviceConnection[], readonly DeviceConnection[]>({
    source: this.selectedCollarConnections,
    // Keeps the earlier order, swaps each known device for its current record and appends the
    // newly selected ones. If the last value was [A, B] and a fresh B2 and a new C are present,
    // the result is [A, B2, C], with A kept as it was last seen. The Set removes duplicates by
    // identity, which works because B2 is the same object in both lists. Deselected devices fall
    // out in the first filter.
    computation: (present, last) => {
      const known = last?.value.filter(({ deviceId }) => this.selection.isSelected(deviceId)) ?? [];
      const latest = known.map((one) => present.find(({ deviceId }) => deviceId === one.deviceId) ?? one);
      return [...new Set([...latest, ...present])];
    },
  });
  /**
   * True when nothing is selected, and a selected device that has left the list does not hold it
   * back.
   */
  protected readonly allSelectedDevicesLoaded = computed(() =>
    this.connections
      .allConnections()
      .every(
        ({ deviceId, isLoading, isNotLoaded }) => !this.selection.isSelected(deviceId) || !(isLoading || isNotLoaded),
      ),
  );

  /**
   * Built once, while the page is constructed, so it has to stay below the injected fields it
   * reads. Plain values such as the initial selection and the hidden state are fixed at that
   * moment; the arrow functions read the current state at each call.
   */
  protected readonly datatableConfig: DatatableConfig<DeviceConnection> = {
    uniqueId: 'collars_tarvola_local',
    title: 'Connected Devices',
    disablePagination: true,
    noDataText: 'No devices connected',
    // One id can be listed under two connection types, so the type is part of the key: device 12
    // could give both "BLUETOOTH 12" and "NATIVE_BLUETOOTH 12".
    trackBy: (_index, { type, deviceId }) => `${type} ${deviceId}`,
    select: {
      key: 'deviceId',
      // Asking has a side effect: with unsaved edits it opens the question about them.
      canSelect: () => this.canSelectRow(),
      initial: this.initialSelection(),
      // Holds for a selection of several with edits. It belongs with editedConnections, which
      // keeps the last record of a selected device whose row has gone.
      outlastsRows: () => !this.selection.hasSingle() && this.unsavedChanges.hasEdits(),
    },
    headerIconButtons: [
      {
        icon: 'bug_report',
        hoverText: 'Toggle mock connection. (dev only)',
        doHide: !this.provider.isDevelop,
        onClick: () => void this.mockDevices.toggleMockConnection(),
      },
      {
        id: 'local-devices-tourguide-button',
        icon: 'info',
        hoverText: 'Device Connection Tour Guide',
        isDisabled: () => this.connections.deviceConnections().length === 0,
        // The list has a first entry here because the button is disabled while it is empty. The
        // second argument forces the tour, so it can be watched again.
        onClick: () => this.tours.createDeviceConnection(this.connections.deviceConnections()[0], true),
      },
      ...linkButtons(this.connections, this.provider.isMac),
    ],
    rowActions: new DeviceRowActions().rowActions,
    columns: deviceColumns({
      hasNewerFirmware: (row) => this.firmwareUpdate.isNewUpdateAvailable(row),
      objection: ({ deviceId }) => this.downloads.objection([deviceId]),
      firmwareUpgrade: (row) => this.firmwareUpdate.updateFirmware(row),
      onToggleSync: (row, isOn) => this.onToggleSync(row, isOn),
    }),
  };

  constructor() {
    checkMissingDrivers();
    // Only the selected id is tracked. The lookup and everything after it run untracked, since
    // otherwise each change to the connection list would run this again and could clear the
    // selection or start another load.
    effect(() => {
      const deviceId = this.selection.singleSelectionSignal();
      untracked(() => this.openSelected(this.connections.find(deviceId)));
    });
    // Here the list of waiting devices is tracked on purpose: when a load or download ends, the
    // counts change, the effect runs again and the next device gets its turn. Starting the load is
    // untracked, so whatever it reads does not become a trigger.
    effect(() => {
      for (const connection of this.devicesToLoad()) untracked(() => this.loadOneOfSeveral(connection));
    });
    // Runs again when availability or the connected state changes, so scanning resumes after a
    // Bluetooth connection is lost.
    effect(() => {
      const { isNativeBleAvailable, isBluetoothConnected } = this.connections;
      if (!this.provider.isMac && isNativeBleAvailable() && !isBluetoothConnected()) {
        untracked(() => this.connections.startNativeBleScan());
      }
    });
  }

  ngOnInit(): void {
    this.connections.initialPermissionRequest();
  }

  /**
   * The selection outlives this page, so it is emptied here. The scan is left running while a
   * native Bluetooth device is still listed.
   */
  ngOnDestroy(): void {
    this.selection.deselectAll();
    if (!this.connections.allConnections().some(({ type }) => type === 'NATIVE_BLUETOOTH')) {
      this.connections.stopNativeBleScan();
    }
  }

  hasUnsavedConfiguration(): boolean {
    return this.unsavedChanges.hasUnsavedChanges();
  }

  discardConfiguration(): void {
    this.unsavedChanges.clearEditors();
  }

  /**
   * With unsaved edits nothing closes at once: the callback first discards the edits and then
   * deselects, so the selection is not emptied while edits still depend on it.
   */
  protected closeMultipleSidebar(): void {
    const close = () => this.selection.deselectAll();
    if (!this.hasUnsavedConfiguration()) return close();
    askAboutUnsavedChanges(this.dialogService, () => {
      this.discardConfiguration();
      close();
    });
  }

  /** The connected ones among the devices that were chosen on other pages: in a selector, or else in the item tree. */
  private initialSelection(): number[] | undefined {
    // Checked session ids win over the tree as a whole. With 5 checked and 6 unchecked, ids is [5]
    // and the tree is not consulted; if 5 is not connected, the result is undefined, not the
    // tree's choice.
    const chosen = this.utilService.getSessionDeviceIds().filter(({ checked }) => checked);
    const ids = chosen.length > 0 ? chosen.map(({ id }) => id) : this.provider.treeSelectedCollars();
    const connected = ids.filter((id) => this.connections.find(id));
    return connected.length > 0 ? connected : undefined;
  }

  /**
   * Refuses the row as soon as the question is open, without waiting for the answer. Agreeing only
   * discards the edits, so the row has to be chosen again afterwards.
   */
  private canSelectRow(): boolean {
    if (!this.hasUnsavedConfiguration()) return true;
    askAboutUnsavedChanges(this.dialogService, () => this.discardConfiguration());
    return false;
  }

  /** Only a device that is ready stays selected; for the others, what makes them ready is started. */
  private openSelected(connection: DeviceConnection | undefined): void {
    if (!connection) return;
    const { isUnsupported, isLoading, isBootloader, isNotLoaded, read } = connection;
    // Clearing comes before any load, so that selecting the device afterwards counts as a change
    // and runs the effect again. By then a ready device passes this check and stays selected.
    if (isUnsupported || isLoading || isBootloader || isNotLoaded || !read) this.selection.singleSelection.clear();
    if (isUnsupported || isLoading) return;

    // The bootloader case is tested first, so such a device is not loaded even if it also counts
    // as not loaded. A configuration device in this state is deselected and nothing more is
    // started.
    if (isBootloader) {
      if (!isConfigurationDevice(connection)) this.firmwareUpdate.updateFirmware(connection);
    } else if (isNotLoaded) {
      this.connections.loadDevice(connection, (loaded) => {
        // The selection is shared: a load that outlasts the page must not select a row of another table.
        const isFree = !this.destroyRef.destroyed && !this.selection.hasSingle() && !this.hasUnsavedConfiguration();
        // A row chosen during the load, or edits begun meanwhile, take precedence over the device
        // that has just finished.
        if (loaded && !loaded.isNotLoaded && isFree) this.selection.singleSelection.select(loaded.deviceId);
      });
    }
  }

  /** The selected devices whose load can start now. Bluetooth devices wait for each other. */
  private devicesToLoad(): DeviceConnection[] {
    const { allConnections, reloadingDeviceIds, reloadingBleCount, maxParallelBle } = this.connections;
    // Running downloads take up Bluetooth capacity just as reloads do. With one reload, one
    // download and a limit of 3, the count starts at 2: the first waiting device of type BLUETOOTH
    // is taken and raises it to 3, and the second is refused.
    let busyCount = reloadingBleCount() + this.downloads.activeBleDownloadCount();
    return allConnections().filter((connection) => {
      const { deviceId, type, isNotLoaded, isLoading } = connection;
      const isWaiting = this.selection.isSelected(deviceId) && isNotLoaded && !isLoading;
      // A device already among the reloading ids is skipped even if its own record does not say so
      // yet; otherwise it would be loaded twice.
      if (!isWaiting || reloadingDeviceIds().includes(deviceId)) return false;
      if (!isBluetooth(connection)) return true;
      // Bluetooth connections of another type start only when nothing else is busy. The count
      // grows within this same pass, so one call cannot exceed the limit.
      if (busyCount >= (type === 'BLUETOOTH' ? maxParallelBle() : 1)) return false;
      busyCount++;
      return true;
    });
  }

  /**
   * A device that fails to load is dropped from the selection. If it stayed selected and not
   * loaded, devicesToLoad would offer it again and the load would repeat. After the page is gone
   * the shared selection is left alone.
   */
  private loadOneOfSeveral(connection: DeviceConnection): void {
    this.connections.loadDevice(connection, (loaded) => {
      if ((!loaded || loaded.isNotLoaded) && !this.destroyRef.destroyed) {
        this.selection.drop([connection.deviceId]);
      }
    });
  }

  private onToggleSync({ device, deviceId }: DeviceConnection, isOn: boolean): void {
    // Reset before the change is sent, and so ahead of the refresh that follows when the request
    // ends.
    this.connections.didHandleInitialRefreshConnections = false;
    // The id of the device record is preferred; deviceId stands in only when that id is null or
    // undefined.
    const change = this.road.shell.item[isOn ? 'enableCollarSync' : 'disableCollarSync'](device?.id ?? deviceId);
    // After a failure the fresh list moves the switch back.
    runNow(change.pipe(tap({ finalize: () => this.connections.refreshDevicesAndCollars() })));
  }
}
