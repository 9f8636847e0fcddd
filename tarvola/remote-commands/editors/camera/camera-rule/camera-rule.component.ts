/*
 * Brings the editors for one camera rule together around a single stored rule. The rule is read
 * from the schedule service by index, completed with defaults, and turned into the texts, fields
 * and options the template shows. Edits are merged into that completed rule and written back to
 * the service, from which all derived values are computed again. Whether the cycle counts as
 * custom is kept apart, in customRule, since the rule's own fields do not hold it. An effect
 * repairs loaded rules unless the editor is read-only.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { environment } from '#web/core/environment/environment';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { RemoteCommandsService } from '../../../command/remote-commands.service';
import { DAY_SECONDS, newCameraRule, permanentCameraTimes, WEEK_SECONDS } from '../../../model/camera-rule';
import { splitMinutes } from '../../../model/duration-text';
import { type DraftCameraRule, hasFields, withChanges } from '../../../model/rule-map';
import { CameraSliderComponent } from '../../../preview/camera-slider/camera-slider.component';
import { weekdayNames } from '../../../preview/period-texts';
import type { CameraFormatOption } from '../../../schedules/cameras-format.service';
import { CameraScheduleService } from '../../../schedules/services/camera-schedule.service';
import { RuleCardComponent } from '../../frame/rule-card/rule-card.component';
import { RuleDurationComponent } from '../../rule/rule-duration/rule-duration.component';
import { SequenceTimeComponent } from '../../sequence/sequence-time/sequence-time.component';
import { CameraCaptureComponent } from '../camera-capture/camera-capture.component';
import { CameraRepeatComponent } from '../camera-repeat/camera-repeat.component';
import { cameraRuleSummary, getEndString, getStartString } from '../camera-texts';
import { CameraTriggerComponent } from '../camera-trigger/camera-trigger.component';
import {
  applyDefaultRuleValues,
  daysOf,
  endFieldsOf,
  isPermanentCameraRule,
  windowOf,
  withDays,
  withEnd,
  withStart,
  withWindow,
} from '../camera-window';

/** Edits one rule of the camera schedule. The rule itself lives in the schedule service. */
@Component({
  selector: 'rc-camera-rule',
  imports: [
    AlertComponent,
    CameraCaptureComponent,
    CameraRepeatComponent,
    CameraSliderComponent,
    CameraTriggerComponent,
    HeaderGroupComponent,
    MatIconModule,
    RuleCardComponent,
    RuleDurationComponent,
    SequenceTimeComponent,
  ],
  host: { class: 'stack' },
  templateUrl: './camera-rule.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraRuleComponent {
  protected readonly cameraScheduleService = inject(CameraScheduleService);
  private readonly remoteCommandsService = inject(RemoteCommandsService);

  readonly index = input.required<number>();
  readonly order = input.required<number>();
  readonly readonly = input(false);
  readonly videoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  readonly photoFormatsOptions = input<readonly CameraFormatOption[] | null>();
  readonly isRulesDeletable = input(false);
  readonly hideCameraFormat = input(false);
  readonly hasHighActivityCameraTrigger = input(false);

  readonly remove = output<number>();

  protected readonly supportEmail = environment.supportEmail;
  /**
   * Templates reach only members of the component, so the imported functions are handed over here.
   */
  protected readonly edits = { permanentCameraTimes, withDays, withStart, withEnd, withWindow };

  private readonly stored = computed(
    (): DraftCameraRule | undefined => this.cameraScheduleService.rules()[this.index()],
  );
  /**
   * The defaults added here are for display and as a base for edits; computing them writes nothing
   * to the service. A draft without fields is shown as a new rule.
   */
  protected readonly rule = computed(() => {
    const stored = this.stored();
    return applyDefaultRuleValues(hasFields(stored) ? stored : newCameraRule());
  });

  /** The rule as last written under "Custom": a stored cycle of one or seven days does not tell that by itself. */
  private readonly customRule = signal<DraftCameraRule | null>(null);
  /**
   * With a cycle of one or seven days the window falls on the same time of day in each cycle; with
   * 44 hours, for example, it wanders.
   */
  private readonly hasClockHours = computed(() => [DAY_SECONDS, WEEK_SECONDS].includes(this.rule().cycleTime));
  /**
   * Compares object identity, not content. A newly loaded rule is another object, so a cycle of
   * seven days then reads as Weekly again, while a cycle of 44 hours is custom in any case.
   */
  protected readonly isCustom = computed(() => !this.hasClockHours() || this.customRule() === this.stored());

  protected readonly isExpanded = computed(() => !!this.cameraScheduleService.isRuleExpanded()[this.index()]);
  protected readonly isPermanent = computed(() => isPermanentCameraRule(this.rule()));
  protected readonly days = computed(() => daysOf(this.rule()));
  protected readonly window = computed(() => windowOf(this.rule()));
  protected readonly start = computed(() => ({
    text: getStartString(this.rule()),
    fields: splitMinutes(this.window().offset),
  }));
  /**
   * Weekdays are filled for a weekly cycle alone. The hour limit of 24 depends on the cycle's
   * length and not on isCustom, so a custom cycle of exactly one day has it too; other cycles pass
   * no limit.
   */
  protected readonly end = computed(() => ({
    text: getEndString(this.rule()),
    fields: endFieldsOf(this.rule()),
    weekdays: this.rule().cycleTime === WEEK_SECONDS ? weekdayNames(this.days().startTime) : [],
    maxHour: this.hasClockHours() ? 24 : undefined,
  }));
  /**
   * A rule whose mode is not set yet gets the photo formats, and a list that is not there yet
   * becomes an empty one.
   */
  protected readonly cameraFormatsOptions = computed(
    () =>
      (this.rule().cameraScheduleRuleType === 'VIDEO' ? this.videoFormatsOptions() : this.photoFormatsOptions()) ?? [],
  );
  protected readonly summary = computed(() =>
    cameraRuleSummary(this.rule(), this.isCustom(), this.cameraFormatsOptions()),
  );
  protected readonly isHighActivity = computed(() => this.rule().cameraScheduleRuleMainTrigger === 'HIGH_ACTIVITY');
  protected readonly offersHighActivity = computed(
    () => this.hasHighActivityCameraTrigger() || this.remoteCommandsService.hasHighActivityCameraTrigger(),
  );

  constructor() {
    // A loaded rule may name a trigger that these devices lack, or miss times that the editor shows defaults for.
    effect(() => {
      // A read-only rule is shown as it was loaded, even with a trigger these devices lack.
      if (this.readonly()) return;
      const stored = this.stored();
      if (this.isHighActivity() && !this.hasHighActivityCameraTrigger()) {
        // Untracked keeps the signals read while writing from becoming dependencies of the effect.
        // Once the trigger is cleared, the next run gets past this branch and can look at the
        // times.
        untracked(() => this.adjustRule({ cameraScheduleRuleMainTrigger: undefined, mainTriggerValue: undefined }));
      } else if (hasFields(stored) && !(stored.startTime && stored.endTime && stored.cycleTime && stored.onTime)) {
        // Even without changes this stores something: adjustRule starts from the completed rule,
        // so its defaults are written. A zero counts as missing here, just like undefined. The
        // hasFields check leaves an untouched draft empty.
        untracked(() => this.adjustRule({}));
      }
    });
  }

  /**
   * Without a second argument the custom state stays as it was before the edit, so changing the
   * video length, for instance, does not end "Custom".
   */
  protected updateCameraRule(changes: DraftCameraRule, isCustom = this.isCustom()): void {
    this.cameraScheduleService.updateRule(
      this.index(),
      withChanges<DraftCameraRule>(this.rule(), changes),
      this.readonly(),
    );
    // Must follow updateRule, because stored() has to return the newly written rule. Remembering
    // the earlier object would make the comparison in isCustom fail at once.
    this.customRule.set((isCustom && this.stored()) || null);
  }

  /**
   * Leaves customRule alone and passes no read-only state, so the calling effect has to check that
   * first.
   */
  private adjustRule(changes: DraftCameraRule): void {
    this.cameraScheduleService.adjustRule(this.index(), withChanges<DraftCameraRule>(this.rule(), changes));
  }
}
