import { inject, Injectable } from '@angular/core';
import { lastValueFrom, noop, type Observable } from 'rxjs';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { LocalDeviceDraftService } from '../drafts/local-device-draft.service';
import { LocalUnsavedChangesService } from '../drafts/local-unsaved-changes.service';

export interface ConfigurationChanges {
  parameters: readonly ParameterDataEntry[];
  schedules: readonly ScheduleDto[];
  /** Absent when the fence stays as it is; an empty list removes it. */
  fenceRules?: VirtualFenceConstructionRuleDto[];
}

/** Writes confirmed edits to a device. A write runs to its end whatever becomes of the view that started it. */
@Injectable({ providedIn: 'root' })
export class ConfigurationWriterService {
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly scheduleStore = inject(ScheduleServices);
  private readonly drafts = inject(LocalDeviceDraftService);
  private readonly unsavedChanges = inject(LocalUnsavedChangesService);

  write(connection: DeviceConnection, changes: ConfigurationChanges): Promise<void> {
    const { deviceId } = connection;
    return this.thenTidyUp(
      async () => {
        await this.send(connection, changes, (error) => this.askForRefusedCamera(String(error)));
        this.drafts.clearDraft(deviceId);
      },
      () => this.drafts.deviceId === deviceId,
    );
  }

  /** One device after another. A device that refuses holds up none of the others. Ends with the devices listed afresh. */
  writeToAll(connections: readonly DeviceConnection[], changes: ConfigurationChanges): Promise<void> {
    return this.thenTidyUp(async () => {
      for (const connection of connections) await this.send(connection, changes);
    });
  }

  private async thenTidyUp(write: () => Promise<void>, isStillOpen = () => false): Promise<void> {
    const loaded = this.baselines();
    await write();
    await new Promise<void>((resolve) => this.connections.refreshDevices(resolve));
    // The stores may hold the edits of another device or dialog by now.
    const isUntouched = this.baselines().every((baseline, index) => baseline === loaded[index]);
    if (isUntouched || isStillOpen()) this.unsavedChanges.clearEditors();
  }

  /** One request at a time, as the device's link takes no more. A failed one has shown its notice and is passed over. */
  private async send(
    connection: DeviceConnection,
    changes: ConfigurationChanges,
    onParameterFailure?: (error: unknown) => void,
  ): Promise<void> {
    const { parameters, schedules, fenceRules } = changes;
    if (parameters.length > 0) {
      await attempt(this.connections.writeParameter(connection, parameters.map(toWrittenEntry)), onParameterFailure);
    }
    for (const schedule of schedules) await attempt(this.connections.writeSchedule(connection, schedule));
    if (fenceRules?.length) {
      await attempt(this.connections.writeVirtualFence(connection, fenceRules));
    } else if (fenceRules) {
      await attempt(this.connections.resetVirtualFence(connection));
    }
  }

  private askForRefusedCamera(message: string): void {
    const cameraId = /Need at least device manager permission to Camera (\d+)/.exec(message)?.[1];
    if (cameraId) this.provider.openRequestDevicePermissionModal([{ target: 'camera', ids: [Number(cameraId)] }]);
  }

  /** Whoever loads the stores replaces these lists. */
  private baselines(): unknown[] {
    return [this.parameterStore.parameterDataList(), this.scheduleStore.defaultSchedules()];
  }
}

/** An emptied field goes without data, which takes the device back to the factory value. */
export function toWrittenEntry({ data, ...entry }: ParameterDataEntry): ParameterDataEntry {
  return data ? { ...entry, data } : entry;
}

function attempt(request: Observable<unknown>, onFailure: (error: unknown) => void = noop): Promise<unknown> {
  return lastValueFrom(request).catch(onFailure);
}
