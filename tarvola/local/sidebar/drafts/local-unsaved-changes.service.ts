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

  hasUnsavedChanges(): boolean {
    return (
      this.schedules.editedServices().length > 0 || this.fences.isVirtualFenceChanged() || this.parameters.isChanged()
    );
  }

  clearEditors(): void {
    for (const editor of this.schedules.all) editor.setToDefaultSchedule();
    this.parameters.changedParameterDataList.set([]);
    this.fences.resetToDefaultVirtualFence();
  }
}
