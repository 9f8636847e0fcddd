import { computed, effect, inject, InjectionToken, linkedSignal, type Signal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import { Subscription } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import type { RemoteCommandModalData } from '#web/core/desktop/remote-command-modal-data';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import type { CategoryTitle, CustomCategory } from '#web/parameters/view/parameter-view-types';
import { DropOffCommandService } from '../command/drop-off/drop-off-command.service';
import type { CollarShare } from '../command/drop-off/drop-off-schedule/drop-off-schedule.component';
import { EditVerdictService } from '../command/edit-verdict.service';
import { isGsm, permanentEndDate } from '../command/permanent-end';
import { RemoteCommandProviderService } from '../command/remote-command-provider';
import { RemoteCommandsService } from '../command/remote-commands.service';
import { CamerasFormatService } from '../schedules/cameras-format.service';
import { ScheduleServices } from '../schedules/schedule-services';
import { CommandValidation } from './command-validation';
import type { FencePositions } from './fence-positions';
import { ParameterHints } from './parameter-hints';

export const REMOTE_COMMAND_MODAL_SERVICE = new InjectionToken<RemoteCommandModalViewModel>(
  'REMOTE_COMMAND_MODAL_SERVICE',
);

const tabs: readonly CategoryTitle[] = [
  { value: 'GPS', label: 'GPS Schedule' },
  { value: 'PROXIMITY', label: 'Proximity Schedule' },
  { value: 'COMMUNICATION', label: 'Communication Schedule' },
  { value: 'VHF', label: 'Beacon Schedule' },
  { value: 'CAMERA', label: 'Camera Schedule' },
  { value: 'VIRTUAL_FENCE', label: 'Virtual Fence Schedule' },
  { value: 'VIRTUAL_FENCE_MAP', label: 'Virtual Fence Map' },
  { value: 'DUVRIN_GPS', label: 'Duvrin GPS Schedule' },
  { value: 'DROP_OFF', label: 'Drop Off' },
];

/**
 * The state of one remote-command dialog. It sets the application's editing services up and empties them again; the
 * host's subclass adds the search for collars and the sending.
 */
export abstract class RemoteCommandModalViewModel {
  readonly data = inject<RemoteCommandModalData | null>(MAT_DIALOG_DATA) ?? {};
  readonly provider = inject(RemoteCommandProviderService);
  readonly builder = inject(RemoteCommandsService);
  readonly schedules = inject(ScheduleServices);
  readonly validation = new CommandValidation();
  readonly hints = new ParameterHints();
  protected readonly dropOffs = inject(DropOffCommandService);
  protected readonly parameterStore = inject(ParameterDataService);
  protected readonly fence = this.schedules.VIRTUAL_FENCE_MAP;
  private readonly cameraFormats = inject(CamerasFormatService);
  private readonly verdict = inject(EditVerdictService);
  private readonly links = new Subscription();

  abstract readonly canSendCommands: Signal<boolean>;
  abstract readonly userAccess: readonly UserAccess[];
  abstract readonly mapPreferences: Signal<UserPreferencesDto | undefined>;
  abstract readonly positions: FencePositions;
  abstract readonly allDropOffIds: Signal<number[]>;
  /** The collars that have the present command already, from a send of which a part failed. */
  abstract readonly alreadySentIds: Signal<number[]>;

  constructor() {
    effect(() =>
      this.schedules.CAMERA.abilities.set({
        VIDEO: this.videoFormatsOptions(),
        PICTURE: this.photoFormatsOptions(),
        hasHighActivityTrigger: this.builder.hasHighActivityCameraTrigger(),
      }),
    );
  }

  readonly isTerminal = this.data.isTerminal ?? false;
  private readonly givenTypes = (this.data.schedules ?? []).map(({ scheduleType }) => scheduleType);
  /** The given content has a schedule that no editor can show, and that therefore stays out of the command. */
  readonly leavesScheduleOut = !this.data.readonly && this.givenTypes.includes('HIGH_ACTIVITY_GPS');
  /** The dialog starts empty for several collars, and yet replaces what is stored for each. */
  readonly replacesStoredCommands =
    this.isTerminal && !!this.data.isEditTerminalCommand && (this.data.selectedDeviceIds?.length ?? 0) > 1;
  /** The command was sent or written. It never goes back. */
  readonly isConfirmed = signal(false);
  readonly isReadonly = computed(() => !!this.data.readonly || this.isConfirmed());

  readonly selectedIds = this.builder.selectedCollarIds;
  readonly isEditorShown = computed(() => this.selectedIds().length > 0 && this.canSendCommands());

  readonly categories = toSignal(this.provider.parameterCategories$);
  readonly subsystems = toSignal(this.provider.parameterSubsystems$);
  readonly videoFormatsOptions = toSignal(this.cameraFormats.videoFormatsOptions$);
  readonly photoFormatsOptions = toSignal(this.cameraFormats.photoFormatsOptions$);
  readonly filteredParameters = computed(() => {
    const offered = new Set(this.builder.deviceTypeParameterConfig()?.map(({ parameterId }) => parameterId));
    return (this.builder.parameters() ?? []).filter(({ id }) => offered.has(id));
  });

  private readonly scheduleResponse = toSignal(this.provider.remoteSchedules$);
  /** Only new offers tell something of a collar that was just added. */
  readonly virtualFenceNotAvailableForIds = computed(() => {
    const offers = this.scheduleResponse();
    return offers ? untracked(this.selectedIds).filter((id) => !offers.VIRTUAL_FENCE?.includes(id)) : [];
  });
  readonly permanentEndDate = computed(() => permanentEndDate(this.builder.isGsmSelected()));
  readonly permanentEndDateByCollar = computed(() =>
    Object.fromEntries(this.builder.selectedRecords().map((collar) => [collar.id, permanentEndDate(isGsm(collar))])),
  );

  readonly configCategoryTitles = computed(() => tabs.filter(({ value }) => this.hasTab(value)));
  /** A parameter category's id or a tab's value. An editor that is drawn anew starts at its first tab. */
  readonly selectedTab = linkedSignal({ source: this.isEditorShown, computation: () => '' });
  readonly isDropOffTabSelected = computed(() => this.selectedTab() === 'DROP_OFF' && this.hasTab('DROP_OFF'));

  readonly title = computed(() => {
    const devices = `Device ${this.selectedIds().join(',')}`;
    if (this.isConfirmed()) return this.isTerminal ? 'Terminal Command Written' : 'Remote Command Sent';
    if (this.data.readonly) return `${devices} - ${this.isTerminal ? 'Terminal Command' : 'Schedules'}`;
    if (!this.isTerminal) return 'New Remote Command';
    return this.data.isEditTerminalCommand ? 'Edit Terminal Command' : 'New Terminal Command';
  });

  /** What shows an error never leaves, whatever the cloud says; of a terminal command it says nothing. */
  private readonly objection = computed(() =>
    this.verdict.objection({
      parameters: this.builder.parameters(),
      configs: this.builder.deviceTypeParameterConfig(),
      subsystems: this.subsystems(),
    }),
  );

  private readonly content = computed(() =>
    JSON.stringify([
      this.schedules.editedServices().map(({ scheduleType, rules }) => [scheduleType, rules()]),
      this.parameterStore.updatedParameterDataList(),
      this.fence.isEmptyVirtualFence() || this.fence.constructionRules(),
    ]),
  );
  /** What the dialog was opened with, until the user sends it. */
  protected readonly loadedContent = signal('');
  /** Closing the dialog would lose what the user has drawn, entered or tried to send. */
  protected readonly hasUnsentEdits = computed(
    () =>
      !this.isReadonly() &&
      (!!this.fence.objection() || (this.builder.isFilled() && this.content() !== this.loadedContent())),
  );

  readonly sendTooltip = computed(() => {
    const objection = this.objection();
    if (objection) return objection;
    const state = this.isTerminal ? undefined : this.validation.state();
    if (state === 'error') return 'Invalid command';
    if (state === 'loading') return 'Waiting for validation';
    if (!this.builder.isFilled()) return 'Empty command';
    return this.isTerminal ? 'Write command on terminal' : 'Send';
  });

  readonly isSendEnabled = computed(() => {
    if (this.isReadonly() || !this.canSendCommands() || this.isDropOffTabSelected()) return false;
    if (!this.isTerminal && (this.builder.isGlobalstarSelected() || this.validation.state() !== 'valid')) return false;
    return this.builder.isFilled() && !this.objection() && this.builder.commands().length > 0;
  });

  /** The ids of the collars that a text suggests. */
  abstract filterCollars(text: string): number[];
  /** Tells whether the text named a collar. `highlightedId` is the suggestion that the arrow keys have reached. */
  abstract addByText(text: string, highlightedId?: number): boolean;
  abstract onSendRemoteCommand(): void;
  abstract onSubmitFireDropOff(): void;
  abstract onAddShare(collarId: number): void;
  abstract onEditShare(share: CollarShare): void;
  abstract onDeleteShare(share: CollarShare): void;
  abstract onResized(isFullScreen: boolean): void;
  abstract onClose(): void;

  init(): void {
    const { remote = true, readonly, selectedDeviceIds } = this.data;
    this.schedules.isCommandOpen.set(true);
    this.fence.hasEmptyVirtualFence.set(true);
    this.provider.isRemote.set(remote);
    this.builder.ignoreShortHeaderMessage.set(this.isTerminal);
    this.dropOffs.reset();
    this.loadContent();
    const givenIds = new Set(this.data.parameterDataList?.map(({ parameterId }) => parameterId));
    if (this.builder.parameters()?.some(({ id, advanced }) => advanced && givenIds.has(id))) {
      this.builder.basicOrAdvanced.set('advanced');
    }
    this.provider.selectedCollarIds.set([...(selectedDeviceIds ?? [])]);

    // A stored command stays as it is, whatever its collars offer by now: what an edited one lost here, the terminal would
    // lose with the next write. Validation drops what a change of the selection leaves without a taker.
    if (!readonly && !this.isTerminal) this.links.add(this.validation.run().subscribe());
  }

  destroy(): void {
    this.links.unsubscribe();
    this.validation.reset();
    this.builder.ignoreShortHeaderMessage.set(false);
    this.provider.isRemote.set(true);
    this.provider.selectedCollarIds.set([]);
    this.clearAll();
    this.fence.hasEmptyVirtualFence.set(false);
    this.schedules.isCommandOpen.set(false);
  }

  addCollars(ids: readonly number[]): void {
    this.provider.selectedCollarIds.set([...new Set([...this.selectedIds(), ...ids])]);
  }

  onRemoveCollar(collarId: number): void {
    this.provider.selectedCollarIds.set(this.selectedIds().filter((id) => id !== collarId));
    if (this.selectedIds().length === 0) this.clearAll();
  }

  getTooltip(collarId: number): string {
    const collar = this.builder.selectedRecords().find(({ id }) => id === collarId);
    return collar?.shares?.find(({ role }) => role === 'OWNER')?.email ?? `Collar Id: ${collarId}`;
  }

  /** Drops every pending change. What a terminal holds is none: a write without it would delete it there. */
  onClear(): void {
    if (this.isTerminal) return this.loadContent();
    this.schedules.discardEdits();
    this.parameterStore.discardEdits();
    this.fence.resetToDefaultVirtualFence();
  }

  /** Makes what was sent the baseline. */
  protected showAsSent(command: CustomerNewRemoteCommandDto): void {
    this.links.unsubscribe();
    this.schedules.initializeSchedules(command.schedules, { isRemote: true });
    this.parameterStore.init(command.parameterDataList ?? []);
    this.fence.initialize(command.virtualFenceConstructionRules);
    this.isConfirmed.set(true);
  }

  /** Puts what the dialog was opened with in the place of all edits. */
  private loadContent(): void {
    const { readonly, updateDefault, schedules, parameterDataList, virtualFenceConstructionRules } = this.data;
    const hasSchedules = !!schedules?.length;
    this.clearAll();
    this.builder.updateParameterDataList(parameterDataList ?? [], readonly);
    this.schedules.initializeSchedules(schedules, {
      markEdited: hasSchedules,
      keepDefaultsEmpty: hasSchedules && !updateDefault,
      isRemote: true,
      isWrittenByShell: this.isTerminal,
    });
    this.fence.initialize(virtualFenceConstructionRules, !readonly);
    this.loadedContent.set(this.content());
  }

  private clearAll(): void {
    this.schedules.resetSchedules();
    this.parameterStore.reset();
    this.fence.resetVirtualFence();
    this.fence.initialize([]);
  }

  private hasTab(tab: CustomCategory): boolean {
    // A stored schedule that is not on offer can still be in the way of a new write.
    if (this.isTerminal && !this.isReadonly() && this.givenTypes.some((type) => type === tab)) return true;
    if (this.isTerminal && ['VIRTUAL_FENCE', 'VIRTUAL_FENCE_MAP', 'DROP_OFF'].includes(tab)) return false;
    if (tab === 'DROP_OFF') {
      const collars = this.builder.selectedRecords();
      return !this.isReadonly() && collars.some((collar) => collar.internalDropOffId || collar.externalDropOffId);
    }
    if (tab === 'VIRTUAL_FENCE_MAP') {
      return this.hasTab('VIRTUAL_FENCE') || this.fence.isEmptyVirtualFence() || this.fence.allPolygons().length > 0;
    }
    const isOffered = !this.isReadonly() && !!this.scheduleResponse()?.[tab]?.length;
    const shown = [...this.schedules.defaultSchedules(), ...this.schedules.editedServices()];
    return isOffered || shown.some(({ scheduleType }) => scheduleType === tab);
  }
}
