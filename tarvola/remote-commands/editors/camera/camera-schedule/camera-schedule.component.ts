/*
 * Edits a device's camera schedule as a whole and decides when that is possible. The rules live in
 * CameraScheduleService; this component derives from it, from the inputs and from the optional
 * provider whether the editor is disabled and whether the rules are shown. A chosen template is
 * checked against the formats on offer before its rules go to the service. The setting to hide
 * formats takes the same way, since the service needs it too.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { EMPTY } from 'rxjs';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { CameraCalendarComponent } from '../../../calendar/camera/camera-calendar/camera-calendar.component';
import { RemoteCommandProviderService } from '../../../command/remote-command-provider';
import { type DraftCameraRule, withChanges } from '../../../model/rule-map';
import { type CameraFormatOption, hasFormatOf } from '../../../schedules/cameras-format.service';
import { TessaryXFileImportService } from '../../../schedules/files/tessary-x-file-import.service';
import { CameraScheduleService } from '../../../schedules/services/camera-schedule.service';
import { ScheduleEditor } from '../../frame/schedule-editor';
import { ScheduleHeaderComponent } from '../../frame/schedule-header/schedule-header.component';
import { ScheduleLoadMenuComponent } from '../../frame/schedule-load-menu/schedule-load-menu.component';
import { ScheduleRemovalWarningComponent } from '../../frame/schedule-removal-warning/schedule-removal-warning.component';
import { ScheduleSaveMenuComponent } from '../../frame/schedule-save-menu/schedule-save-menu.component';
import { CameraRuleComponent } from '../camera-rule/camera-rule.component';

/** Edits the camera schedule. Every result stays in the camera schedule service, where the host reads it. */
@Component({
  selector: 'rc-camera-schedule',
  imports: [
    AlertComponent,
    CameraCalendarComponent,
    CameraRuleComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    NgTemplateOutlet,
    ScheduleHeaderComponent,
    ScheduleLoadMenuComponent,
    ScheduleRemovalWarningComponent,
    ScheduleSaveMenuComponent,
  ],
  host: {
    '[class.changed]': '!readonly() && schedule.isFilledAndChanged() && schedule.isChanged()',
    '[class.greyed-out]': '!readonly() && isDisabled()',
    'data-schedule-type': 'CAMERA',
  },
  templateUrl: './camera-schedule.component.html',
  styleUrl: './camera-schedule.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraScheduleComponent extends ScheduleEditor {
  /**
   * Optional, so the editor also works where no provider is present; allowedCollars then stays
   * undefined and restricts nothing.
   */
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });
  private readonly snackbar = inject(SnackbarService);
  protected readonly fileImport = inject(TessaryXFileImportService);
  protected readonly schedule = inject(CameraScheduleService);

  readonly title = input('Camera Schedule');
  readonly selectedCollarIds = input<readonly number[] | null>();
  readonly isMoreThanOneCameraType = input(false);
  readonly showRemoveSchedule = input(true);

  // Passed on to the rule editors.
  readonly videoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  readonly photoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  /** A rule is then complete without a format. */
  readonly hideCameraFormat = input(false);
  readonly hasHighActivityCameraTrigger = input(false);

  /**
   * EMPTY completes without a value, so without a provider the signal stays undefined.
   */
  private readonly remoteSchedules = toSignal(this.provider?.remoteSchedules$ ?? EMPTY);
  protected readonly allowedCollars = computed(() => this.remoteSchedules()?.CAMERA);

  /**
   * Compares the counts of both lists, not their ids: 2 allowed and 3 selected collars give true.
   * While the allowed list is unknown or no collar is selected, there is no restriction.
   */
  private readonly isOnlyForSomeCollars = computed(() => {
    const [allowed, selected] = [this.allowedCollars(), this.selectedCollarIds()];
    return !!allowed && !!selected?.length && allowed.length !== selected.length;
  });
  /**
   * At the maximum, a schedule that is already being edited stays open, so that work begun is not
   * locked.
   */
  protected readonly isMaxSchedulesReachedAndIsNotEdited = computed(
    () => this.remoteCommands.isMaxSchedulesReached() && !this.schedule.isEdited(),
  );
  private readonly isDisabledByCommand = computed(
    () =>
      this.isMoreThanOneCameraType() || this.isDisabledByEmptySchedule() || this.isMaxSchedulesReachedAndIsNotEdited(),
  );
  /**
   * True when the selected collars are the obstacle and none of the command's own reasons applies,
   * so the two kinds of reason are not reported together.
   */
  protected readonly isUnavailable = computed(() => this.isOnlyForSomeCollars() && !this.isDisabledByCommand());
  protected readonly isDisabled = computed(
    () => this.readonly() || this.isOnlyForSomeCollars() || this.isDisabledByCommand(),
  );

  /**
   * A read-only schedule shows its rules without being expanded first.
   */
  protected readonly showsRules = computed(
    () =>
      this.schedule.isScheduleExpanded() ||
      this.readonly() ||
      (this.schedule.hasDefaultValue() && !this.schedule.isEmptySchedule),
  );

  constructor() {
    super();
    // An effect, because the input still has its default while the constructor runs and may change
    // later. The service has to know it to judge whether a rule without a format is complete.
    effect(() => this.schedule.hideCameraFormat.set(this.hideCameraFormat()));
  }

  protected onTemplateSelected({ schedule }: ScheduleTemplateDto): void {
    const rules = schedule?.cameraScheduleRules;
    // An empty list and no list differ: a template with zero rules sets the empty schedule, while
    // one without a list passes undefined on to loadRules.
    if (rules?.length === 0) this.schedule.setEmptySchedule();
    else this.schedule.loadRules(rules?.map((rule) => this.withSupportedFormat(rule)));
  }

  /**
   * Looks the format up among those of the rule's own mode, so a video rule with a format offered
   * just for photos does not pass. Any mode but VIDEO is checked against the photo formats.
   */
  private withSupportedFormat(rule: DraftCameraRule): DraftCameraRule {
    const formats = rule.cameraScheduleRuleType === 'VIDEO' ? this.videoFormatsOptions() : this.photoFormatsOptions();
    if (hasFormatOf(rule, formats)) return rule;
    this.snackbar.info(
      'One or more camera formats from the template are not supported by this collar. Please select a valid format.',
    );
    // The rest of the rule is kept. With the format cleared, the rule counts as incomplete until
    // another is chosen, unless formats are hidden.
    return withChanges(rule, { cameraFormatId: undefined });
  }
}
