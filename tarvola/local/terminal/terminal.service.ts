import { inject, Injectable, signal } from '@angular/core';
import { concat, defer, finalize, type Observable, of, tap, toArray } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { CollarDto } from '#common/records/items/device';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import type { Bridge } from '#web/core/bridge/bridge.types';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { runNow } from '#web/core/requests/run-now';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { DataDownloadService } from '../download/data-download.service';
import { DeviceConnectionService } from '../page/device-connection.service';

/** One request, which is only sent when its turn has come. */
type Step = (channels: Bridge['terminalConnection']) => Observable<unknown>;
/** The answers of all steps; null when there was nothing to do. */
export type TerminalRun = Observable<unknown[] | null>;

const supportedModels = ['orbeth alder', 'orbeth cedar uhf', 'orbeth elm', 'duvrin alder'];

/** Changes what is stored on handheld terminals and release transmitters. A change runs whether or not anybody waits. */
@Injectable({ providedIn: 'root' })
export class TerminalService {
  private readonly road = inject(RoadService);
  private readonly snackbar = inject(SnackbarService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly downloads = inject(DataDownloadService);

  /** A change is under way, on whichever terminal. */
  readonly isBusy = signal(false);

  constructor() {
    askBeforeEnding('A terminal is still being changed, and would get only a part of the changes.', this.isBusy);
  }

  isTerminalBusy(terminalId: number): boolean {
    return this.isBusy() || this.downloads.objection([terminalId]) !== undefined;
  }

  isSupportedCollar(collar: CollarDto | undefined): boolean {
    if (!collar) return false;
    const type = this.provider.deviceTypes()?.find(({ id }) => id === collar.deviceTypeId);
    return [collar.deviceTypeCustomerName, type?.customerName, type?.name].some((name) =>
      supportedModels.some((model) => name?.toLowerCase().includes(model)),
    );
  }

  addDevices(terminal: DeviceConnection, collarIds: readonly number[]): TerminalRun {
    return this.run(collarIds.map((id) => (channels) => channels.addCollar(terminal, id)));
  }

  removeDevices(terminal: DeviceConnection, collarIds: readonly number[]): TerminalRun {
    const forget = (id: number) => tap(() => this.downloads.forgetCollar(terminal.deviceId, id));
    return this.run(collarIds.map((id) => (channels) => channels.removeCollar(terminal, id).pipe(forget(id))));
  }

  addDropOffs(terminal: DeviceConnection, dropOffIds: readonly number[]): TerminalRun {
    return this.run(dropOffIds.map((id) => (channels) => channels.addDropOff(terminal, id)));
  }

  removeDropOffs(terminal: DeviceConnection, dropOffIds: readonly number[]): TerminalRun {
    return this.run(dropOffIds.map((id) => (channels) => channels.removeDropOff(terminal, id)));
  }

  /**
   * Each command replaces all that the terminal holds for its collar, also what an earlier write has left half done. That
   * goes first, so that a write which breaks off leaves a part of this command and nothing of the other.
   */
  writeCommands(terminal: DeviceConnection, commands: readonly CustomerNewRemoteCommandDto[]): TerminalRun {
    const steps: Step[] = [];
    for (const { idDevice: id, parameterDataList, schedules = [] } of commands) {
      steps.push(
        (channels) => channels.clearRemoteParameterCommand(terminal, id),
        (channels) => channels.clearAllSchedules(terminal, id),
      );
      if (parameterDataList?.length) {
        steps.push((channels) => channels.setRemoteParameterCommand(terminal, id, parameterDataList));
      }
      for (const schedule of schedules) steps.push((channels) => channels.setSchedule(terminal, id, schedule));
    }
    return this.run(steps, 'The command was successfully written to the terminal.');
  }

  removeCommands(terminal: DeviceConnection, entries: readonly TerminalEntry[]): TerminalRun {
    const steps: Step[] = [];
    for (const { deviceId, writeParameterCommand, schedules } of entries) {
      if (writeParameterCommand) steps.push((channels) => channels.clearRemoteParameterCommand(terminal, deviceId));
      if (schedules) steps.push((channels) => channels.clearAllSchedules(terminal, deviceId));
    }
    return this.run(steps, 'Terminal command removed.');
  }

  /** One step after another, as the terminal's link takes no more. The first failure ends the run. */
  private run(steps: readonly Step[], successNotice?: string): TerminalRun {
    const channels = this.road.desktop?.terminalConnection;
    if (!channels || steps.length === 0) return of(null);
    this.isBusy.set(true);
    return runNow(
      concat(...steps.map((step) => defer(() => step(channels)))).pipe(
        toArray(),
        tap(() => successNotice && this.snackbar.success(successNotice)),
        finalize(() => {
          this.isBusy.set(false);
          this.connections.refreshDevices();
        }),
      ),
    );
  }
}
