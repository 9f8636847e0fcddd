import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { identityOf } from '#web/parameters/display/parameter-with-data';
import { TessaryXFileImportService } from '#web/remote-commands/schedules/files/tessary-x-file-import.service';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { DeviceConnectionService } from '../../page/device-connection.service';
import { type ConfigurationChanges, ConfigurationWriterService } from '../configuration/configuration-writer.service';
import { LocalUnsavedChangesService, type StoredConfiguration } from './local-unsaved-changes.service';

/** One edit that nobody has agreed to lose. */
interface WaitingEdit {
  timestamp: number;
  /** The devices for which it was entered, and those that have neither taken it nor got it back. */
  deviceIds: readonly number[];
  waitingIds: readonly number[];
  content: unknown;
  restore(): void;
}

const timeout = 60 * 60 * 1000;

/**
 * Fills the editors with what a device holds, or several that are edited together, and keeps the edits apart from it.
 * Edits that are still there when the editors close are set aside for the devices, for an hour and in memory only.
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
  /** From the oldest to the newest. */
  private drafts: readonly WaitingEdit[] = [];

  /** The devices whose editors are open. */
  private openIds?: readonly number[];
  private loaded?: string;

  constructor() {
    const loss = 'Unsaved changes in the configuration of connected devices would be lost.';
    askBeforeEnding(loss, () => this.wouldEndingLose());
  }

  /**
   * Opens the devices' editors, or brings them up to date. Edits stay, as changes of what has just been loaded.
   * Call it in an effect: it waits until a write has ended, because until then a device holds only a part of what was
   * confirmed, and while something could be lost.
   */
  follow(deviceIds: readonly number[], stored: StoredConfiguration): void {
    const isOpen = this.openIds !== undefined && keyOf(this.openIds) === keyOf(deviceIds);
    const configuration = sortedJson(stored);
    const isNews = this.loaded !== configuration;
    const isBeingWritten = deviceIds.some((id) => this.connections.writingDeviceIds().includes(id));
    if (isOpen && (isBeingWritten || (isNews && this.wouldLoadingLose()))) {
      // Whatever happens meanwhile, the editors then take what the devices hold.
      this.loaded = undefined;
      return;
    }
    if (isOpen && !isNews) return;
    this.loaded = configuration;
    untracked(() => (isOpen ? this.unsavedChanges.follow(stored) : this.open(deviceIds, stored)));
  }

  /**
   * Closes the devices' editors once the caller names others or ends. Whoever has agreed to lose the edits has emptied
   * them before. Call it before `follow`, in an injection context.
   */
  closeAfter(deviceIds: () => readonly number[]): void {
    const key = computed(() => keyOf(deviceIds()));
    effect((onCleanup) => {
      const openKey = key();
      onCleanup(() => this.close(openKey));
    });
  }

  /** What a device has taken no longer waits for it. */
  endWrite(deviceId: number, changes: ConfigurationChanges): void {
    const taken = contentsOf(changes);
    this.endWaiting([deviceId], ({ content }) => taken.includes(content));
  }

  /** Whether the end of the pages would lose edits. A write that is under way has its own reason to ask before the end. */
  private wouldEndingLose(): boolean {
    const isIdle = (id: number) => !this.connections.writingDeviceIds().includes(id);
    const isSetAside = this.drafts.some((draft) => isRecent(draft) && draft.waitingIds.some(isIdle));
    return isSetAside || (this.openIds !== undefined && this.unsavedChanges.hasUnsavedChanges());
  }

  /** The drawing of a fence ends when its editor is loaded, and a file that is on its way is dropped. */
  private wouldLoadingLose(): boolean {
    return !!this.fences.objection() || this.fileImport.loading();
  }

  private open(deviceIds: readonly number[], stored: StoredConfiguration): void {
    this.openIds = deviceIds;
    this.unsavedChanges.openEditors();
    this.unsavedChanges.follow(stored);
    const isMeant = (draft: WaitingEdit) => isRecent(draft) && deviceIds.every((id) => draft.deviceIds.includes(id));
    const drafts = this.drafts.filter(
      (draft) => isMeant(draft) && draft.waitingIds.some((id) => deviceIds.includes(id)),
    );
    if (drafts.length === 0) return;
    for (const draft of drafts) draft.restore();
    this.endWaiting(deviceIds, isMeant);
    // The devices may have taken the edits meanwhile, or be taking them.
    this.unsavedChanges.follow(stored);
    this.writer.returnEdits(deviceIds);
    if (this.unsavedChanges.hasUnsavedChanges()) {
      const devices = deviceIds.length > 1 ? 'devices' : 'device';
      this.snackbar.info(`Restored unsaved changes for ${devices} ${deviceIds.join(', ')}.`);
    }
  }

  private close(key: string): void {
    if (!this.openIds || keyOf(this.openIds) !== key) return;
    this.fences.keepOpenDrawing();
    this.drafts = [...this.drafts, ...this.toDrafts(this.openIds)];
    this.unsavedChanges.clearEditors();
    this.openIds = undefined;
  }

  private endWaiting(deviceIds: readonly number[], isMeant: (draft: WaitingEdit) => boolean): void {
    this.drafts = this.drafts
      .map((draft) =>
        isMeant(draft) ? { ...draft, waitingIds: draft.waitingIds.filter((id) => !deviceIds.includes(id)) } : draft,
      )
      .filter(({ waitingIds }) => waitingIds.length > 0);
  }

  private toDrafts(deviceIds: readonly number[]): WaitingEdit[] {
    const { parameters, fenceRules } = this.writer.edits();
    const editors = this.schedules.editedServices();
    const drafts = [
      ...parameters.map((edit) => ({ content: edit, restore: () => this.restoreParameter(edit) })),
      ...editors.map((editor) => ({ content: editor.toDeviceSchedule(), restore: editor.toDraft() })),
      ...(fenceRules ? [{ content: fenceRules, restore: this.fencesToDraft() }] : []),
    ];
    const waiting = { timestamp: Date.now(), deviceIds, waitingIds: deviceIds };
    return drafts.map(({ content, restore }) => ({ ...waiting, content: sortedJson(content), restore }));
  }

  private restoreParameter(edit: ParameterDataEntry): void {
    const isOther = (entry: ParameterDataEntry) => identityOf(entry) !== identityOf(edit);
    this.parameters.changedParameterDataList.update((edits) => [...edits.filter(isOther), edit]);
  }

  private fencesToDraft(): () => void {
    const [fences, isRemoved] = [this.fences.allPolygons(), this.fences.isEmptyVirtualFence()];
    return () => {
      this.fences.resetVirtualFence();
      this.fences.updateAndShowPolygons(fences);
      this.fences.isEmptyVirtualFence.set(isRemoved);
    };
  }
}

const isRecent = ({ timestamp }: WaitingEdit) => Date.now() - timestamp <= timeout;

/** As texts, which are equal when the edits are. */
const contentsOf = ({ parameters, schedules, fenceRules }: ConfigurationChanges): unknown[] =>
  [...parameters, ...schedules, ...(fenceRules ? [fenceRules] : [])].map(sortedJson);

function keyOf(deviceIds: readonly number[]): string {
  return deviceIds.toSorted((first, second) => first - second).join();
}
