import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, model, type OnDestroy } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import type { BasicOrAdvanced } from '#web/parameters/view/parameter-view-types';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { isGsm } from '#web/remote-commands/command/permanent-end';
import { RemoteCommandsService } from '#web/remote-commands/command/remote-commands.service';
import type { RemoteCommandConfirmationData } from '#web/remote-commands/dialog/confirmation/confirmation-data';
import { RemoteCommandConfirmationDialogComponent } from '#web/remote-commands/dialog/confirmation/remote-command-confirmation-dialog.component';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import { ScheduleConstraintErrorsService } from '#web/remote-commands/schedules/schedule-constraint-errors.service';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { findParameter } from '../catalogue-lookup';
import { DeviceTab } from '../device-tab';
import { LocalUnsavedChangesService } from '../drafts/local-unsaved-changes.service';
import { ConfigurationWriterService } from './configuration-writer.service';
import { deviceModes } from './device-modes';
import { scheduleCategories } from './schedule-categories';

const gpsIntroductionDelay = 500;

/** Edits one device's parameters, schedules and fence. The edits live in the shared stores, not in here. */
@Component({
  selector: 'desktop-device-configuration',
  imports: [MatButtonToggleModule, NgTemplateOutlet, ParameterViewComponent, ScheduleViewComponent],
  templateUrl: './device-configuration.component.html',
  styleUrls: ['../device-tab.scss', './device-configuration.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceConfigurationComponent extends DeviceTab implements OnDestroy {
  readonly basicOrAdvanced = model<BasicOrAdvanced>('basic');

  private readonly dialogService = inject(DialogService);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly constraints = inject(ScheduleConstraintErrorsService);
  private readonly writer = inject(ConfigurationWriterService);
  private readonly fences = this.schedules.VIRTUAL_FENCE_MAP;
  protected readonly edits = inject(RemoteCommandsService);
  protected readonly unsavedChanges = inject(LocalUnsavedChangesService);
  private gpsIntroduction?: ReturnType<typeof setTimeout>;

  protected readonly parameters = computed(() => {
    const available = new Set(this.availableParameters().map(({ parameterId }) => parameterId));
    return this.catalogue().filter(({ id }) => available.has(id));
  });
  protected readonly categoryTitles = computed(() => scheduleCategories(this.deviceConnection()));
  protected readonly modes = computed(() =>
    deviceModes(this.deviceConnection(), this.catalogue(), this.parameterStore.updatedParameterDataList()),
  );
  protected readonly videoFormats = computed(() => this.provider.videoFormats(this.deviceConnection().cameraId));
  protected readonly hasHighActivityCameraTrigger = computed(
    () => !!this.deviceConnection().firmwareVersion?.availableDeviceFeatures?.includes('HIGH_ACTIVITY_CAMERA_TRIGGER'),
  );
  protected readonly photoFormats = computed(() => this.provider.photoFormats(this.deviceConnection().cameraId));

  protected readonly warningByParameterId = computed(() => {
    const beaconPowerId = findParameter(this.catalogue(), 4, 2)?.id;
    return beaconPowerId && this.parameterStore.isParameterChanged(beaconPowerId)
      ? new Map([[beaconPowerId, 'Changing beacon power impacts battery life.']])
      : undefined;
  });

  protected readonly errorsByScheduleType = computed(() => {
    const error = this.constraints.orbethCedarGlobalstarError();
    return error ? new Map<ScheduleKey, string>([['GPS', error]]) : undefined;
  });

  protected readonly showSubmit = computed(() => {
    const isSound = (editor: (typeof this.schedules.all)[number]) => editor.isValid() || !editor.isFilledAndChanged();
    return this.schedules.ruleBased.some(isSound) && isSound(this.schedules.CAMERA) && !this.errorsByScheduleType();
  });

  ngOnDestroy(): void {
    clearTimeout(this.gpsIntroduction);
    this.schedules.GPS.forceShowCalendar.set(false);
  }

  protected onSubmit(): void {
    const connection = this.deviceConnection();
    const parameters = structuredClone(this.parameterStore.changedParameterDataList());
    const schedules = this.schedules.filledSchedules();
    // Taken now, with the rest: what is written is what the dialog showed.
    const fenceRules = this.fences.isVirtualFenceChanged() ? this.fences.constructionRules() : undefined;
    this.dialogService.openWiderTall(RemoteCommandConfirmationDialogComponent, {
      data: this.confirmationData(),
      afterConfirm: () => void this.writer.write(connection, { parameters, schedules, fenceRules }),
    });
  }

  /** The GPS page opens with its calendar and only the first rule. */
  protected onChangeCategory(category: string): void {
    const { GPS } = this.schedules;
    const present = (isOpen: boolean) => {
      GPS.forceShowCalendar.set(isOpen);
      GPS.isRuleExpanded.set(isOpen ? { 0: true } : {});
    };
    clearTimeout(this.gpsIntroduction);
    const hasGpsSchedule = this.deviceConnection().device?.schedules?.some(
      ({ scheduleType }) => scheduleType === 'GPS',
    );
    if (category === 'GPS' && hasGpsSchedule) {
      this.gpsIntroduction = setTimeout(() => present(true), gpsIntroductionDelay);
    } else {
      present(false);
    }
  }

  protected onClickSendCameraRequestPermission(): void {
    const { cameraId } = this.deviceConnection();
    if (cameraId != null) this.provider.openRequestDevicePermissionModal([{ target: 'camera', ids: [cameraId] }]);
  }

  private confirmationData(): RemoteCommandConfirmationData {
    const { deviceId, device } = this.deviceConnection();
    return {
      selectedCollarIds: [deviceId],
      collars: [{ id: deviceId, comType: device?.comType, dataPlan: device?.dataPlan }],
      isGsmSelected: isGsm(device),
      parameterDataList: structuredClone(this.parameterStore.changedParameterDataListWithFactoryReset()),
      schedules: this.schedules.filledSchedules(),
      virtualFenceConstructionRules: this.fences.isVirtualFenceFilled() ? this.fences.constructionRules() : undefined,
      virtualFenceCleared: this.fences.isEmptyVirtualFence(),
      initialScheduleTypes: device?.schedules?.map(({ scheduleType }) => scheduleType) ?? [],
      initialHasVirtualFence: Boolean(device?.virtualFenceConstructionRules?.length),
      parameters: this.catalogue(),
      categories: this.provider.parameterCategories(),
      subsystems: this.provider.parameterSubsystems(),
      videoFormatsOptions: this.videoFormats(),
      photoFormatsOptions: this.photoFormats(),
    };
  }
}
