/*
 * Draws the sidebar of the connected device it is given and reacts to each new connection object
 * for it. One effect hands the device's configuration to the draft service, which fills editing
 * stores that outlive this component; another closes those editors when the device changes or the
 * component ends. Leaving goes through the single selection: clearing it is how the sidebar
 * closes, and edits the user gives up are emptied first, because what remains in the stores at
 * closing is set aside as a draft. The selected tab is kept in local storage and falls back to the
 * first one where a device does not offer it.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  model,
  type OnDestroy,
  output,
  signal,
  untracked,
} from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DetailsTopBarComponent } from '#web/items/widgets/top-bar/details-top-bar/details-top-bar.component';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import type { BasicOrAdvanced } from '#web/parameters/view/parameter-view-types';
import { RemoteCommandProviderService } from '#web/remote-commands/command/remote-command-provider';
import { RemoteCommandsService } from '#web/remote-commands/command/remote-commands.service';
import { ScheduleConstraintErrorsService } from '#web/remote-commands/schedules/schedule-constraint-errors.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataDownloadService } from '../../download/data-download.service';
import { FirmwareUpdateService } from '../../firmware/firmware-update.service';
import { LiveMotionComponent } from '../../live-motion/live-motion.component';
import { constraintContext, isReleaseTransmitter, isTerminal } from '../../page/connection-facts';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { TerminalCommandsComponent } from '../../terminal/commands/terminal-commands.component';
import { TerminalDataComponent } from '../../terminal/data/terminal-data.component';
import { TerminalDropOffsComponent } from '../../terminal/drop-offs/terminal-drop-offs.component';
import { DeviceConfigurationComponent } from '../configuration/device-configuration.component';
import { DeviceDataComponent } from '../data/device-data.component';
import { LocalDeviceDraftService } from '../drafts/local-device-draft.service';
import { LocalUnsavedChangesService } from '../drafts/local-unsaved-changes.service';
import { askAboutUnsavedChanges } from '../drafts/unsaved-changes-question';
import { DeviceTelemetryComponent } from '../telemetry/device-telemetry.component';
import { sidebarTabs } from './sidebar-tabs';

/** One value serves all devices and users. */
const tabIndexKey = 'desktop-activeTabIndex';

/** Shows one connected device, and keeps the shared editing stores loaded with its configuration. */
@Component({
  selector: 'desktop-local-sidebar-layout',
  imports: [
    DetailsTopBarComponent,
    DeviceConfigurationComponent,
    DeviceDataComponent,
    DeviceTelemetryComponent,
    LiveMotionComponent,
    MatIconModule,
    MatTabsModule,
    MatTooltipModule,
    TerminalCommandsComponent,
    TerminalDataComponent,
    TerminalDropOffsComponent,
  ],
  templateUrl: './local-sidebar-layout.component.html',
  styleUrl: './local-sidebar-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LocalSidebarLayoutComponent implements OnDestroy {
  readonly deviceConnection = input.required<DeviceConnection>();
  readonly showPreview = model(true);
  readonly firmwareUpgrade = output<DeviceConnection>();

  private readonly dialogService = inject(DialogService);
  private readonly selection = inject(TableSelectionService);
  private readonly constraints = inject(ScheduleConstraintErrorsService);
  private readonly commandProvider = inject(RemoteCommandProviderService);
  private readonly edits = inject(RemoteCommandsService);
  private readonly drafts = inject(LocalDeviceDraftService);
  private readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private readonly fences = inject(VirtualFenceService);
  protected readonly connections = inject(DeviceConnectionService);
  protected readonly downloads = inject(DataDownloadService);
  protected readonly firmwareUpdate = inject(FirmwareUpdateService);

  protected readonly basicOrAdvanced = signal<BasicOrAdvanced>('basic');
  protected readonly isReleaseTransmitter = computed(() => isReleaseTransmitter(this.deviceConnection()));
  protected readonly tabs = computed(() => sidebarTabs(this.deviceConnection()));
  /**
   * Without a stored value `Number(null)` gives 0, the first tab. A stored index may not suit this
   * device, which the first effect in the constructor corrects.
   */
  protected readonly selectedTabIndex = signal(Number(localStorage.getItem(tabIndexKey)));

  constructor() {
    // Runs again when the tabs or the index change. With 3 stored and a device that offers two
    // tabs, `tabs()[3]` is undefined and the index becomes 0. This settles at once, because the
    // first tab is offered to every device and has no objection.
    effect(() => {
      const tab = this.tabs()[this.selectedTabIndex()];
      if (!tab || tab.objection) untracked(() => this.onTabChange(0));
    });
    effect(() => this.constraints.setDeviceContext.set(constraintContext(this.deviceConnection())));
    // Must stay before the loading effect. When the device changes from 7 to 9, the cleanup first
    // sets aside the edits of 7, and only then does `follow` empty the stores for 9. The other way
    // round, the edits of 7 would be gone before anyone had kept them.
    this.drafts.closeAfter(() => [this.deviceConnection().deviceId]);
    // `follow` reads signals of its own, such as the devices being written, so this also runs
    // again when a write ends and catches up on what was held back.
    effect(() => this.loadEditors(this.deviceConnection()));
  }

  /**
   * The id is read now, not in the timeout. By then the user may have selected another device,
   * whose selection must survive, so it is cleared only if it is still this one.
   */
  ngOnDestroy(): void {
    const { deviceId } = this.deviceConnection();
    this.constraints.setDeviceContext.set(undefined);
    // The page is being drawn right now, and reads the selection.
    setTimeout(() => {
      if (this.selection.isSingleSelected(deviceId)) this.selection.singleSelection.clear();
    });
  }

  /**
   * The effect's fallback comes through here too, so it replaces the stored index for the devices
   * shown later as well.
   */
  protected onTabChange(index: number): void {
    this.selectedTabIndex.set(index);
    localStorage.setItem(tabIndexKey, String(index));
  }

  protected onCloseSidebar(): void {
    const close = () => this.selection.singleSelection.clear();
    // What is being written comes back if the device refuses it.
    if (!this.unsavedChanges.hasUnsavedChanges()) return close();
    // The order matters: clearing the selection ends this component, and edits still in the stores
    // at that moment would come back as a draft.
    const discard = () => {
      this.unsavedChanges.clearEditors();
      close();
    };
    // An edited schedule may be back at what the device holds, unless the device is just being given something else.
    const isBeingWritten = this.connections.writingDeviceIds().includes(this.deviceConnection().deviceId);
    // Unwritten edits that no longer change anything are dropped without a question, while a fence
    // still being drawn counts as something to lose.
    if (isBeingWritten || this.edits.isChanged() || this.fences.objection())
      askAboutUnsavedChanges(this.dialogService, discard);
    else discard();
  }

  /** The click says clearly enough that what the device holds is wanted, not the edits. */
  protected reloadConnectedDevice(connection: DeviceConnection): void {
    // Loading keeps edits that differ from the device, so they would outlast the reload if they
    // were not emptied first.
    this.unsavedChanges.clearEditors();
    this.connections.reload(connection);
  }

  private loadEditors(connection: DeviceConnection): void {
    // Terminals have no editors here. Closing copes with that, since it does nothing for devices
    // that are not open.
    if (isTerminal(connection)) return;
    const { deviceId, device } = connection;
    this.commandProvider.selectedCollarIds.set([deviceId]);
    // The fields are undefined while the connection has no `device`. Once it arrives, the content
    // differs from what was loaded, and `follow` takes it in without dropping edits.
    this.drafts.follow([deviceId], {
      parameterDataList: device?.parameterDataList,
      schedules: device?.schedules,
      fenceRules: device?.virtualFenceConstructionRules,
    });
  }
}
