import { ChangeDetectionStrategy, Component, computed, DestroyRef, effect, inject, input, signal } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { UserAccess } from '#common/records/enumerations/catalogue';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto } from '#common/records/events/position';
import type { CollarDto } from '#common/records/items/device';
import { LoadedValue } from '#web/core/requests/loaded-value';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { DeviceTypeService } from '#web/items/catalogue/device-type.service';
import { PositionRestService } from '#web/items/positions/position-rest.service';
import { UserService } from '#web/items/user/user.service';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import type { ScheduleKey } from '#web/remote-commands/model/schedule-types';
import { ScheduleServices } from '#web/remote-commands/schedules/schedule-services';
import { scheduleTabs } from '#web/remote-commands/schedules/schedule-tabs';
import { ScheduleViewComponent } from '#web/remote-commands/schedules/schedule-view/schedule-view.component';

/** A collar's parameters, schedules and fence, to be read only. It takes over the shared stores of both kinds. */
@Component({
  selector: 'quillmark-collar-telemetry',
  imports: [MatIconModule, ParameterViewComponent, ScheduleViewComponent],
  templateUrl: './collar-telemetry.component.html',
  styleUrl: './collar-telemetry.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarTelemetryComponent {
  readonly collar = input.required<CollarDto>();

  private readonly deviceTypeService = inject(DeviceTypeService);
  private readonly positionTransport = inject(PositionRestService);
  private readonly collarId = computed(() => this.collar().id);

  protected readonly catalogue = inject(DeviceDataService);
  protected readonly userPreferences = inject(UserService).userPreferences;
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
  protected readonly permanentEndDate = computed(() => (this.collar().comType === 'GSM' ? '2038-01-01' : '2050-01-01'));
  protected readonly videoFormats = computed(() => this.catalogue.videoFormats(this.collar().cameraId));
  protected readonly photoFormats = computed(() => this.catalogue.photoFormats(this.collar().cameraId));
  protected readonly parameterConfigs = computed(() =>
    this.deviceTypeService.getDeviceTypeParameterConfigs(this.collar().deviceTypeId),
  );

  protected readonly categoryTitles = computed(() =>
    scheduleTabs(this.collar().schedules, !!this.collar().virtualFenceConstructionRules?.length),
  );

  protected readonly positionsRequest = signal<EventRequestDto | undefined>(undefined);
  protected readonly fencePositions = new LoadedValue<EventRequestDto, MapPositionsDto[]>({
    params: this.positionsRequest,
    load: (request) => this.positionTransport.getMapPositions('collar', request),
    empty: [],
  });

  constructor() {
    const parameterData = inject(ParameterDataService);
    const scheduleServices = inject(ScheduleServices);
    effect(() => {
      const { parameterDataList, schedules } = this.collar();
      parameterData.init(parameterDataList ?? []);
      scheduleServices.initializeSchedules(schedules);
    });
    // Left behind, the fences that were shown would count as unsaved changes of the next connected device.
    const fences = inject(VirtualFenceService);
    inject(DestroyRef).onDestroy(() => fences.initialize([]));
  }
}
