import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import { askBeforeEnding } from '#web/core/services/ending.service';
import type { FencePolygon } from '#web/map/virtual-fence/fence-polygon';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { TessaryXFileImportService } from '#web/remote-commands/schedules/files/tessary-x-file-import.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { type ConfigurationChanges, ConfigurationWriterService } from '../configuration/configuration-writer.service';
import { LocalUnsavedChangesService, type StoredConfiguration } from './local-unsaved-changes.service';

/** Holds only what was changed. */
interface DeviceDraft {
  timestamp: number;
  /** A write that ends well leaves nothing of it, and until then the write has its own reason to ask before the end. */
  isBeingWritten: boolean;
  /** Every edit in it, and the devices that have not taken them all. */
  edits: readonly unknown[];
  lackingIds: readonly number[];
  changedParameterDataList?: ParameterDataEntry[];
  fence?: { virtualFencePolygons: FencePolygon[]; isEmptyVirtualFence: boolean };
  /** Each puts one schedule back. */
  schedules: (() => void)[];
}

const timeout = 60 * 60 * 1000;

/**
 * Keeps the edits of a device, or of several that are edited together, apart from what is loaded into their editors.
 * They also outlast, for an hour and in memory only, that the devices drop out while their sidebar is open.
 */
@Injectable({ providedIn: 'root' })
export class LocalDeviceDraftService {
  private readonly parameters = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);
  private readonly fences = inject(VirtualFenceService);
  private readonly snackbar = inject(SnackbarService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly writer = inject(ConfigurationWriterService);
  private readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private readonly fileImport = inject(TessaryXFileImportService);
  private readonly drafts = new Map<string, DeviceDraft>();

  /** The devices whose editors are open. */
  private openIds?: readonly number[];
  private loaded?: string;

  constructor() {
    const loss = 'Unsaved changes in the configuration of connected devices would be lost.';
    askBeforeEnding(loss, () => this.wouldEndingLose());
    this.connections.deviceLeft$.pipe(takeUntilDestroyed()).subscribe((leftId) => {
      const isOneLeft = this.openIds?.some((id) => id !== leftId && this.connections.find(id));
      if (!this.openIds?.includes(leftId) || isOneLeft) return;
      this.saveDraft(this.openIds);
      this.unsavedChanges.clearEditors();
    });
  }

  /**
   * Opens the devices' editors, or brings them up to date. Edits stay, as changes of what has just been loaded.
   * Call it in an effect: it waits until a write has ended, because until then a device holds only a part of what was
   * confirmed, and while something could be lost.
   */
  follow(deviceIds: readonly number[], stored: StoredConfiguration): void {
    const configuration = sortedJson(stored);
    const isOpen = this.isOpen(deviceIds);
    const isNews = this.loaded !== configuration;
    const isBeingWritten = deviceIds.some((id) => this.connections.writingDeviceIds().includes(id));
    if (isOpen && (isBeingWritten || (isNews && this.wouldLose(deviceIds)))) {
      // Whatever happens meanwhile, the editors then take what the devices hold.
      this.loaded = undefined;
      return;
    }
    if (isOpen && !isNews) return;
    this.loaded = configuration;
    untracked(() => this.load(deviceIds, stored, isOpen));
  }

  /** Whether the devices' editors hold something, or it is set aside until the devices are back. */
  hasEdits(deviceIds: readonly number[]): boolean {
    return (this.isOpen(deviceIds) && this.unsavedChanges.hasEdits()) || !!this.findDraft(keyOf(deviceIds));
  }

  /** Whether the end of the pages would lose edits: those in the open editors, or those that are set aside. */
  private wouldEndingLose(): boolean {
    const isEditing = this.openIds !== undefined && this.unsavedChanges.hasUnsavedChanges();
    return isEditing || [...this.drafts.keys()].some((key) => this.findDraft(key)?.isBeingWritten === false);
  }

  /** Call it before the open editors go for a while. */
  keepEdits(): void {
    if (this.openIds && this.unsavedChanges.hasEdits()) this.saveDraft(this.openIds);
  }

  /**
   * Call it when a write has ended: its edits may have been set aside meanwhile, or earlier for other devices as well.
   * A draft is done when each of its devices has taken the same edits, together with the others or alone.
   */
  endWrite(deviceIds: readonly number[], failedIds: readonly number[], changes: ConfigurationChanges): void {
    const written = editsIn(changes);
    for (const [key, draft] of this.drafts) {
      if (key === keyOf(deviceIds)) draft.isBeingWritten = false;
      if (!draft.edits.every((edit) => written.includes(edit))) continue;
      draft.lackingIds = draft.lackingIds.filter((id) => failedIds.includes(id) || !deviceIds.includes(id));
      if (draft.lackingIds.length === 0) this.drafts.delete(key);
    }
  }

  /**
   * Empties the devices' editors once the caller names others or ends. Only what is being written is set aside, because
   * the write may fail. Call it before `follow`, in an injection context.
   */
  closeAfter(deviceIds: () => readonly number[]): void {
    const key = computed(() => keyOf(deviceIds()));
    effect((onCleanup) => {
      const openKey = key();
      onCleanup(() => this.close(openKey));
    });
  }

  /** One of several devices could not be read: the open edits are for the others from now on. Call it before it leaves them. */
  giveUp(deviceId: number): void {
    this.openIds = this.openIds?.filter((id) => id !== deviceId);
  }

  private close(key: string): void {
    if (!this.openIds || keyOf(this.openIds) !== key) return;
    if (!this.unsavedChanges.hasUnsavedChanges()) this.keepEdits();
    this.unsavedChanges.clearEditors();
    this.openIds = undefined;
  }

  private findDraft(key: string): DeviceDraft | undefined {
    const draft = this.drafts.get(key);
    return draft && Date.now() - draft.timestamp <= timeout ? draft : undefined;
  }

  /** Takes the place of an older draft, also when there is nothing to keep. */
  private saveDraft(deviceIds: readonly number[]): boolean {
    this.clearDraft(deviceIds);
    if (!this.unsavedChanges.hasEdits()) return false;
    const editors = this.schedules.editedServices();
    const draft: DeviceDraft = {
      timestamp: Date.now(),
      isBeingWritten: !this.unsavedChanges.hasUnsavedChanges(),
      edits: editsIn({ ...this.writer.edits(), schedules: editors.map((editor) => editor.toDeviceSchedule()) }),
      lackingIds: deviceIds,
      schedules: editors.map((editor) => editor.toDraft()),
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
    this.drafts.set(keyOf(deviceIds), draft);
    return true;
  }

  private restoreDraft({ changedParameterDataList, fence, schedules }: DeviceDraft): void {
    if (changedParameterDataList) this.parameters.changedParameterDataList.set(changedParameterDataList);
    if (fence) {
      this.fences.resetVirtualFence();
      this.fences.updateAndShowPolygons(fence.virtualFencePolygons);
      this.fences.isEmptyVirtualFence.set(fence.isEmptyVirtualFence);
    }
    for (const restoreSchedule of schedules) restoreSchedule();
  }

  private clearDraft(deviceIds: readonly number[]): void {
    this.drafts.delete(keyOf(deviceIds));
  }

  private load(deviceIds: readonly number[], stored: StoredConfiguration, isOpen: boolean): void {
    const draft = this.findDraft(keyOf(deviceIds));
    this.clearDraft(deviceIds);
    this.openIds = deviceIds;
    if (!isOpen) this.unsavedChanges.openEditors();
    this.unsavedChanges.follow(stored);
    if (draft) {
      this.restoreDraft(draft);
      // The devices may have taken the edits before they dropped out, or be taking them. One that is away lacks them.
      if (!this.isOneAway(deviceIds)) this.unsavedChanges.follow(stored);
      else this.parameters.countAsChanges();
    }
    if (draft?.isBeingWritten) this.writer.returnEdits(deviceIds);
    if (draft && this.unsavedChanges.hasUnsavedChanges()) {
      const devices = deviceIds.length > 1 ? 'devices' : 'device';
      this.snackbar.info(`Restored unsaved changes for ${devices} ${deviceIds.join(', ')}.`);
    }
  }

  /**
   * The drawing of a fence ends when its editor is loaded, and a file that is on its way is dropped. And while one of
   * several devices is away, an edit that only this one needs would count as done, as the others hold its value.
   */
  private wouldLose(deviceIds: readonly number[]): boolean {
    if (this.fences.objection() || this.fileImport.loading()) return true;
    return this.isOneAway(deviceIds) && this.unsavedChanges.hasEdits();
  }

  private isOneAway(deviceIds: readonly number[]): boolean {
    const present = this.connections.deviceConnections().map(({ deviceId }) => deviceId);
    return deviceIds.some((id) => !present.includes(id));
  }

  private isOpen(deviceIds: readonly number[]): boolean {
    return this.openIds !== undefined && keyOf(this.openIds) === keyOf(deviceIds);
  }
}

/** As texts, which are equal when the edits are. */
const editsIn = ({ parameters, schedules, fenceRules }: ConfigurationChanges): unknown[] =>
  [...parameters, ...schedules, ...(fenceRules ? [fenceRules] : [])].map(sortedJson);

function keyOf(deviceIds: readonly number[]): string {
  return deviceIds.toSorted((first, second) => first - second).join();
}
