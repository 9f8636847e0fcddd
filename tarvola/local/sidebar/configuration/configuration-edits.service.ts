/*
 * Turns the edits in the shared stores into a warning, an objection or a confirmed write, for one
 * device or several. A submit takes one snapshot of the edits from the writer; the dialog shows a
 * clone of it, and the snapshot itself goes to the devices once the user confirms. When the writer
 * has been through the devices, the changes it reports as taken are passed to the drafts under
 * their device's id. The service holds no edits of its own.
 */
import { computed, inject, Injectable } from '@angular/core';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { findParameter } from '#web/parameters/display/well-known-parameters';
import { EditVerdictService } from '#web/remote-commands/command/edit-verdict.service';
import type { RemoteCommandConfirmationData } from '#web/remote-commands/dialog/confirmation/confirmation-data';
import { RemoteCommandConfirmationDialogComponent } from '#web/remote-commands/dialog/confirmation/remote-command-confirmation-dialog.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { DataDownloadService } from '../../download/data-download.service';
import { LocalDeviceDraftService } from '../drafts/local-device-draft.service';
import { type ConfigurationChanges, ConfigurationWriterService, toWrittenEntry } from './configuration-writer.service';

/** What the editor of one device and the editor of several make of the edits in the shared stores. */
@Injectable({ providedIn: 'root' })
export class ConfigurationEditsService {
  private readonly dialogService = inject(DialogService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly verdict = inject(EditVerdictService);
  private readonly writer = inject(ConfigurationWriterService);
  private readonly drafts = inject(LocalDeviceDraftService);
  private readonly downloads = inject(DataDownloadService);

  /**
   * Holds at most one entry. It is undefined, rather than an empty map, while the catalogue has no
   * beacon power or its value is unchanged.
   */
  readonly warningByParameterId = computed(() => {
    const beaconPowerId = findParameter(this.provider.parameters(), 'beaconPower')?.id;
    return beaconPowerId && this.parameterStore.isParameterChanged(beaconPowerId)
      ? new Map([[beaconPowerId, 'Changing beacon power impacts battery life.']])
      : undefined;
  });

  /** Why the edits cannot be written. `configs` are the parameters that the devices have. */
  objection(
    deviceIds: readonly number[],
    parameters: readonly ParameterDto[],
    configs: readonly ParameterConfigDto[],
  ): string | undefined {
    // The verdict on the parameters is asked only when the downloads have no objection, so the
    // caller gets one reason at a time. Undefined from both means that nothing stands in the way.
    return (
      this.downloads.objection(deviceIds) ??
      this.verdict.objection({ parameters, configs, subsystems: this.provider.parameterSubsystems() })
    );
  }

  /** Shows the edits for review, and writes what the dialog showed, whatever happens to the stores meanwhile. */
  submit(connections: readonly DeviceConnection[], details: RemoteCommandConfirmationData): void {
    const changes = this.writer.edits();
    // The details are spread last, so they win over a field of the same name from
    // confirmationData.
    this.dialogService.openWiderTall(RemoteCommandConfirmationDialogComponent, {
      data: { ...this.confirmationData(connections, changes), ...details },
      afterConfirm: () => void this.write(connections, changes),
    });
  }

  private async write(connections: readonly DeviceConnection[], changes: ConfigurationChanges): Promise<void> {
    // The writer answers after the last device, so no draft ends while another device is still
    // waiting. A device comes up once for each step it took: with parameters and two schedules up
    // to three times, each time with just that part of the changes.
    for (const { deviceId, changes: taken } of await this.writer.write(connections, changes)) {
      this.drafts.endWrite(deviceId, taken);
    }
  }

  private confirmationData(
    connections: readonly DeviceConnection[],
    { parameters, schedules, fenceRules }: ConfigurationChanges,
  ): RemoteCommandConfirmationData {
    // The clone keeps the dialog's lists apart from the snapshot, so nothing the dialog does to
    // them can alter what is written later. Schedule types are not made unique: two devices that
    // both hold a GPS schedule give GPS twice.
    return {
      selectedCollarIds: connections.map(({ deviceId }) => deviceId),
      collars: connections.map(({ deviceId, device }) => ({
        id: deviceId,
        comType: device?.comType,
        dataPlan: device?.dataPlan,
      })),
      ...structuredClone({
        parameterDataList: this.parameterStore.withFactoryResets(parameters.map(toWrittenEntry)),
        schedules,
        virtualFenceConstructionRules: fenceRules,
      }),
      initialScheduleTypes: connections
        .flatMap(({ device }) => device?.schedules ?? [])
        .map(({ scheduleType }) => scheduleType),
      parameters: this.provider.parameters(),
      categories: this.provider.parameterCategories(),
      subsystems: this.provider.parameterSubsystems(),
    };
  }
}
