import { inject, Injectable } from '@angular/core';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';

/** Watches over the edits in the stores that all configuration editors share. */
@Injectable({ providedIn: 'root' })
export class LocalUnsavedChangesService {
  private readonly parameters = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);
  private readonly fences = inject(VirtualFenceService);

  /** A schedule with an incomplete rule does not count. */
  hasUnsavedChanges(): boolean {
    return (
      this.schedules.filledServices().length > 0 || this.fences.isVirtualFenceChanged() || this.parameters.isChanged()
    );
  }

  /** Discards what counts as unsaved. */
  resetAll(): void {
    this.discard(this.schedules.filledServices());
  }

  /** Discards incomplete schedules too. */
  clearEditors(): void {
    this.discard(this.schedules.all);
  }

  private discard(editors: ScheduleServices['all']): void {
    for (const editor of editors) editor.setToDefaultSchedule();
    this.parameters.changedParameterDataList.set([]);
    this.fences.resetToDefaultVirtualFence();
  }
}
