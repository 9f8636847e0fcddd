/*
 * Decides which schedule editors and warnings are shown, and turns the host's inputs into the
 * settings that each editor gets. Visibility follows from three sources: the host's force and
 * restrict lists, the data in the schedule services, and the types that the selected collars may
 * receive. Those permitted types come from an input or, without it, from an optional provider.
 * Edits do not travel back through the inputs: a submit reads the services at that moment and
 * emits the result. Since nearly everything is derived from signals, a reload of the services or a
 * new selection updates the view without any call from the host.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { EMPTY } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { RemoteSchedulesDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { VirtualFenceViewComponent } from '#web/map-pages/virtual-fence-view/virtual-fence-view.component';
import type { MapPositionsList } from '#web/map/library/items/map-positions-list';
import type { FenceRules } from '#web/map/virtual-fence/fence-rules';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { RemoteCommandProviderService } from '../../command/remote-command-provider';
import { CameraScheduleComponent } from '../../editors/camera/camera-schedule/camera-schedule.component';
import { GenericScheduleComponent } from '../../editors/generic-schedule/generic-schedule.component';
import { PERMANENT_END_DATE, PERMANENT_START_DATE } from '../../model/schedule-limits';
import { type RuleScheduleType, type ScheduleKey, scheduleTypeLabel } from '../../model/schedule-types';
import type { CameraFormatOption } from '../cameras-format.service';
import { TessaryXFileImportService } from '../files/tessary-x-file-import.service';
import { ScheduleServices } from '../schedule-services';

/**
 * A missing map and a missing entry mean the same to the readers below: no message, and rules that
 * are not hidden.
 */
type ByKey<Value> = ReadonlyMap<ScheduleKey, Value> | null;

/**
 * The schedule editors of one command, device or template, with the device-state warnings between them. The rules
 * live in the schedule services, which a host may reload at any time.
 */
@Component({
  selector: 'rc-schedule-view',
  imports: [
    AlertComponent,
    CameraScheduleComponent,
    GenericScheduleComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    NgTemplateOutlet,
    VirtualFenceViewComponent,
  ],
  templateUrl: './schedule-view.component.html',
  styleUrl: './schedule-view.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleViewComponent {
  /**
   * Optional, so that the view also works in a host without a command provider. Types are then
   * offered through remoteSchedulesOverride alone.
   */
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });
  private readonly fileImport = inject(TessaryXFileImportService);
  protected readonly schedules = inject(ScheduleServices);
  protected readonly fence = this.schedules.VIRTUAL_FENCE_MAP;

  /**
   * This also affects which blocks appear: a type that the collars could receive but that has no
   * data is not offered in a read-only view.
   */
  readonly readonly = input(false, { transform: booleanAttribute });
  /** The view shows a command that is about to be sent. */
  readonly isConfirmation = input(false, { transform: booleanAttribute });
  /**
   * Null and unset count as an empty selection, for which no type is offered.
   */
  readonly selectedCollarIds = input<readonly number[] | null>();
  /** When it has entries, no other block is shown. */
  readonly onlyShow = input<readonly ScheduleKey[] | null>();
  /** Shown whatever the data. */
  readonly forceShow = input<readonly ScheduleKey[] | null>();
  /**
   * Takes the place of the provider's answer as a whole; the two are not merged. Null or unset
   * falls back to the provider, while an empty object does not and so offers nothing.
   */
  readonly remoteSchedulesOverride = input<RemoteSchedulesDto | null>();
  readonly showSubmit = input(false, { transform: booleanAttribute });
  readonly showClear = input(false, { transform: booleanAttribute });
  readonly showPreview = model(false);

  // The editors.
  readonly showReset = input(false, { transform: booleanAttribute });
  /** A schedule may be emptied, which removes it from the device. */
  readonly showRemoveSchedule = input(true, { transform: booleanAttribute });
  /** Each editor has its own "Discard changes". */
  readonly showScheduleRemove = input(true, { transform: booleanAttribute });
  readonly isRulesDeletable = input(false, { transform: booleanAttribute });
  readonly permanentStartDate = input(PERMANENT_START_DATE);
  readonly permanentEndDate = input(PERMANENT_END_DATE);
  /**
   * Consulted when exactly one collar is selected; see effectivePermanentEndDate.
   */
  readonly permanentEndDateByCollar = input<Readonly<Record<number, string | undefined>> | null>();
  readonly showLoadFromTemplates = input(false, { transform: booleanAttribute });
  readonly showSaveAsTemplate = input(true, { transform: booleanAttribute });
  readonly showImportJson = input(true, { transform: booleanAttribute });
  readonly ignoreShortHeaderMessage = input(false, { transform: booleanAttribute });
  readonly scheduleTitles = input<Partial<Record<ScheduleType, string>> | null>();
  readonly hideRulesByScheduleType = input<ByKey<boolean>>();

  // The camera editor.
  readonly videoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  readonly photoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  readonly hideCameraFormat = input(false, { transform: booleanAttribute });
  readonly hasMultipleCameraTypes = input(false, { transform: booleanAttribute });
  readonly hasHighActivityCameraTrigger = input(false, { transform: booleanAttribute });

  // Warnings.
  readonly showOverrideWarning = input(false, { transform: booleanAttribute });
  /** What the command held when it was opened; only that is warned about. */
  readonly initialScheduleTypes = input<readonly ScheduleType[] | null>();
  /**
   * Unset counts as true, so a host that does not say what was there still gets the warning.
   */
  readonly initialHasVirtualFence = input<boolean | null>();
  readonly warningByScheduleType = input<ByKey<string>>();
  /** Only the GPS editor shows its entry. */
  readonly errorsByScheduleType = input<ByKey<string>>();
  readonly showProximityWarning = input(false, { transform: booleanAttribute });
  readonly showNoCameraWarning = input(false, { transform: booleanAttribute });
  readonly showCameraModeWarning = input(false, { transform: booleanAttribute });
  readonly showNoCameraPermissionWarning = input(false, { transform: booleanAttribute });
  readonly showVfModeOffWarning = input(false, { transform: booleanAttribute });
  readonly showVfModeWarning = input(false, { transform: booleanAttribute });

  // The fence map.
  readonly isAdmin = input(false, { transform: booleanAttribute });
  readonly defaultVirtualFenceConstructionRules = input<FenceRules | null>();
  readonly virtualFenceNotAvailableForIds = input<readonly number[] | null>();
  readonly hideConstructionRules = input(false, { transform: booleanAttribute });
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly isPositionsLoading = input(false, { transform: booleanAttribute });
  readonly userPreferences = input<UserPreferencesDto | null>();

  readonly submitSchedule = output<ScheduleDto[]>();
  readonly clear = output();
  readonly resetToDefaultPolygons = output();
  readonly clickSendCameraRequestPermission = output();
  readonly loadPositions = output<EventRequestDto>();

  /**
   * Undefined until the provider emits. Without a provider EMPTY completes with no value, so it
   * stays undefined. The field has to come after provider, which it reads while the instance is
   * being built.
   */
  private readonly providedSchedules = toSignal(this.provider?.remoteSchedules$ ?? EMPTY);
  private readonly remoteSchedules = computed(() => this.remoteSchedulesOverride() ?? this.providedSchedules());
  private readonly collarIds = computed(() => this.selectedCollarIds() ?? []);

  /**
   * Looks at the keys and not at the counts, so any entry in the map is enough.
   */
  protected readonly isFilled = computed(() => Object.keys(this.schedules.filledCountByKey()).length > 0);
  protected readonly effectivePermanentEndDate = computed(() => {
    // One collar, say [7], leaves others empty and takes the date held for 7, if there is one.
    // With [7, 8] the first part is false and the common date applies, as several collars may
    // differ. With no collar the id is undefined, the lookup finds nothing, and the common date
    // applies too.
    const [id, ...others] = this.collarIds();
    return (others.length === 0 && this.permanentEndDateByCollar()?.[id]) || this.permanentEndDate();
  });
  protected readonly shouldShowVirtualFenceWarning = computed(
    () => this.showOverrideWarning() && (this.initialHasVirtualFence() ?? true),
  );

  /**
   * The checks run from strongest to weakest: forced, then restricted, then data or offer.
   * Swapping the first two would let a restricting list hide a forced map.
   */
  protected readonly hasVirtualFence = computed(() => {
    if (this.forceShow()?.includes('VIRTUAL_FENCE_MAP')) return true;
    // For the map the list settles the matter, with or without fence data. This differs from
    // hasSchedule, where a listed type still needs data or an offer.
    if (this.onlyShow()?.length) return !!this.onlyShow()?.includes('VIRTUAL_FENCE_MAP');
    // A confirmation asks whether the fence is filled, as it shows what is about to be sent.
    // Elsewhere construction rules are enough, be they the service's own or the host's defaults.
    const hasFence = this.isConfirmation()
      ? this.fence.isVirtualFenceFilled()
      : this.fence.constructionRules().length > 0 || !!this.defaultVirtualFenceConstructionRules()?.length;
    // An emptied fence keeps the map in view, so its removal stays visible. The block goes by
    // VIRTUAL_FENCE_MAP, but collars are permitted the type under VIRTUAL_FENCE.
    return hasFence || this.fence.isEmptyVirtualFence() || this.isOffered('VIRTUAL_FENCE');
  });

  /**
   * Nothing is checked or reset here: the services choose what counts as filled, and the edits
   * stay in them after the emission.
   */
  onSubmitChanges(): void {
    this.submitSchedule.emit(this.schedules.filledSchedules());
  }

  /**
   * Changes no rule by itself. The host has to act on both outputs, of which clear is emitted
   * first.
   */
  onClear(): void {
    this.clear.emit();
    this.resetToDefaultPolygons.emit();
  }

  /**
   * A forced type passes at once. A list with entries can only take types away: with onlyShow set
   * to GPS, VHF is hidden even if it has rules, and GPS still needs a default schedule or an
   * offer. An empty list restricts nothing.
   */
  protected hasSchedule(type: ScheduleType): boolean {
    if (this.forceShow()?.includes(type)) return true;
    if (this.onlyShow()?.length && !this.onlyShow()?.includes(type)) return false;
    return this.schedules.defaultSchedules().some(({ scheduleType }) => scheduleType === type) || this.isOffered(type);
  }

  /** What every editor is told of its own type. */
  protected settingsOf(type: ScheduleType) {
    // A title from the host replaces the heading but not the text of the add button, which keeps
    // the default wording. An empty title falls back to the default as well.
    const defaultTitle = `${scheduleTypeLabel(type)} Schedule`;
    const defaults = this.schedules.defaultSchedules();
    // Reset needs a user-defined default schedule of this type to go back to. If the initial types
    // are unknown, the override warning is shown for any type. An emptied schedule of another
    // rule-based type disables this editor, while its own emptiness does not; otherwise the user
    // could not add rules again after a removal.
    return {
      title: this.scheduleTitles()?.[type] || defaultTitle,
      addScheduleText: `Add ${defaultTitle}`,
      showReset:
        this.showReset() && defaults.some(({ scheduleType, userDefined }) => scheduleType === type && userDefined),
      showOverrideWarning: this.showOverrideWarning() && (this.initialScheduleTypes()?.includes(type) ?? true),
      warningMessages: asList(this.warningByScheduleType()?.get(type)),
      hideRules: this.hideRulesByScheduleType()?.get(type) ?? false,
      isDisabledByEmptySchedule: this.schedules.ruleBased.some(
        (service) => service.scheduleType !== type && service.isEmptyScheduleSignal(),
      ),
    };
  }

  /**
   * Extends the common settings with those that depend on the selected collars and on the type's
   * own configuration. An empty schedule needs both the host's permission and a type that supports
   * it.
   */
  protected ruleSettingsOf(type: RuleScheduleType) {
    const allowedCollars = this.remoteSchedules()?.[type];
    const selected = this.collarIds().length;
    // The numbers of collars are compared, not their ids. For selection [1, 2] and allowed [2], 1
    // differs from 2 and the editor is disabled; an empty allowed list disables it too. A type
    // without an entry, or an empty selection, sets no such limit.
    return {
      ...this.settingsOf(type),
      allowedCollars,
      isDisabledByScheduleResponse: !!allowedCollars && selected > 0 && allowedCollars.length !== selected,
      allowEmptySchedule: this.showRemoveSchedule() && this.schedules[type].config.hasEmptySchedule,
      showLoadTessaryXFile: this.fileImport.canLoad(type, this.readonly()),
      errorMessages: type === 'GPS' ? asList(this.errorsByScheduleType()?.get(type)) : undefined,
    };
  }

  /** An editable view offers a type as soon as one selected collar may receive it. */
  private isOffered(type: ScheduleType): boolean {
    // One match is enough here, whereas ruleSettingsOf wants as many allowed collars as selected
    // ones. A type that suits just some of them is therefore shown, but disabled.
    return !this.readonly() && !!this.remoteSchedules()?.[type]?.some((id) => this.collarIds().includes(id));
  }
}

/**
 * Empty text counts as no message and gives undefined, not a list with a blank entry.
 */
function asList(text: string | undefined): string[] | undefined {
  return text ? [text] : undefined;
}
