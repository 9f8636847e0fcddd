/*
 * Presents what a collar record says about its parameters and schedules, through service instances
 * that belong to this component. The effect in the constructor passes each new record on to those
 * instances, from which the display can read. Titles, formats and parameter configurations are
 * instead computed from the same input. Because the providers sit on the component, an editor
 * elsewhere on the screen keeps its own state.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { UserAccess } from '#common/records/enumerations/catalogue';
import type { CollarDto } from '#common/records/items/device';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { DeviceTypeService } from '#web/items/catalogue/device-type.service';
import { UserService } from '#web/items/user/user.service';
import { provideOwnMap } from '#web/map/shared/provide-own-map';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { FencePositions } from '#web/remote-commands/dialog/fence-positions';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import { provideOwnSchedules, ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { scheduleTabs } from '#web/remote-commands/schedules/schedule-tabs';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';

/** A collar's parameters, schedules and fence, to be read only. Nothing of them gets into an editor. */
@Component({
  selector: 'quillmark-collar-telemetry',
  imports: [MatIconModule, ParameterViewComponent, ScheduleViewComponent],
  providers: [ParameterDataService, provideOwnSchedules(), provideOwnMap()],
  templateUrl: './collar-telemetry.component.html',
  styleUrl: './collar-telemetry.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarTelemetryComponent {
  readonly collar = input.required<CollarDto>();

  private readonly deviceTypeService = inject(DeviceTypeService);
  /**
   * A new record of collar 1 yields the number 1 again, which counts as unchanged. So collarIds is
   * not computed anew and keeps its array; built from collar() directly, it would hand out a new
   * array with every record.
   */
  private readonly collarId = computed(() => this.collar().id);

  protected readonly catalogue = inject(DeviceDataService);
  protected readonly userPreferences = inject(UserService).userPreferences;
  /**
   * A fixed list that depends neither on the user nor on the role held for this collar.
   */
  protected readonly userAccess: UserAccess[] = ['WRITE_LOCAL', 'WRITE_REMOTE', 'READ_REMOTE'];
  protected readonly scheduleTypes: ScheduleKey[] = [
    'GPS',
    'DUVRIN_GPS',
    'CAMERA',
    'PROXIMITY',
    'VHF',
    'VIRTUAL_FENCE',
    'COMMUNICATION',
  ];

  protected readonly collarIds = computed(() => [this.collarId()]);
  /**
   * Only GSM collars get the earlier end. Any other comType, a missing one included, gets the
   * later.
   */
  protected readonly permanentEndDate = computed(() => (this.collar().comType === 'GSM' ? '2038-01-01' : '2050-01-01'));
  protected readonly videoFormats = computed(() => this.catalogue.videoFormats(this.collar().cameraId));
  protected readonly photoFormats = computed(() => this.catalogue.photoFormats(this.collar().cameraId));
  protected readonly parameterConfigs = computed(() =>
    this.deviceTypeService.getDeviceTypeParameterConfigs(this.collar().deviceTypeId),
  );

  /**
   * The second argument is false for a missing list of fence rules as well as for an empty one,
   * and true from one rule on.
   */
  protected readonly categoryTitles = computed(() =>
    scheduleTabs(this.collar().schedules, !!this.collar().virtualFenceConstructionRules?.length),
  );

  /**
   * Created here rather than injected, so no other component gets hold of it through the injector.
   */
  protected readonly positions = new FencePositions();

  constructor() {
    // Both are looked up in the component's own providers before any parent is asked.
    const parameterData = inject(ParameterDataService);
    const scheduleServices = inject(ScheduleServices);
    // Runs for every new collar object, even if only its name differs. A collar without a
    // parameter list still calls init, with an empty list, so that the step is not skipped after a
    // collar that had one.
    effect(() => {
      const { parameterDataList, schedules } = this.collar();
      parameterData.init(parameterDataList ?? []);
      scheduleServices.follow(schedules);
    });
  }
}
