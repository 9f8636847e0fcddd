/*
 * Lets a user start a recording of one collar, follow it in charts and inspect it afterwards in
 * more charts and a table. The samples live in the application-wide LiveMotionService, so this
 * view holds only the fitted offset and the state of its estimation. The chart options are
 * computed from the service's signals and follow each new sample. An offset belongs to one
 * recording, which is why starting and resetting clear it first.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';
import { finalize, noop, type Subscription } from 'rxjs';
import { findParameterData } from '#common/parameters/find-parameter-data';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ChartComponent } from '#web/motion/charts/chart/chart.component';
import { MotionGraphService, type Sphere } from '#web/motion/charts/motion-graph.service';
import { OffsetBadgeComponent } from '#web/motion/charts/offset-badge/offset-badge.component';
import { findParameter } from '#web/parameters/display/well-known-parameters';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataDownloadService } from '../download/data-download.service';
import { attitudeOptions, graphOptions, scatterOptions, valueAxisBounds } from './live-chart-options';
import { liveMotionTable } from './live-motion-table';
import { LiveMotionService } from './live-motion.service';

const leastSamplesOfSphere = 4;

/** Shows a collar's motion sensors as they measure, and the whole recording afterwards. */
@Component({
  selector: 'desktop-live-motion',
  imports: [
    ChartComponent,
    DatatableComponent,
    MatButtonModule,
    MatIconModule,
    MatTabsModule,
    MatTooltipModule,
    OffsetBadgeComponent,
  ],
  // The shared selection belongs to the table of devices.
  providers: [TableSelectionService],
  templateUrl: './live-motion.component.html',
  styleUrl: './live-motion.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LiveMotionComponent {
  readonly deviceConnection = input.required<DeviceConnection>();

  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly graph = inject(MotionGraphService);
  private readonly downloads = inject(DataDownloadService);
  protected readonly monitor = inject(LiveMotionService);

  protected readonly tableConfig = liveMotionTable;
  protected readonly offsetResult = signal<Sphere | undefined>(undefined);
  protected readonly isEstimating = signal(false);
  /**
   * Kept so that clearOffset can end a fit that has not answered yet.
   */
  private estimate?: Subscription;

  protected readonly isStopping = computed(() => this.monitor.isStopping(this.deviceConnection()));
  /**
   * The busy states of this monitor come first; only a collar that is neither stopping nor cooling
   * down is judged by the download service.
   */
  protected readonly startObjection = computed(() =>
    this.isStopping() || this.monitor.isCooldown(this.deviceConnection())
      ? 'The collar is still busy. Try again in a few seconds.'
      : this.downloads.objection([this.deviceConnection().deviceId]),
  );

  protected readonly startButtons = computed((): { label: string; dataType: MotionDataType }[] => {
    const magnetometerSwitch = findParameter(this.provider.parameters(), 'motionDataAdvAccAndMag');
    const values = this.deviceConnection().device?.parameterDataList ?? [];
    // Without parameter definitions, without a device or with another value than '1', this is
    // falsy, and a single Start button for ACC remains.
    const hasMag = magnetometerSwitch && findParameterData(values, magnetometerSwitch) === '1';
    if (!hasMag) return [{ label: 'Start', dataType: 'ACC' }];
    return (['ACC', 'MAG'] as const).map((dataType) => ({ label: dataType, dataType }));
  });

  protected readonly graphOptions = computed(() => {
    const { fullData, liveData, dataType, min, max } = this.monitor;
    // fullData is undefined while the run is live, so the chart draws the newest samples first and
    // changes to the whole recording once it ends.
    return graphOptions(this.graph, fullData() ?? liveData(), dataType(), valueAxisBounds(min(), max()));
  });
  protected readonly attitudeOptions = computed(() =>
    attitudeOptions(this.graph, this.monitor.dataType(), this.monitor.liveData().at(-1)?.xyz),
  );
  protected readonly scatterOptions = computed(() =>
    scatterOptions(this.graph, this.monitor.fullData() ?? [], this.monitor.dataType(), this.offsetResult()),
  );

  constructor() {
    // Compares ids rather than objects, so a renewed connection of the same collar keeps its
    // samples. The reset is untracked because it reads signals such as isLive, which would
    // otherwise trigger this effect too.
    effect(() => {
      const measured = this.monitor.device();
      if (measured && measured.deviceId !== this.deviceConnection().deviceId) untracked(() => this.reset());
    });
    // The service outlives this view, so the run has to be ended here. Its samples stay and appear
    // again when the collar is next shown.
    inject(DestroyRef).onDestroy(() => this.monitor.stop());
  }

  protected start(dataType: MotionDataType): void {
    this.clearOffset();
    this.monitor.start(this.deviceConnection(), dataType);
  }

  protected reset(): void {
    this.clearOffset();
    this.monitor.reset();
  }

  protected toggleOffset(): void {
    if (this.offsetResult()) return this.clearOffset();
    const points = (this.monitor.fullData() ?? []).map(({ xyz }) => xyz);
    // With fewer than four samples this is false and no estimation is requested.
    const fit = points.length >= leastSamplesOfSphere && this.graph.estimateOffset(points);
    if (!fit) return;
    // Set before subscribing: a fit that finished at once would run finalize first, and the flag
    // would then stay true.
    this.isEstimating.set(true);
    // finalize runs on success, on failure and on unsubscribing alike. After a failure there is no
    // offset, so the next click tries again.
    this.estimate = fit
      .pipe(finalize(() => this.isEstimating.set(false)))
      .subscribe({ next: (sphere) => this.offsetResult.set(sphere), error: noop });
  }

  /** A fit that is still running belongs to samples that are gone. */
  private clearOffset(): void {
    this.estimate?.unsubscribe();
    this.offsetResult.set(undefined);
  }
}
