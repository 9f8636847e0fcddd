/*
 * Shows one command read-only beside the table: its time line, schedules, parameters and fences.
 * On start it copies the content into stores that it provides for itself, from which the views
 * below it read. What depends on the command or its collar, such as tabs and media formats, is
 * computed and follows the inputs, whereas the stores are filled a single time.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, type OnInit } from '@angular/core';
import { MatDividerModule } from '@angular/material/divider';
import type { CollarDto } from '#common/records/items/device';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { UserService } from '#web/items/user/user.service';
import { provideOwnMap } from '#web/map/shared/provide-own-map';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterViewComponent } from '#web/parameters/view/parameter-view.component';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';
import { commandedFences } from '#web/table/cells/commands/command-content.service';
import { FencePositions } from '../../dialog/fence-positions';
import { provideOwnSchedules, ScheduleServices } from '../../schedules/schedule-services';
import { scheduleTabs } from '../../schedules/schedule-tabs';
import { ScheduleViewComponent } from '../../schedules/schedule-view/schedule-view.component';
import { CommandDetailsTopBarComponent } from '../details-top-bar/command-details-top-bar.component';
import { CommandTimeLineComponent } from '../time-line/command-time-line.component';

/** The course and the content of one command. Its stores are its own, so nothing shown here can get into an editor. */
@Component({
  selector: 'quillmark-command-details-sidebar',
  imports: [
    CommandDetailsTopBarComponent,
    CommandTimeLineComponent,
    MatDividerModule,
    ParameterViewComponent,
    ScheduleViewComponent,
  ],
  providers: [ParameterDataService, provideOwnSchedules(), provideOwnMap()],
  templateUrl: './command-details-sidebar.component.html',
  styleUrl: './command-details-sidebar.component.scss',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandDetailsSidebarComponent implements OnInit {
  /** Always the same one, although it is loaded again. */
  readonly command = input.required<CustomerCommandDto>();
  /**
   * May be missing, for instance when the id is not among the known collars; the formats are then
   * looked up without a camera.
   */
  readonly collar = input<CollarDto>();

  /**
   * These two come from the providers above, so each sidebar has its own instances and they end
   * with it.
   */
  private readonly parameterStore = inject(ParameterDataService);
  private readonly schedules = inject(ScheduleServices);

  protected readonly catalogue = inject(DeviceDataService);
  protected readonly userPreferences = inject(UserService).userPreferences;
  protected readonly positions = new FencePositions();
  protected readonly scheduleTypes = ScheduleHelper.telemetry();
  /**
   * The command names a single device, wrapped in a list that changes when the id does.
   */
  protected readonly collarIds = computed(() => [this.command().idDevice]);
  protected readonly videoFormats = computed(() => this.catalogue.videoFormats(this.collar()?.cameraId));
  protected readonly photoFormats = computed(() => this.catalogue.photoFormats(this.collar()?.cameraId));
  private readonly fences = computed(() => commandedFences(this.command()));
  /**
   * Fences are passed separately from the schedules, so a command with fences alone is told apart
   * from an empty one.
   */
  protected readonly tabs = computed(() => scheduleTabs(this.command().schedules, !!this.fences()));

  /**
   * Required inputs cannot be read in the constructor, as Angular sets them later, so the stores
   * are filled here. This runs once per instance: a different command needs a new sidebar, or its
   * content would not be taken over.
   */
  ngOnInit(): void {
    const { parameterDataList, schedules } = this.command();
    // A command without parameters still initialises the store, with an empty list.
    this.parameterStore.init(parameterDataList ?? []);
    this.schedules.initializeSchedules(schedules);
    // The fences get a call of their own because they are drawn from the whole command by
    // commandedFences, not from its schedules.
    this.schedules.VIRTUAL_FENCE_MAP.initialize(this.fences(), true);
  }
}
