import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { FencePolygon } from '#web/map/virtual-fence/fence-polygon';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import type { ScheduleDraft } from '#web/remote-commands/schedules/services/edited-schedule';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { LocalUnsavedChangesService } from './local-unsaved-changes.service';

/** Holds only what was changed. */
interface DeviceDraft {
  timestamp: number;
  changedParameterDataList?: ParameterDataEntry[];
  fence?: { virtualFencePolygons: FencePolygon[]; isEmptyVirtualFence: boolean };
  schedules: ScheduleDraft[];
}

const timeout = 60 * 60 * 1000;

/** Keeps, for an hour and in memory only, the edits of a device that drops out while its sidebar is open. */
@Injectable({ providedIn: 'root' })
export class LocalDeviceDraftService {
  private readonly parameters = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);
  private readonly fences = inject(VirtualFenceService);
  private readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private readonly drafts = new Map<number, DeviceDraft>();

  /** The device whose sidebar is open. */
  deviceId?: number;

  constructor() {
    inject(DeviceConnectionService)
      .deviceLeft$.pipe(takeUntilDestroyed())
      .subscribe((deviceId) => {
        if (deviceId !== this.deviceId) return;
        this.saveDraft(deviceId);
        this.unsavedChanges.clearEditors();
      });
  }

  hasDraft(deviceId: number): boolean {
    const draft = this.drafts.get(deviceId);
    if (draft && Date.now() - draft.timestamp > timeout) this.clearDraft(deviceId);
    return this.drafts.has(deviceId);
  }

  /** Takes the place of an older draft, also when there is nothing to keep. */
  saveDraft(deviceId: number): boolean {
    this.clearDraft(deviceId);
    if (!this.unsavedChanges.hasUnsavedChanges()) return false;
    const draft: DeviceDraft = {
      timestamp: Date.now(),
      schedules: this.schedules.editedServices().map((editor) => editor.toDraft()),
    };
    if (this.parameters.isChanged()) {
      draft.changedParameterDataList = structuredClone(this.parameters.changedParameterDataList());
    }
    if (this.fences.isVirtualFenceChanged()) {
      draft.fence = {
        virtualFencePolygons: structuredClone(this.fences.allPolygons()),
        isEmptyVirtualFence: this.fences.isEmptyVirtualFence(),
      };
    }
    this.drafts.set(deviceId, draft);
    return true;
  }

  /** The stores' baselines stay, so the draft counts as a change of what has just been loaded. */
  restoreDraft(deviceId: number): boolean {
    const draft = this.hasDraft(deviceId) && this.drafts.get(deviceId);
    if (!draft) return false;
    if (draft.changedParameterDataList) this.parameters.changedParameterDataList.set(draft.changedParameterDataList);
    if (draft.fence) {
      this.fences.allPolygons.set(draft.fence.virtualFencePolygons);
      this.fences.isEmptyVirtualFence.set(draft.fence.isEmptyVirtualFence);
    }
    for (const schedule of draft.schedules) schedule.restore();
    this.clearDraft(deviceId);
    return true;
  }

  clearDraft(deviceId: number | undefined): void {
    if (deviceId !== undefined) this.drafts.delete(deviceId);
  }
}
