/*
 * Shows one parameter editor and one schedule editor for several collars at once, limited to what
 * the devices share. The parent hands in the connections and the shared configuration; computed
 * signals derive from them which parameters, schedule categories and camera formats can be
 * offered. Effects pass the shared abilities and constraints on to the schedule services, which do
 * not know about the selection themselves. Edits are collected by ConfigurationEditsService, which
 * also decides whether they may be submitted and writes them to the devices.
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
  signal,
} from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterFormatService } from '#web/parameters/display/parameter-format.service';
import { withBeaconBand } from '#web/parameters/view/beacon-band';
import type { BasicOrAdvanced } from '#web/parameters/view/parameter-view-types';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { ParametersIdentifierService } from '#web/remote-commands/command/parameters-identifier.service';
import { isGsm, permanentEndDate } from '#web/remote-commands/command/permanent-end';
import { RemoteCommandProviderService } from '#web/remote-commands/command/remote-command-provider';
import { RemoteCommandsService } from '#web/remote-commands/command/remote-commands.service';
import { FencePositions } from '#web/remote-commands/dialog/fence-positions';
import { isDeviceOrbethCedarGlobalstar } from '#web/remote-commands/model/device-constraint-context';
import { ScheduleConstraintErrorsService } from '#web/remote-commands/schedules/schedule-constraint-errors.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';
import { constraintContext, hasHighActivityCameraTrigger } from '../../page/connection-facts';
import { parameterAvailability, scheduleAvailability } from '../../remote-command-host/device-availability';
import { provideLocalRemoteCommands } from '../../remote-command-host/local-remote-command-provider.service';
import { ConfigurationEditsService } from '../../sidebar/configuration/configuration-edits.service';
import { categoriesOfTypes } from '../../sidebar/configuration/schedule-categories';
import { LocalUnsavedChangesService } from '../../sidebar/drafts/local-unsaved-changes.service';
import { type SharedConfiguration, sharedFormats } from './shared-configuration';

/** Edits what several devices have in common, and writes the changes to each of them. */
@Component({
  selector: 'desktop-multi-update-configuration',
  imports: [MatButtonToggleModule, ParameterViewComponent, ScheduleViewComponent],
  providers: [provideLocalRemoteCommands(), ParametersIdentifierService],
  templateUrl: './multi-update-configuration.component.html',
  styleUrls: ['../../sidebar/device-tab.scss', '../../sidebar/configuration/device-configuration.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiUpdateConfigurationComponent implements OnDestroy {
  readonly deviceConnections = input.required<readonly DeviceConnection[]>();
  readonly shared = input.required<SharedConfiguration>();
  readonly showPreview = model(true);

  private readonly commandProvider = inject(RemoteCommandProviderService);
  private readonly format = inject(ParameterFormatService);
  private readonly constraints = inject(ScheduleConstraintErrorsService);
  protected readonly provider = inject(DesktopFrontendProviderService);
  protected readonly schedules = inject(ScheduleServices);
  protected readonly commands = inject(RemoteCommandsService);
  protected readonly edits = inject(ConfigurationEditsService);
  protected readonly unsavedChanges = inject(LocalUnsavedChangesService);
  protected readonly presetPatternParameter = inject(ParametersIdentifierService).presetPatternParameter;
  protected readonly positions = new FencePositions();

  protected readonly basicOrAdvanced = signal<BasicOrAdvanced>('basic');
  /**
   * Keeps the order of the connections; valueList relies on it to match a value with its collar.
   */
  protected readonly selectedCollarIds = computed(() => this.deviceConnections().map(({ deviceId }) => deviceId));
  protected readonly scheduleResponse = computed(() => scheduleAvailability(this.deviceConnections()));
  protected readonly configCategoryTitles = computed(() =>
    categoriesOfTypes(this.shared().scheduleTypes, this.deviceConnections()),
  );
  /**
   * One GSM device in the selection is enough to decide the end date for all of them.
   */
  protected readonly permanentEndDate = computed(() =>
    permanentEndDate(this.deviceConnections().some(({ device }) => isGsm(device))),
  );

  /**
   * A format stays only if it has the same number and label for every camera that has a list. With
   * [1: wide, 2: narrow] and [1: wide, 2: other], only 1 remains. Devices without a list do not
   * restrict the choice.
   */
  protected readonly videoFormats = computed(() =>
    sharedFormats(this.deviceConnections().map(({ cameraId }) => this.provider.videoFormats(cameraId))),
  );
  protected readonly photoFormats = computed(() =>
    sharedFormats(this.deviceConnections().map(({ cameraId }) => this.provider.photoFormats(cameraId))),
  );
  /**
   * A single device without this trigger withdraws it for the whole selection, because the same
   * rule is written to each.
   */
  protected readonly hasHighActivityCameraTrigger = computed(() =>
    this.deviceConnections().every(hasHighActivityCameraTrigger),
  );

  /**
   * Filters the known definitions by the shared ids, so they keep the provider's order. As long as
   * no definitions are loaded, the list is empty.
   */
  protected readonly availableParameters = computed(() => {
    const sharedIds = new Set(this.shared().parameterIds);
    return (this.provider.parameters() ?? []).filter(({ id }) => sharedIds.has(id));
  });
  /**
   * Availability is gathered from the device types, while the beacon band is worked out from the
   * devices themselves and the parameter definitions.
   */
  protected readonly deviceTypeParameterConfig = computed(() =>
    withBeaconBand(
      parameterAvailability(this.deviceConnections(), ({ deviceType }) => deviceType?.availableParameters),
      this.deviceConnections().map(({ device }) => device),
      this.provider.parameters() ?? [],
    ),
  );

  /**
   * Checked against the same parameters and availability that the editor shows, so an objection
   * fits what the user sees.
   */
  protected readonly submitObjection = computed(() =>
    this.edits.objection(this.selectedCollarIds(), this.availableParameters(), this.deviceTypeParameterConfig()),
  );

  /**
   * Parameters whose values differ between devices are marked as Multi. The warnings of the edits
   * are spread last and replace that mark for the same parameter, since a later entry of a Map
   * wins.
   */
  protected readonly warningByParameterId = computed(() => {
    const marks = [...this.shared().multiDeviceValuesByParameterId.keys()].map((id) => [id, 'Multi'] as const);
    return new Map<string, string>([...marks, ...(this.edits.warningByParameterId() ?? [])]);
  });
  /**
   * Has the same keys as the Multi marks, and lists what each collar holds at present.
   */
  protected readonly multiDeviceTooltipByParameterId = computed(
    () =>
      new Map(
        [...this.shared().multiDeviceValuesByParameterId].map(([id, values]) => [id, this.valueList(id, values)]),
      ),
  );

  constructor() {
    // Runs again whenever the selection changes, so the camera editor does not keep offering
    // formats of collars that are no longer selected.
    effect(() =>
      this.schedules.CAMERA.abilities.set({
        VIDEO: this.videoFormats(),
        PICTURE: this.photoFormats(),
        hasHighActivityTrigger: this.hasHighActivityCameraTrigger(),
      }),
    );
    effect(() => {
      // Tells the remote command provider which collars the editors are working for.
      this.commandProvider.selectedCollarIds.set(this.selectedCollarIds());
      // What one of the devices does not allow is not written to any.
      const contexts = this.deviceConnections().map(constraintContext);
      // Takes the first matching device as the measure for all. If none matches, find gives
      // undefined and the constraint of an earlier selection is lifted.
      this.constraints.setDeviceContext.set(contexts.find(isDeviceOrbethCedarGlobalstar));
    });
  }

  /**
   * Takes back what the effect has set, so that the constraints of these devices do not outlast
   * their editor.
   */
  ngOnDestroy(): void {
    this.constraints.setDeviceContext.set(undefined);
  }

  /**
   * Hands over the formats common to all devices, the same lists that the camera editor was given,
   * along with the connections to write to.
   */
  protected onSubmit(): void {
    const details = {
      initialHasVirtualFence: false,
      videoFormatsOptions: this.videoFormats(),
      photoFormatsOptions: this.photoFormats(),
    };
    this.edits.submit(this.deviceConnections(), details);
  }

  /**
   * Builds one line for each device, such as "1: 10" and "2: 20" for the values 10 and 20 of the
   * collars 1 and 2. The values must hold one entry per device in the order of the connections,
   * with undefined where a device has none; a shorter list would shift them to the wrong collar.
   */
  private valueList(parameterId: string, values: readonly (string | undefined)[]): string {
    const parameter = this.provider.parameters()?.find(({ id }) => id === parameterId);
    // Falls back in steps: the formatted value, the raw data if the parameter is unknown or
    // formatting yields nothing, and a dash for missing or empty data. A raw '0' is a non-empty
    // string and is still shown.
    const shown = values.map((data) => (parameter && this.format.getFormattedData({ data }, parameter)) || data || '—');
    return shown.map((value, index) => `${this.selectedCollarIds()[index]}: ${value}`).join('\n');
  }
}
