/*
 * Prepares the side by side comparison of several devices. Each connection is turned into the form
 * that the comparison service takes, and the service gets functions instead of finished lists, so
 * it can read the present state whenever it needs it. The services for comparison and parameter
 * data are provided by the component and live as long as it does. The command provider comes from
 * an outer injector and is told which devices are meant.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, type OnInit } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterViewHeaderComponent } from '#web/parameters/view/header/parameter-view-header.component';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { RemoteCommandProviderService } from '#web/remote-commands/command/remote-command-provider';
import {
  CollarComparisonService,
  type ComparisonCollar,
} from '#web/remote-commands/schedules/collar-comparison.service';
import { ScheduleCompareComponent } from '#web/remote-commands/schedules/compare/schedule-compare/schedule-compare.component';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';

/** The parameters and schedules of several devices, side by side. */
@Component({
  selector: 'desktop-multi-telemetry',
  imports: [
    AlertComponent,
    CardComponent,
    MatButtonToggleModule,
    ParameterViewComponent,
    ParameterViewHeaderComponent,
    ScheduleCompareComponent,
  ],
  providers: [CollarComparisonService, ParameterDataService],
  templateUrl: './multi-telemetry.component.html',
  styleUrls: ['../../sidebar/device-tab.scss', './multi-telemetry.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiTelemetryComponent implements OnInit {
  readonly deviceConnections = input.required<readonly DeviceConnection[]>();

  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly commandProvider = inject(RemoteCommandProviderService);
  protected readonly comparison = inject(CollarComparisonService);

  /**
   * Goes up to four devices; a larger count finds no width here.
   */
  protected readonly columnWidthByDeviceCount = { 1: '300px', 2: '240px', 3: '200px', 4: '180px' };

  /**
   * Required inputs cannot be read in the constructor, so the set-up waits for this hook.
   */
  ngOnInit(): void {
    this.comparison.setDataSources({
      collars: computed(() => this.deviceConnections().map(toComparisonCollar)),
      // An empty list stands in as long as the provider has none, so the service can always
      // iterate.
      parameters: () => this.provider.parameters() ?? [],
      parameterCategories: () => this.provider.parameterCategories() ?? [],
      parameterSubsystems: () => this.provider.parameterSubsystems() ?? [],
    });
    // The provider is not the component's own, so these two values reach everything else that
    // shares the instance.
    this.commandProvider.isRemote.set(false);
    this.commandProvider.selectedCollarIds.set(this.deviceConnections().map(({ deviceId }) => deviceId));
  }
}

/**
 * A connection without device data still gets its place in the comparison, with empty lists and a
 * label such as "Device 11". An empty name is replaced in the same way as a missing one.
 */
function toComparisonCollar({ deviceId, device, deviceType }: DeviceConnection): ComparisonCollar {
  return {
    id: deviceId,
    label: device?.name || `Device ${deviceId}`,
    schedules: device?.schedules ?? [],
    virtualFenceConstructionRules: device?.virtualFenceConstructionRules ?? [],
    parameterDataList: device?.parameterDataList ?? [],
    availableParameterConfigs: deviceType?.availableParameters ?? [],
  };
}
