import { inject, Injectable, signal } from '@angular/core';
import { lastValueFrom, type Observable } from 'rxjs';
import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { DeviceConnectionService, occupy } from '../../page/device-connection.service';

export interface ConfigurationChanges {
  parameters: readonly ParameterDataEntry[];
  schedules: readonly ScheduleDto[];
  /** Absent when the fence stays as it is; an empty list removes it. */
  fenceRules?: VirtualFenceConstructionRuleDto[];
}

const noEdits: ConfigurationChanges = { parameters: [], schedules: [] };

/** One request to each device, and what it means for the edits once every device has taken it. */
interface WriteStep {
  changes: ConfigurationChanges;
  send(connection: DeviceConnection): Observable<unknown>;
  markStored(): void;
}

export interface TakenChanges {
  deviceId: number;
  changes: ConfigurationChanges;
}

interface RunningWrite {
  deviceIds: readonly number[];
  edits: ConfigurationChanges;
  /** Whoever loads or clears the editors replaces this list: they may hold the edits of another device or dialog by now. */
  loaded: readonly ParameterDataEntry[];
}

/** Writes confirmed edits to devices. A write runs to its end whatever becomes of the view that started it. */
@Injectable({ providedIn: 'root' })
export class ConfigurationWriterService {
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly scheduleStore = inject(ScheduleServices);
  private readonly running = signal<readonly RunningWrite[]>([]);

  /** Whether the editors hold something else than the devices will, once these have taken what is being written. */
  hasUnwrittenEdits(): boolean {
    const written = this.running().find((write) => this.isStillLoaded(write))?.edits ?? noEdits;
    return !!this.scheduleStore.objection() || sortedJson(this.edits()) !== sortedJson(written);
  }

  /** Call it once edits are back in the devices' editors. If just these are being written, the write ends there again. */
  returnEdits(deviceIds: readonly number[]): void {
    const edits = sortedJson(this.edits());
    const write = this.running().find(
      (other) => deviceIds.every((id) => other.deviceIds.includes(id)) && sortedJson(other.edits) === edits,
    );
    if (write) write.loaded = this.parameterStore.parameterDataList();
  }

  /** The edits in the shared stores, as copies that no later one can reach. */
  edits(): ConfigurationChanges {
    const fences = this.scheduleStore.VIRTUAL_FENCE_MAP;
    return {
      parameters: structuredClone(this.parameterStore.changedParameterDataList()),
      schedules: this.scheduleStore.filledSchedules(),
      fenceRules: fences.isVirtualFenceChanged() ? fences.constructionRules() : undefined,
    };
  }

  /**
   * One device after another, and one request at a time, as a device's link takes no more. A failed one has shown its
   * notice and holds up nothing, but a cancelled one ends the write. What was not written stays an edit. Ends with the
   * devices listed afresh, and tells what each has taken.
   */
  async write(connections: readonly DeviceConnection[], changes: ConfigurationChanges): Promise<TakenChanges[]> {
    const deviceIds = connections.map(({ deviceId }) => deviceId);
    const write = { deviceIds, edits: changes, loaded: this.parameterStore.parameterDataList() };
    const steps = this.steps(changes);
    const refused = new Set<WriteStep>();
    const taken: TakenChanges[] = [];

    this.running.update((writes) => [...writes, write]);
    const endWriting = occupy(this.connections.writingDeviceIds, deviceIds);
    let failure: string | undefined;
    for (const connection of connections) {
      for (const step of steps) {
        // Whoever cancels a request does not want those behind it either.
        if (!failure?.includes(ErrorEnum.CANCEL)) {
          failure = await lastValueFrom(step.send(connection)).then(() => undefined, String);
        }
        // A device that may only be read refuses every time: nothing would come of another try.
        if (failure === undefined || !connection.write) {
          taken.push({ deviceId: connection.deviceId, changes: step.changes });
        } else {
          refused.add(step);
        }
        if (failure && connections.length === 1) this.askForRefusedCamera(failure);
      }
    }
    if (this.isStillLoaded(write)) {
      for (const step of steps) if (!refused.has(step)) step.markStored();
    }
    await new Promise<void>((resolve) => this.connections.refreshDevices(resolve));
    this.running.update((writes) => writes.filter((other) => other !== write));
    endWriting();
    return taken;
  }

  private isStillLoaded({ loaded }: RunningWrite): boolean {
    return this.parameterStore.parameterDataList() === loaded;
  }

  private steps({ parameters, schedules, fenceRules }: ConfigurationChanges): WriteStep[] {
    const { connections } = this;
    const fences = this.scheduleStore.VIRTUAL_FENCE_MAP;
    const steps: WriteStep[] = schedules.map((schedule) => ({
      changes: { ...noEdits, schedules: [schedule] },
      send: (connection) => connections.writeSchedule(connection, schedule),
      markStored: () => this.scheduleStore.markStored(schedule),
    }));
    if (parameters.length > 0) {
      steps.unshift({
        changes: { ...noEdits, parameters },
        send: (connection) => connections.writeParameter(connection, parameters.map(toWrittenEntry)),
        markStored: () => this.parameterStore.markStored(parameters),
      });
    }
    if (fenceRules) {
      steps.push({
        changes: { ...noEdits, fenceRules },
        send: (connection) =>
          fenceRules.length > 0
            ? connections.writeVirtualFence(connection, fenceRules)
            : connections.resetVirtualFence(connection),
        markStored: () => fences.markStored(fenceRules),
      });
    }
    return steps;
  }

  private askForRefusedCamera(message: string): void {
    const cameraId = /Need at least device manager permission to Camera (\d+)/.exec(message)?.[1];
    if (cameraId) this.provider.openRequestDevicePermissionModal([{ target: 'camera', ids: [Number(cameraId)] }]);
  }
}

/** An emptied field goes without data, which takes the device back to the factory value. */
export function toWrittenEntry({ data, ...entry }: ParameterDataEntry): ParameterDataEntry {
  return data ? { ...entry, data } : entry;
}
