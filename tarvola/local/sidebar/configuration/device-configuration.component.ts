/*
 * Drives the configuration editor of one device. Computed signals join the connection, the
 * parameter catalogue and the shared stores into what the template can show and into the reason,
 * if there is one, against submitting. A submit hands the connection and some facts about the
 * device to the edits service, which opens the dialog. Choosing the GPS category starts a short
 * timer that unfolds the calendar and then starts the tour; another choice or the end of the
 * component cancels that timer.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  Injector,
  model,
  type OnDestroy,
} from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { DesktopTourGuideService } from '#web/local/page/tours/desktop-tour-guide.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import type { BasicOrAdvanced } from '#web/parameters/view/parameter-view-types';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { isGsm } from '#web/remote-commands/command/permanent-end';
import { RemoteCommandsService } from '#web/remote-commands/command/remote-commands.service';
import type { RemoteCommandConfirmationData } from '#web/remote-commands/dialog/confirmation/confirmation-data';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import { ScheduleConstraintErrorsService } from '#web/remote-commands/schedules/schedule-constraint-errors.service';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';
import { hasHighActivityCameraTrigger } from '../../page/connection-facts';
import { DeviceTab } from '../device-tab';
import { LocalUnsavedChangesService } from '../drafts/local-unsaved-changes.service';
import { ConfigurationEditsService } from './configuration-edits.service';
import { deviceModes } from './device-modes';
import { scheduleCategories } from './schedule-categories';

/**
 * In milliseconds, from the choice of the GPS category to the unfolding of its calendar.
 */
const gpsIntroductionDelay = 500;

/** Edits one device's parameters, schedules and fence. The edits live in the shared stores, not in here. */
@Component({
  selector: 'desktop-device-configuration',
  imports: [MatButtonToggleModule, ParameterViewComponent, ScheduleViewComponent],
  templateUrl: './device-configuration.component.html',
  styleUrls: ['../device-tab.scss', './device-configuration.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceConfigurationComponent extends DeviceTab implements OnDestroy {
  readonly basicOrAdvanced = model<BasicOrAdvanced>('basic');

  private readonly tours = inject(DesktopTourGuideService);
  private readonly injector = inject(Injector);
  private readonly review = inject(ConfigurationEditsService);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly constraints = inject(ScheduleConstraintErrorsService);
  protected readonly edits = inject(RemoteCommandsService);
  protected readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private gpsIntroduction?: ReturnType<typeof setTimeout>;

  protected readonly parameters = computed(() => {
    // The result keeps the catalogue's order, and a parameter that the device has but the
    // catalogue lacks is left out.
    const available = new Set(this.availableParameters().map(({ parameterId }) => parameterId));
    return this.catalogue().filter(({ id }) => available.has(id));
  });
  protected readonly categoryTitles = computed(() => scheduleCategories(this.deviceConnection()));
  protected readonly modes = computed(() =>
    deviceModes(this.deviceConnection(), this.catalogue(), this.parameterStore.updatedParameterDataList()),
  );
  protected readonly hasHighActivityCameraTrigger = computed(() =>
    hasHighActivityCameraTrigger(this.deviceConnection()),
  );

  /**
   * Passes on the signal itself and not its present value, so the template follows later edits.
   */
  protected readonly warningByParameterId = this.review.warningByParameterId;

  /**
   * The error is filed under GPS, the key by which the schedule views look it up. Without an error
   * there is no map at all.
   */
  protected readonly errorsByScheduleType = computed(() => {
    const error = this.constraints.orbethCedarGlobalstarError();
    return error ? new Map<ScheduleKey, string>([['GPS', error]]) : undefined;
  });

  protected readonly submitObjection = computed(() =>
    this.review.objection(this.collarIds(), this.parameters(), this.availableParameters()),
  );

  constructor() {
    super();
    // The camera schedules live in a shared service, which has to learn what the device at hand
    // can do, and again whenever that changes. The effect runs after the constructor; reading the
    // required input right here would throw, as it is not set yet.
    effect(() =>
      this.schedules.CAMERA.abilities.set({
        VIDEO: this.videoFormats(),
        PICTURE: this.photoFormats(),
        hasHighActivityTrigger: this.hasHighActivityCameraTrigger(),
      }),
    );
  }

  ngOnDestroy(): void {
    // A timer left running would unfold the calendar in the shared service after the component has
    // gone.
    clearTimeout(this.gpsIntroduction);
    // The flag outlives the component, so left on it would still hold for the next view that uses
    // the service.
    this.schedules.GPS.forceShowCalendar.set(false);
  }

  protected onSubmit(): void {
    this.review.submit([this.deviceConnection()], this.confirmationData());
  }

  /** The GPS page opens with its calendar and only the first rule. */
  protected onChangeCategory(category: string): void {
    const { GPS } = this.schedules;
    // Sets both signals together, so that closing also drops the expanded rule. The keys are the
    // positions of the rules.
    const present = (isOpen: boolean) => {
      GPS.forceShowCalendar.set(isOpen);
      GPS.isRuleExpanded.set(isOpen ? { 0: true } : {});
    };
    // Comes before either branch. With GPS chosen at 0 ms and VHF at 200 ms, the timer due at 500
    // ms must not unfold the calendar any more, and choosing GPS twice must not leave two timers.
    clearTimeout(this.gpsIntroduction);
    // Looks at the schedules the device holds, not at the edits. A device without a list counts as
    // having none, and then even the GPS category opens folded.
    const hasGpsSchedule = this.deviceConnection().device?.schedules?.some(
      ({ scheduleType }) => scheduleType === 'GPS',
    );
    if (category === 'GPS' && hasGpsSchedule) {
      // A timer callback has no injection context, so afterNextRender needs the injector handed to
      // it and would throw without.
      this.gpsIntroduction = setTimeout(() => {
        present(true);
        // The tour points at the calendar that has just been asked for.
        afterNextRender(() => this.tours.createGpsScheduleTour(), { injector: this.injector });
      }, gpsIntroductionDelay);
    } else {
      present(false);
    }
  }

  protected onClickSendCameraRequestPermission(): void {
    const { cameraId } = this.deviceConnection();
    // Undefined is ruled out along with null, while an id of 0 would pass.
    if (cameraId != null) this.provider.openRequestDevicePermissionModal([{ target: 'camera', ids: [cameraId] }]);
  }

  private confirmationData(): RemoteCommandConfirmationData {
    const { device } = this.deviceConnection();
    // The fence flag tells of the fence on the device, not of an edited one. It is false alike for
    // no device, no rules and an empty list.
    return {
      isGsmSelected: isGsm(device),
      initialHasVirtualFence: Boolean(device?.virtualFenceConstructionRules?.length),
      videoFormatsOptions: this.videoFormats(),
      photoFormatsOptions: this.photoFormats(),
    };
  }
}
