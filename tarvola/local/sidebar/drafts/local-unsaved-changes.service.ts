import { inject, Injectable } from '@angular/core';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { FenceRules } from '#web/map/virtual-fence/fence-rules';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { RemoteCommandsService } from '#web/remote-commands/command/remote-commands.service';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { ConfigurationWriterService } from '../configuration/configuration-writer.service';

/** What a device holds, or what several have in common. */
export interface StoredConfiguration {
  parameterDataList?: readonly ParameterDataEntry[];
  schedules?: readonly ScheduleDto[];
  fenceRules?: FenceRules;
  /** By what the devices do not hold alike, and what is therefore missing above. */
  scheduleWarnings?: ReadonlyMap<ScheduleKey, string>;
  multiDeviceValuesByParameterId?: ReadonlyMap<string, unknown>;
}

/** Watches over the edits in the stores that all configuration editors share. */
@Injectable({ providedIn: 'root' })
export class LocalUnsavedChangesService {
  private readonly parameters = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);
  private readonly fences = inject(VirtualFenceService);
  private readonly edits = inject(RemoteCommandsService);
  private readonly writer = inject(ConfigurationWriterService);

  /** Whether leaving the editors would lose something. What is being written needs them no more. */
  hasUnsavedChanges(): boolean {
    return this.writer.hasUnwrittenEdits();
  }

  /** The drawing of a fence is one, too. */
  hasEdits(): boolean {
    return this.edits.isFilled() || !!this.fences.objection();
  }

  /** Takes the editors over from whoever had them before. */
  openEditors(): void {
    this.parameters.reset();
    this.schedules.initializeSchedules([], { isConnected: true });
    this.fences.initialize([]);
    this.fences.resetToDefaultVirtualFence();
  }

  /** Takes what the devices hold now. Edits stay where they differ from it. */
  follow(stored: StoredConfiguration): void {
    const { scheduleWarnings } = stored;
    this.parameters.follow(stored.parameterDataList ?? [], stored.multiDeviceValuesByParameterId);
    this.schedules.follow(stored.schedules, scheduleWarnings);
    this.fences.follow(stored.fenceRules, scheduleWarnings?.has('VIRTUAL_FENCE_MAP') ?? false);
  }

  clearEditors(): void {
    this.schedules.discardEdits();
    // It replaces the loaded list, so that a write that is still running takes nothing of it for an edit.
    this.parameters.discardEdits();
    this.fences.resetToDefaultVirtualFence();
  }
}
